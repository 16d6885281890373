/*
 * Remembers in local storage how the screens of one character looked for one user. A read parses
 * the stored text, checks its shape and its owner, and brings old backgrounds up to the present
 * epoch. Each save reads the whole record, or starts a new one, changes a single entry and writes
 * everything back. Storage errors don't reach the caller: a failed read gives null and a failed
 * write is dropped.
 */
import { isDictionary } from '@/platform/read-values'
import { LocalStorageAdapter } from '@/platform/storage'

/**
 * The one list behind both the type and the check at run time, so a surface added here is known to
 * both.
 */
export const APPEARANCE_SURFACES = [
  'wechat.chat',
  'wechat.page',
  'jianmian.chat',
  'jianmian.page',
  'friendcircle.page',
] as const
export type AppearanceSurface = (typeof APPEARANCE_SURFACES)[number]

/** Colours and styles by key; a picture is written `image:<address>`. */
export type AppearanceValues = Record<string, string>

/** How a character's screens looked last, so that the next start paints them at once. */
export interface PresentationRecord {
  appearance: Partial<Record<AppearanceSurface, AppearanceValues>>
  backgrounds: Record<string, string>
  /**
   * The rule by which the conversation backgrounds were resolved; a record below BACKGROUND_EPOCH
   * loses them when it is read.
   */
  wechatConversationBackgroundEpoch: number
}

/**
 * The start of the keys in backgrounds that belong to single conversations.
 */
export const CONVERSATION_BACKGROUND = 'wechat.conversation::'

/**
 * Raising this discards whole records, whereas raising BACKGROUND_EPOCH discards only their
 * conversation backgrounds.
 */
const VERSION = 1
const BACKGROUND_EPOCH = 1
const storage = new LocalStorageAdapter()
const recordKey = (userId: string, characterId: string) => `corvane_presentation_v1:${userId}:${characterId}`

export function isAppearanceSurface(surface: string): surface is AppearanceSurface {
  return (APPEARANCE_SURFACES as readonly string[]).includes(surface)
}

/**
 * Keeps the entries whose value is a string and drops the rest; what is no dictionary becomes an
 * empty record.
 */
const textsOf = (value: unknown): Record<string, string> =>
  Object.fromEntries(
    Object.entries(isDictionary(value) ? value : {}).filter(
      (entry): entry is [string, string] => typeof entry[1] === 'string',
    ),
  )

export function validatePresentationRecord(
  raw: unknown,
  userId: string,
  characterId: string,
): PresentationRecord | null {
  if (!isDictionary(raw) || raw.version !== VERSION) return null
  const { appearance, backgrounds, wechatConversationBackgroundEpoch: epoch } = raw
  // The ids are checked inside the record as well, because the key alone can be ambiguous: 'a:b'
  // with 'c' and 'a' with 'b:c' give the same one.
  const isOwn = raw.userId === userId && raw.characterId === characterId
  if (!isOwn || !isDictionary(appearance) || !isDictionary(backgrounds)) return null
  // Going by the known list drops foreign surfaces, and a damaged surface is left out without
  // costing the others.
  const surfaces = APPEARANCE_SURFACES.filter((surface) => isDictionary(appearance[surface]))
  // A background without a key belongs to no surface; savePresentationBackground refuses to write
  // one too.
  const { '': _nameless, ...named } = textsOf(backgrounds)
  // An epoch that is missing, negative or not whole becomes 0, so the migration treats the record
  // as an old one.
  return {
    appearance: Object.fromEntries(surfaces.map((surface) => [surface, textsOf(appearance[surface])])),
    backgrounds: named,
    wechatConversationBackgroundEpoch: Number.isInteger(epoch) && Number(epoch) >= 0 ? Number(epoch) : 0,
  }
}

export function readPresentationRecord(userId: string, characterId: string): PresentationRecord | null {
  try {
    // A missing entry is parsed as null, which the validation turns down like any other value that
    // is no dictionary.
    const stored: unknown = JSON.parse(storage.getItem(recordKey(userId, characterId)) ?? 'null')
    const record = validatePresentationRecord(stored, userId, characterId)
    return record && migratePresentationRecord(userId, characterId, record)
  } catch {
    return null // what can't be read counts as never written
  }
}

/** Conversation backgrounds of before the first epoch were resolved by another rule, so they go. */
function migratePresentationRecord(
  userId: string,
  characterId: string,
  record: PresentationRecord,
): PresentationRecord {
  // At epoch 0 a key such as 'wechat.conversation::7' goes, while other backgrounds and all
  // appearance values stay.
  if (record.wechatConversationBackgroundEpoch >= BACKGROUND_EPOCH) return record
  const kept = Object.entries(record.backgrounds).filter(([key]) => !key.startsWith(CONVERSATION_BACKGROUND))
  const migrated = {
    ...record,
    backgrounds: Object.fromEntries(kept),
    wechatConversationBackgroundEpoch: BACKGROUND_EPOCH,
  }
  // Written back during the read, so that the next one finds the new epoch and returns early. If
  // the write fails, the next read simply migrates again.
  writePresentationRecord(userId, characterId, migrated)
  return migrated
}

export function writePresentationRecord(
  userId: string,
  characterId: string,
  { appearance, backgrounds, wechatConversationBackgroundEpoch }: PresentationRecord,
): void {
  const record = {
    version: VERSION,
    userId,
    characterId,
    appearance,
    backgrounds,
    wechatConversationBackgroundEpoch,
  }
  try {
    storage.setItem(recordKey(userId, characterId), JSON.stringify(record))
  } catch {
    // a full store only costs the next start its quick first paint
  }
}

/**
 * A new record starts at the present epoch, or the next read would throw away the conversation
 * backgrounds just saved in it.
 */
const recordOrNew = (userId: string, characterId: string): PresentationRecord =>
  readPresentationRecord(userId, characterId) ?? {
    appearance: {},
    backgrounds: {},
    wechatConversationBackgroundEpoch: BACKGROUND_EPOCH,
  }

export function savePresentationAppearance(
  userId: string,
  characterId: string,
  surface: string,
  values: unknown,
): void {
  if (!isAppearanceSurface(surface)) return
  const record = recordOrNew(userId, characterId)
  // Replaces all values of the surface, so a key missing from the new values is gone.
  record.appearance[surface] = textsOf(values)
  writePresentationRecord(userId, characterId, record)
}

export function savePresentationBackground(
  userId: string,
  characterId: string,
  surfaceKey: string,
  url: string,
): void {
  if (!surfaceKey) return
  const record = recordOrNew(userId, characterId)
  record.backgrounds[surfaceKey] = url
  writePresentationRecord(userId, characterId, record)
}
