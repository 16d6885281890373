/*
 * Follows mention spans through inserting, deleting and free editing, then checks the metadata
 * made from them. The first test feeds the mentions of one result into the next call, since the
 * functions keep nothing between calls.
 */
import { expect, test } from 'vitest'
import {
  deleteMentionAtCaret,
  insertMention,
  mentionMetadata,
  relocateMentions,
  type MentionTarget,
} from './mentions'

const ann: MentionTarget = { kind: 'person', characterId: 'a', displayName: '安' }
const everyone: MentionTarget = { kind: 'all' }

test('a mention replaces the sign that asked for it and goes as a whole', () => {
  const first = insertMention('早@', 2, [], ann)
  expect(first).toMatchObject({ text: '早@安 ', caret: 4 })
  // Caret 5 stands behind 和, with no sign before it, so the token is put in there with its own "@"
  // and spans 5 to 8.
  const second = insertMention(`${first.text}和`, 5, first.mentions, ann)
  expect(second.text).toBe('早@安 和@安 ')
  expect(second.mentions.map(({ start }) => start)).toEqual([1, 5])

  // Caret 5 is past the end of the first mention (4) and only at the start of the second, so
  // neither is hit.
  expect(deleteMentionAtCaret(second.text, 5, second.mentions)).toBeNull()
  const left = deleteMentionAtCaret(second.text, 8, second.mentions)
  expect(left).toMatchObject({ text: '早@安 和', caret: 5, mentions: [{ start: 1, end: 4 }] })
  expect(relocateMentions('早@安们 ', first.mentions)).toEqual([])
})

test('people are told once, and nobody by name when all are meant', () => {
  const at = { start: 0, end: 3 }
  const twice = mentionMetadata([
    { ...ann, ...at },
    { ...ann, ...at },
  ])
  expect(twice).toMatchObject({ mentionScope: 'people', mentionedCharacterIds: ['a'] })
  expect(twice.mentions).toHaveLength(2)
  expect(
    mentionMetadata([
      { ...ann, ...at },
      { ...everyone, ...at },
    ]),
  ).toMatchObject({ mentionScope: 'all', mentionedCharacterIds: [], mentions: [{ displayName: '所有人' }] })
})
