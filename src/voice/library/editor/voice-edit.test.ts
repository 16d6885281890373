/*
 * Checks how stored speeds and accents give way to what is offered, and which changes count as
 * savable for each kind of voice.
 */
import { expect, test } from 'vitest'
import {
  canSaveVoiceEdit,
  isMinimaxOfficialVoice,
  nearestSpeedOption,
  pickLanguageOption,
  voiceAccentOptions,
  type VoiceEditKind,
} from './voice-edit'

const speeds = [0.8, 1, 1.2].map((value) => ({ value, label: '' }))
const languages = ['Chinese', 'Yue'].map((value) => ({ value, label: value }))

test('a stored value gives way to what is offered', () => {
  // 0.9 is as near to 0.8 as to 1, and the first wins. 5 goes to the highest, while text and null
  // take the fallback.
  expect([0.9, 5, 'x', null].map((speed) => nearestSpeedOption(speed, speeds, 1))).toEqual([0.8, 1.2, 1, 1])
  const accents = voiceAccentOptions({ ttsLanguages: [' Yue '] }, languages)
  // Neither the wish nor the fallback is among the accents left, so the first of them is taken.
  expect([accents.length, pickLanguageOption('Chinese', accents, 'Chinese')]).toEqual([1, 'Yue'])
  expect(voiceAccentOptions({ ttsLanguage: '' }, languages)).toEqual([languages[0]])
  expect(isMinimaxOfficialVoice({ ownerUserId: '', provider: ' MiniMax' })).toBe(true)
})

const before = { displayTitle: '名', ttsSpeed: 1, ttsLanguage: 'Chinese' }
// Spaces around a name are no change, 21 characters are one too many, and a field that the kind
// can't send doesn't count.
test.each<[VoiceEditKind['mode'], boolean, Partial<typeof before>, boolean]>([
  ['mine', false, { displayTitle: ' 名 ' }, false],
  ['mine', false, { displayTitle: '长'.repeat(21) }, false],
  ['mine', false, { ttsLanguage: 'Yue' }, true],
  ['title-only', false, { ttsSpeed: 2 }, false],
  ['official-speed', false, { ttsLanguage: 'Yue' }, false],
  ['official-speed', true, { ttsLanguage: 'Yue' }, true],
])('%s (several accents: %s) with %o can be saved: %s', (mode, isMinimax, change, canSave) => {
  expect(canSaveVoiceEdit(before, { ...before, ...change }, { mode, isMinimax })).toBe(canSave)
})
