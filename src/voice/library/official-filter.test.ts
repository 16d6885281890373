/*
 * Checks the gender and accent rules on three small voices: which of them clash with a character's
 * language, what the opening filter lets through, and how the order, options and chips come out.
 * Both tests share the same voices and language options, so a change to one fixture shifts several
 * expectations.
 */
import { expect, test } from 'vitest'
import { hasOfficialAccentMismatch, languageValueForCommonLanguage } from './accent-rule'
import type { TtsVoice } from './catalogue/tts-voice'
import {
  accentFilterOptions,
  defaultVoiceFilterFor,
  filterOfficialVoices,
  orderVoicesByAccent,
  selectedVoiceMatchesFilter,
  voiceFilterChips,
} from './official-filter'

/**
 * The padded label still has to match the plain 粤语 that the cases below pass in.
 */
const languageOptions = [
  { value: 'Chinese', label: '普通话' },
  { value: 'Yue', label: ' 粤语 ' },
  { value: 'Japanese', label: '日语' },
]
const official = { officialSelectable: true, ownerUserId: null }
/**
 * A blank language and an empty list together stand for a voice that names no language.
 */
const silent: TtsVoice = { ...official, voiceId: 'silent', gender: '女', ttsLanguage: ' ', ttsLanguages: [] }
const both: TtsVoice = {
  ...official,
  voiceId: 'both',
  gender: 'FEMALE ',
  ttsLanguages: ['', 'Chinese', 'Yue'],
}
const yue: TtsVoice = { ...official, voiceId: 'yue', gender: 'male', ttsLanguage: 'Yue' }
const voices = [silent, both, yue]
const ids = (list: TtsVoice[]) => list.map(({ voiceId }) => voiceId)

test.each([
  ['Mandarin is spoken by all', '中文', silent, false],
  ['no language at all', '粤语', silent, true],
  ['one of several languages', '粤语', both, false],
  ['another language', '日语', yue, true],
  ['an own voice', '日语', { ...yue, ownerUserId: 'me' }, false],
  ['one that isn’t offered', '日语', { ...yue, officialSelectable: false }, false],
])('an official voice that can’t speak for the character: %s', (_, commonLanguage, voice, isMismatch) => {
  expect(hasOfficialAccentMismatch({ commonLanguage, voice, languageOptions })).toBe(isMismatch)
  // Without options nothing can be compared, so even the rows that expect a mismatch above give
  // false here.
  expect(hasOfficialAccentMismatch({ commonLanguage, voice, languageOptions: [] })).toBe(false)
})

test('the library begins with what suits the character, and a voice without a language counts as Chinese', () => {
  const suiting = defaultVoiceFilterFor({ gender: '女', commonLanguage: '', languageOptions })
  expect(suiting).toEqual({ gender: 'female', accent: 'Chinese' })
  // `both` gets through by its second language and by `FEMALE ` being trimmed and lowercased;
  // `yue` fails on gender and accent alike.
  expect(ids(filterOfficialVoices(voices, suiting))).toEqual(['silent', 'both'])
  // The order within each group is kept: `silent` moves behind, while `both` stays ahead of `yue`.
  expect(ids(orderVoicesByAccent(voices, 'Yue'))).toEqual(['both', 'yue', 'silent'])
  expect(accentFilterOptions(voices, languageOptions).map(({ value }) => value)).toEqual(['Chinese', 'Yue'])
  expect(languageValueForCommonLanguage('四川话', languageOptions)).toBeNull()
  expect(selectedVoiceMatchesFilter('yue', voices, suiting)).toBe(false)
  expect(selectedVoiceMatchesFilter('mine', voices, suiting)).toBe(true)
  expect(voiceFilterChips({ filter: { gender: 'male', accent: 'Gone' }, languageOptions })).toEqual([
    { key: 'gender', label: '男' },
    { key: 'accent', label: 'Gone' },
  ])
})
