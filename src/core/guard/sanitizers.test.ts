/*
 * Checks how blocked terms are taken out of texts, profiles and records, and how the save and send
 * guards refuse what still holds one. The term lists are replaced by two made-up terms, so the
 * results don't depend on the real lists.
 */
import { expect, it, vi } from 'vitest'
import { sanitizeCharacterProfileText, sanitizeRecordText } from './sanitizers'
import {
  assertCharacterProfileSavable,
  assertRecordSavable,
  assertTextsSavable,
  assertTextsSendable,
  isSensitiveSaveError,
  SAVE_BLOCKED_MESSAGE,
  SEND_BLOCKED_MESSAGE,
} from './save-guards'
import { stripTerms } from './strip-terms'

// Vitest lifts this call above the imports, so the guard modules see these lists from the start.
vi.mock('./sensitive-terms', () => ({ BLOCK_TERMS: ['坏词儿', 'vile'], CRISIS_TERMS: [] }))

// The longer 坏词儿组 goes as a whole though the shorter term is listed first. Blanks between the
// letters keep a term in place, and of 70 repeats 64 are taken out in one call.
it('takes out what is blocked and leaves its surroundings whole', () => {
  const cases: [text: unknown, terms: string[], rest: string][] = [
    ['说坏词儿组的人', ['坏词儿', '坏词儿组'], '说的人'],
    ['很vi.l-e吧', ['vile'], '很吧'],
    ['\u200b坏\u200b词儿\u200b', ['坏词儿'], '\u200b\u200b'],
    ['servile and Vile', ['vile'], 'servile and '],
    ['做爱心便当，做爱', ['做爱'], '做爱心便当，'],
    ['坏 词 儿', ['坏词儿'], '坏 词 儿'],
    ['坏词儿'.repeat(70), ['坏词儿'], '坏词儿'.repeat(6)],
    [null, ['坏词儿'], ''],
  ]
  expect(cases.map(([text, terms]) => [text, terms, stripTerms(text, terms)])).toEqual(cases)
})

it('cleans profiles and records without touching what is no text', () => {
  expect(
    sanitizeCharacterProfileText({
      displayName: 'vile 小雨',
      structuredProfile: { age: 20, tags: ['坏词儿', '猫'] },
    }),
  ).toEqual({ displayName: ' 小雨', structuredProfile: { age: 20, tags: ['', '猫'] }, stillBlocked: false })
  // The blank keeps the term from being taken out, yet the check still finds it, so only the
  // writer can mend this text.
  expect(sanitizeCharacterProfileText({ displayName: '坏 词儿' })).toEqual({
    displayName: '坏 词儿',
    structuredProfile: {},
    stillBlocked: true,
  })
  // Cleaning goes to any depth, but the check reads only the record's own texts and lists, so what
  // is left in `deep` does not count.
  expect(sanitizeRecordText({ wish: 'vile', more: { deep: '坏词儿 坏 词儿' } })).toEqual({
    record: { wish: '', more: { deep: ' 坏 词儿' } },
    stillBlocked: false,
  })
})

it('stops an operation with the message that its editor knows', () => {
  const errorOf = (work: () => void): unknown => {
    try {
      work()
    } catch (error) {
      return error
    }
    return null
  }
  // Kept as functions so that each one throws inside errorOf, not while the list is built.
  const blocked = [
    () => assertTextsSavable('好', '坏词儿'),
    () => assertCharacterProfileSavable({ structuredProfile: { story: [{ text: 'vile' }] } }),
    () => assertRecordSavable({ tags: ['好', 'vile'] }),
  ]
  for (const save of blocked) {
    expect(errorOf(save)).toMatchObject({ message: SAVE_BLOCKED_MESSAGE, outcome: 'refused' })
  }
  expect(errorOf(() => assertRecordSavable({ more: { deep: 'vile' } }))).toBeNull()

  const tooYoung = '我今年15岁，吻我'
  expect(errorOf(() => assertTextsSavable(tooYoung))).toBeNull()
  const refusal = errorOf(() => assertTextsSendable(tooYoung))
  expect(refusal).toMatchObject({ message: SEND_BLOCKED_MESSAGE })
  // Editors tell the two refusals apart by message alone, so a refused sending must not pass for a
  // refused saving.
  expect([refusal, errorOf(blocked[0]!)].map(isSensitiveSaveError)).toEqual([false, true])
})
