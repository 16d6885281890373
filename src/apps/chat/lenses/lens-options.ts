import type { ImageLensSettings, UserImageLens } from '@/characters/data/image-lenses'

export type LensSource = 'user' | 'official'

/** An official lens or one of the user's own, in one form. */
export interface LensOption {
  key: string
  id: string
  source: LensSource
  displayName: string
  description: string
  sampleImageUrl: string
  batteryAmount: number
  isDefault: boolean
}

/** One tile of `WriterPortraitLensGrid`. */
export interface LensGridOption {
  key: string
  kind: LensSource
  id: string
  displayName: string
  /** The words that a text lens was made from. */
  promptPreview: string
  portraitCaption: string
  description: string
  userLensKind: 'photo' | 'prompt'
  sampleImageUrl: string
  batteryAmount: number
  isDefault: boolean
}

export const LENS_NAME_LENGTH = 6
export const LENS_PROMPT_LENGTH = 100

/** Official and own lenses may have the same id. */
export const lensKey = (source: LensSource, id: string): string => `${source}:${id}`

/** Null while the character uses the default lens. */
export function selectedLensKey({ selectedUserLensId, selectedLensId }: ImageLensSettings): string | null {
  if (selectedUserLensId) return lensKey('user', selectedUserLensId)
  return selectedLensId ? lensKey('official', selectedLensId) : null
}

export function defaultUserLensName(position: unknown): string {
  const number = Number(position)
  return `我的镜头${Number.isFinite(number) ? Math.max(1, Math.trunc(number)) : 1}`
}

/** Counted in characters as people see them, so that an emoji is one. */
export const firstCharacters = (text: string, limit: number): string => [...text].slice(0, limit).join('')

export const lensDisplayNameInput = (text: string): string => firstCharacters(text.trim(), LENS_NAME_LENGTH)

const nameOf = ({ displayName }: UserImageLens, at: number) => displayName || defaultUserLensName(at + 1)

/** The lens in use first, then the user's own, then the official ones. */
export function buildLensOptions(settings: ImageLensSettings): LensOption[] {
  const { lenses, userLenses, userLensTraits } = settings
  const options: LensOption[] = [
    ...userLenses.map((lens, at) => ({
      key: lensKey('user', lens.id),
      id: lens.id,
      source: 'user' as const,
      displayName: nameOf(lens, at),
      description: userLensTraits.find(({ id }) => id === lens.trait)?.label ?? lens.description,
      sampleImageUrl: lens.sampleImageUrl,
      batteryAmount: lens.batteryAmount,
      isDefault: false,
    })),
    ...lenses.map((lens) => ({ ...lens, key: lensKey('official', lens.id), source: 'official' as const })),
  ]
  const inUse = options[indexOfLensOrDefault(options, selectedLensKey(settings))]
  return inUse ? [inUse, ...options.filter((option) => option !== inUse)] : options
}

/** -1 when there is neither. */
export function indexOfLensOrDefault(
  options: readonly Pick<LensOption, 'key' | 'isDefault'>[],
  key: string | null,
): number {
  const at = options.findIndex((option) => option.key === key)
  return at >= 0 ? at : options.findIndex(({ isDefault }) => isDefault)
}

/** The name of the lens in use; empty when there is none. */
export function selectedLensDisplayName(settings: ImageLensSettings): string {
  const options = buildLensOptions(settings)
  return options[indexOfLensOrDefault(options, selectedLensKey(settings))]?.displayName ?? ''
}

/** What choosing a lens sends: the default one clears the choice. */
export function lensSelectionValue({
  source,
  id,
  isDefault,
}: Pick<LensOption, 'source' | 'id' | 'isDefault'>): { lensId: string | null } {
  return { lensId: source === 'official' && isDefault ? null : id }
}

/** The tiles: the user's own with the newest first, then the official ones. */
export function lensGridOptions({
  lenses,
  userLenses,
}: Pick<ImageLensSettings, 'lenses' | 'userLenses'>): LensGridOption[] {
  const own = userLenses.map((lens, at): LensGridOption => {
    const { id, description, kind, promptPreview, sampleImageUrl, batteryAmount } = lens
    return {
      key: lensKey('user', id),
      kind: 'user',
      id,
      displayName: nameOf(lens, at),
      promptPreview: promptPreview || description,
      portraitCaption: '',
      description,
      userLensKind: kind,
      sampleImageUrl,
      batteryAmount,
      isDefault: false,
    }
  })
  const official = lenses.map((lens): LensGridOption => ({
    ...lens,
    key: lensKey('official', lens.id),
    kind: 'official',
    promptPreview: '',
    portraitCaption: '',
    userLensKind: 'photo',
  }))
  return [...own.reverse(), ...official]
}
