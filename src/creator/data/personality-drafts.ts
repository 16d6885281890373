/*
 * Keeps the personality texts that a user wrote for a character, and which of them is chosen, in a
 * key-value store. Reading and writing turn failures of the store into empty drafts or false, and
 * what is read passes through normalizePersonalityDrafts first. Selecting gives new drafts without
 * storing them, so the caller has to write them afterwards.
 */
import { isDictionary, listOf, trimmedText } from '@/platform/read-values'
import { LocalStorageAdapter, type KeyValueStorage } from '@/platform/storage'

/** A text of the user's own, kept to be chosen again. */
export interface CustomEntry {
  id: string
  text: string
}

/** The personalities that a user wrote for one character. */
export interface PersonalityDrafts {
  readonly entries: readonly CustomEntry[]
  readonly selectedId: string | null
}

/**
 * Frozen, list included, because the same object is handed out wherever there are no drafts.
 */
export const EMPTY_PERSONALITY_DRAFTS: PersonalityDrafts = Object.freeze({
  entries: Object.freeze([]),
  selectedId: null,
})

/**
 * The encoding turns a colon within an id into %3A, so the ids "a:b" and "c" can't share a key
 * with "a" and "b:c".
 */
const keyOf = (userId: string, characterId: string): string =>
  `writer_personality_drafts_v1:${encodeURIComponent(userId)}:${encodeURIComponent(characterId)}`

export function normalizePersonalityDrafts(value: unknown): PersonalityDrafts {
  const given = isDictionary(value) ? value : {}
  const byId = new Map<string, CustomEntry>()
  for (const each of listOf(given.entries)) {
    const id = isDictionary(each) ? trimmedText(each.id) : ''
    const text = isDictionary(each) ? trimmedText(each.text) : ''
    // The first entry with an id wins; later ones with the same id are dropped.
    if (id && text && !byId.has(id)) byId.set(id, { id, text })
  }
  if (!byId.size) return EMPTY_PERSONALITY_DRAFTS
  const { selectedId } = given
  // A mark on an entry that was dropped would point nowhere, so it becomes null.
  const isKept = typeof selectedId === 'string' && byId.has(selectedId)
  return { entries: [...byId.values()], selectedId: isKept ? selectedId : null }
}

export function readPersonalityDrafts(
  userId: string,
  characterId: string,
  store: KeyValueStorage = new LocalStorageAdapter(),
): PersonalityDrafts {
  if (!userId || !characterId) return EMPTY_PERSONALITY_DRAFTS
  try {
    // An absent key is read as null and gives empty drafts; broken JSON ends in the catch.
    return normalizePersonalityDrafts(JSON.parse(store.getItem(keyOf(userId, characterId)) ?? 'null'))
  } catch {
    return EMPTY_PERSONALITY_DRAFTS
  }
}

/** False when nothing could be stored. */
export function writePersonalityDrafts(
  userId: string,
  characterId: string,
  drafts: PersonalityDrafts,
  store: KeyValueStorage = new LocalStorageAdapter(),
): boolean {
  if (!userId || !characterId) return false
  try {
    const key = keyOf(userId, characterId)
    // Without entries the key goes away instead of holding an empty list.
    if (drafts.entries.length) store.setItem(key, JSON.stringify(drafts))
    else store.removeItem(key)
    return true
  } catch {
    return false
  }
}

/** The account's entries first. A text that they hold already isn't repeated. */
export function mergePersonalityDraftEntries(
  library: readonly CustomEntry[],
  drafts: readonly CustomEntry[],
): CustomEntry[] {
  const merged: CustomEntry[] = []
  const add = ({ id, text }: CustomEntry, isOfLibrary: boolean) => {
    // An id is taken once whatever its source, but a repeated text only keeps out drafts: two
    // library entries may hold the same one.
    const isTaken = merged.some((each) => each.id === id || (!isOfLibrary && each.text === text))
    if (id && text && !isTaken) merged.push({ id, text })
  }
  library.forEach((entry) => add(entry, true))
  drafts.forEach((entry) => add(entry, false))
  return merged
}

/** Marks the entry that holds the text, and makes it where there is none. */
export function selectPersonalityDraftText(
  drafts: PersonalityDrafts,
  text: string,
  isPreset: boolean,
  newId: () => string,
): PersonalityDrafts {
  const { entries, selectedId } = drafts
  const wanted = text.trim()
  // Comes before the preset check, so a chosen entry stays chosen even if a preset has the same
  // text. The same object comes back, as nothing has changed.
  if (wanted && entries.some((entry) => entry.id === selectedId && entry.text === wanted)) return drafts
  // Only the mark is cleared; the user's entries stay.
  if (!wanted || isPreset) return { entries, selectedId: null }
  const known = entries.find((entry) => entry.text === wanted)
  if (known) return { entries, selectedId: known.id }
  const entry = { id: newId(), text: wanted }
  return { entries: [entry, ...entries], selectedId: entry.id }
}
