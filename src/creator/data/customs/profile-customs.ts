/*
 * Works out which occupations, hobbies and personality texts of a finished profile are new to the
 * user's library, and returns them as add ops without storing or sending anything. The three kinds
 * are handled in turn, each with its own set of known texts, while the set of taken ids is shared
 * by all of them.
 */
import { splitTagList } from '@/characters/data/tag-list'
import type { CustomEntry } from '../personality-drafts'
import {
  libraryEntries,
  listOfKind,
  validCustomText,
  type CustomKind,
  type WriterCustomLibrary,
  type WriterCustomOp,
} from './custom-library'

/** What a finished profile holds, and which of it the form had offered. */
export interface ProfileCustomsInput {
  occupationText: unknown
  occupationPresets: readonly string[]
  hobbies: readonly unknown[]
  hobbyPresets: readonly string[]
  personalityText: unknown
  personalityIsPreset: boolean
  drafts: readonly CustomEntry[]
}

/**
 * Versions 1 to 5 with the standard variant, in either letter case.
 */
const UUID = /^[\da-f]{8}-[\da-f]{4}-[1-5][\da-f]{3}-[89ab][\da-f]{3}-[\da-f]{12}$/i

/** The texts that the library doesn't have yet. */
export function diffProfileCustoms(
  library: WriterCustomLibrary,
  input: ProfileCustomsInput,
  newId: () => string,
): WriterCustomOp[] {
  const ops: WriterCustomOp[] = []
  const takenIds = new Set(libraryEntries(library).map(({ id }) => id))

  function add(kind: CustomKind, texts: readonly unknown[], presets: readonly string[], ids: string[] = []) {
    // Known texts and presets are both skipped, and accepted ones join them, so a text given twice
    // is added once.
    const seen = new Set(listOfKind(library, kind).map(({ text }) => text))
    for (const preset of presets) seen.add(preset.trim())
    texts.forEach((given, at) => {
      const text = validCustomText(kind, given)
      if (!text || seen.has(text)) return
      // The ids run parallel to the texts by position; a text beyond their end has none.
      const wanted = ids[at]?.trim() ?? ''
      // A draft keeps its id only if that is a UUID nobody has taken; "draft-1" gets a new one.
      const id = UUID.test(wanted) && !takenIds.has(wanted) ? wanted : newId()
      seen.add(text)
      takenIds.add(id)
      ops.push({ type: 'add', id, kind, text })
    })
  }

  add('occupation', splitTagList(input.occupationText), input.occupationPresets)
  add('hobby', input.hobbies, input.hobbyPresets)
  const own = input.personalityIsPreset ? [] : [input.personalityText]
  const drafts = input.drafts.map(({ text }) => text)
  // Drafts come first, so that their ids line up with their texts. The profile's own text follows
  // without an id, and is skipped when a draft already said the same.
  add(
    'personality',
    [...drafts, ...own],
    [],
    input.drafts.map(({ id }) => id),
  )
  return ops
}
