/*
 * Turns the server's answer about photo styles into typed settings, or throws one and the same
 * error. The answer's lists go through a shared list reader, which applies a reader for one entry
 * and insists on unique ids. Rules that span several lists, such as the single default and the
 * single selection, are checked once all entries have been read. Nothing is repaired silently
 * except a selection that points to no lens, missing traits and a few optional fields of the
 * user's own lenses.
 */
import { isTrustedPictureUrl } from '@/platform/picture-address'
import { isDictionary, isWholeNumber, listOf, trimmedText } from '@/platform/read-values'

/**
 * The type below is derived from this list and traitOf searches it, so a trait added here is known
 * to both at once.
 */
export const LENS_TRAITS = ['scenery', 'portrait', 'hd_portrait'] as const
export type LensTrait = (typeof LENS_TRAITS)[number]

/** An official style in which a character's photos are taken. */
export interface ImageLens {
  id: string
  displayName: string
  description: string
  sampleImageUrl: string
  batteryAmount: number
  isDefault: boolean
}

/** A style that the user made, from a photo or from words. */
export interface UserImageLens {
  id: string
  displayName: string
  description: string
  sampleImageUrl: string
  trait: LensTrait
  batteryAmount: number
  kind: 'photo' | 'prompt'
  promptPreview?: string
  isDefault: false
}

export interface ImageLensTrait {
  id: LensTrait
  label: string
  batteryAmount: number
}

/** At most one of the two selections is set; none stands for the default official lens. */
export interface ImageLensSettings {
  lenses: ImageLens[]
  selectedLensId: string | null
  userLenses: UserImageLens[]
  selectedUserLensId: string | null
  userLensMax: number
  userLensBatteryAmount: number
  userLensTraits: ImageLensTrait[]
}

/** A malformed answer is a failure: half a list of styles would hide what the user pays for. */
export function readImageLensSettings(answer: Record<string, unknown>): ImageLensSettings {
  const { userLensMax, userLensBatteryAmount } = answer
  const lenses = readAll(answer.lenses, readImageLens)
  const userLenses = readAll(answer.userLenses, readUserImageLens)
  // listOf turns a missing trait list into an empty one, so this list is optional. The two above
  // are not, because readAll demands a real array.
  const userLensTraits = readAll(listOf(answer.userLensTraits), readLensTrait)
  // A selection that isn't among the lenses just read becomes null instead of failing the answer.
  const selectedLensId = selectedIn(lenses, answer.selectedLensId)
  const selectedUserLensId = selectedIn(userLenses, answer.selectedUserLensId)
  // Exactly one default is needed as soon as there is an official lens, since no selection at all
  // means that default.
  demand(!lenses.length || lenses.filter(({ isDefault }) => isDefault).length === 1)
  demand(isWholeNumber(userLensMax) && isWholeNumber(userLensBatteryAmount))
  // This looks at the resolved ids. A stale id beside a valid one has already become null and
  // passes; two valid ones throw.
  demand(!selectedLensId || !selectedUserLensId)
  return {
    lenses,
    selectedLensId,
    userLenses,
    selectedUserLensId,
    userLensMax: Number(userLensMax),
    userLensBatteryAmount: Number(userLensBatteryAmount),
    userLensTraits,
  }
}

export function readUserImageLens(value: unknown): UserImageLens {
  const raw = recordOf(value)
  const id = trimmedText(raw.id)
  const url = trimmedText(raw.sampleImageUrl)
  // A refused address becomes an empty text. That fails a photo lens in the check below, while a
  // prompt lens goes on without a picture.
  const sampleImageUrl = isTrustedPictureUrl(url) ? url : ''
  const kind = raw.kind === 'prompt' ? 'prompt' : 'photo'
  const promptPreview = kind === 'prompt' ? trimmedText(raw.promptPreview) : ''
  demand(id && isWholeNumber(raw.batteryAmount) && (kind === 'prompt' || sampleImageUrl))
  // A missing or empty trait counts as 'portrait', but an unknown word such as 'night' throws. An
  // empty prompt preview leaves its key out altogether.
  return {
    id,
    displayName: trimmedText(raw.displayName),
    description: trimmedText(raw.description),
    sampleImageUrl,
    trait: traitOf(raw.trait || 'portrait'),
    batteryAmount: Number(raw.batteryAmount),
    kind,
    ...(promptPreview && { promptPreview }),
    isDefault: false,
  }
}

export function readLensTrait(value: unknown): ImageLensTrait {
  const raw = recordOf(value)
  const label = trimmedText(raw.label)
  demand(label && isWholeNumber(raw.batteryAmount))
  return { id: traitOf(raw.id), label, batteryAmount: Number(raw.batteryAmount) }
}

/**
 * Stricter than the reader for the user's own lenses: name, description and picture must all be
 * there.
 */
function readImageLens(value: unknown): ImageLens {
  const raw = recordOf(value)
  const id = trimmedText(raw.id)
  const displayName = trimmedText(raw.displayName)
  const description = trimmedText(raw.description)
  const sampleImageUrl = trimmedText(raw.sampleImageUrl)
  demand(id && displayName && description && isTrustedPictureUrl(sampleImageUrl))
  demand(isWholeNumber(raw.batteryAmount))
  return {
    id,
    displayName,
    description,
    sampleImageUrl,
    batteryAmount: Number(raw.batteryAmount),
    isDefault: raw.isDefault === true,
  }
}

function readAll<T extends { id: string }>(value: unknown, read: (raw: unknown) => T): T[] {
  demand(Array.isArray(value))
  const all = listOf(value).map(read)
  // The ids compared are those that the reader returns, so lenses with ids 'a' and ' a ' count as
  // duplicates and throw.
  demand(new Set(all.map(({ id }) => id)).size === all.length)
  return all
}

function selectedIn(lenses: { id: string }[], value: unknown): string | null {
  // An empty id can't match, because both lens readers refuse a lens without one.
  const id = trimmedText(value)
  return lenses.some((lens) => lens.id === id) ? id : null
}

function traitOf(value: unknown): LensTrait {
  const trait = LENS_TRAITS.find((each) => each === value)
  if (!trait) throw invalid()
  return trait
}

function recordOf(value: unknown): Record<string, unknown> {
  if (!isDictionary(value)) throw invalid()
  return value
}

/**
 * Tests for truthiness, so an empty text fails like false does. It doesn't narrow types, which is
 * why callers still pass checked amounts through Number.
 */
function demand(holds: unknown): void {
  if (!holds) throw invalid()
}

const invalid = () => new Error('invalid_image_lens_response')
