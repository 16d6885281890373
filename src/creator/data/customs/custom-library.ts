/*
 * Keeps the user's own occupations, hobbies and personality texts as three bounded lists. Whatever
 * comes in is normalized first, which drops unusable and repeated entries; pending changes are
 * then replayed in their order on that fresh copy. Both steps use the same text check and the same
 * limit, so a replayed library obeys the rules of a loaded one.
 */
import { isDictionary, listOf, trimmedText } from '@/platform/read-values'
import { TAG_MAX_LENGTH } from '../../../characters/data/tag-list'
import type { CustomEntry } from '../personality-drafts'

/** What a user has written for any of their characters, oldest first, to be offered for the next. */
export interface WriterCustomLibrary {
  occupation: CustomEntry[]
  hobbies: CustomEntry[]
  personality: CustomEntry[]
}

export type CustomKind = 'occupation' | 'hobby' | 'personality'

/** A change that the server may not know yet. */
export type WriterCustomOp =
  | { type: 'add'; id: string; kind: CustomKind; text: string }
  | { type: 'update'; id: string; text: string }
  | { type: 'delete'; id: string }

export const WRITER_CUSTOM_LIBRARY_LIMIT = 20
const PERSONALITY_MAX_LENGTH = 300

/**
 * The kind is 'hobby' but its list is 'hobbies'; code that goes from one to the other has to use
 * this map.
 */
const LISTS = { occupation: 'occupation', hobby: 'hobbies', personality: 'personality' } as const
export const CUSTOM_KINDS = Object.keys(LISTS) as CustomKind[]

export const listOfKind = (library: WriterCustomLibrary, kind: CustomKind): CustomEntry[] =>
  library[LISTS[kind]]

export const libraryEntries = (library: WriterCustomLibrary): CustomEntry[] =>
  CUSTOM_KINDS.flatMap((kind) => listOfKind(library, kind))

/** The text as it is kept; '' when the list can't hold it. */
export function validCustomText(kind: CustomKind, value: unknown): string {
  const text = trimmedText(value)
  if (kind === 'personality') return text.length <= PERSONALITY_MAX_LENGTH ? text : ''
  // Tags are joined with 、 for display, so one that contains it could not be told from two.
  return text.length <= TAG_MAX_LENGTH && !text.includes('、') ? text : ''
}

export function normalizeWriterCustomLibrary(value: unknown): WriterCustomLibrary {
  const given = isDictionary(value) ? value : {}
  const read = (kind: CustomKind): CustomEntry[] => {
    const entries: CustomEntry[] = []
    for (const each of listOf(given[LISTS[kind]]).filter(isDictionary)) {
      const id = trimmedText(each.id)
      const text = validCustomText(kind, each.text)
      // The first of two entries with the same id or text stays.
      const isTaken = entries.some((entry) => entry.id === id || entry.text === text)
      if (id && text && !isTaken) entries.push({ id, text })
    }
    // The oldest stand first, so of 23 valid entries the first 3 are dropped.
    return entries.slice(-WRITER_CUSTOM_LIBRARY_LIMIT)
  }
  return { occupation: read('occupation'), hobbies: read('hobby'), personality: read('personality') }
}

/**
 * An id is looked for in all three lists, since a delete doesn't say its kind.
 */
export const withoutEntry = (library: WriterCustomLibrary, id: string): WriterCustomLibrary => {
  const others = (entries: CustomEntry[]) => entries.filter((entry) => entry.id !== id)
  return {
    occupation: others(library.occupation),
    hobbies: others(library.hobbies),
    personality: others(library.personality),
  }
}

/** The library as it will be once the server knows every change. */
export function applyPendingWriterCustomOps(
  library: WriterCustomLibrary,
  ops: readonly WriterCustomOp[],
): WriterCustomLibrary {
  // Normalizing makes new lists and new entries, so the changes below don't reach the caller's
  // library.
  let next = normalizeWriterCustomLibrary(library)
  for (const op of ops) {
    if (op.type === 'delete') next = withoutEntry(next, op.id)
    else if (op.type === 'update') {
      const text = validCustomText('personality', op.text)
      // Only personality entries can be updated; an unknown id or an unusable text changes
      // nothing.
      const entry = next.personality.find(({ id }) => id === op.id)
      if (text && entry) entry.text = text
    } else {
      const entries = listOfKind(next, op.kind)
      const text = validCustomText(op.kind, op.text)
      // An addition that the library already holds is skipped, so replaying it does no harm.
      if (!text || entries.some((entry) => entry.text === text || entry.id === op.id)) continue
      entries.push({ id: op.id, text })
      // With 21 entries this removes the oldest one; below the limit the count is negative and
      // nothing goes.
      entries.splice(0, entries.length - WRITER_CUSTOM_LIBRARY_LIMIT)
    }
  }
  return next
}
