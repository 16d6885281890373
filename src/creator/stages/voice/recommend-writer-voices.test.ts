/*
 * Checks the choice and order of recommended voices, and which voice from elsewhere keeps its
 * place. The helpers build a valid female voice and a usual request, so each case names just what
 * differs from them.
 */
import { expect, it } from 'vitest'
import type { TtsVoice } from '@/voice/library/catalogue/tts-voice'
import { recommendWriterVoices, resolveHeldVoiceId } from './recommend-writer-voices'

const voice = (voiceId: string, more: Partial<TtsVoice> = {}): TtsVoice => ({
  voiceId,
  gender: 'female',
  previewAudioUrl: 'https://a.example/x.mp3',
  ...more,
})
const ids = (officialVoices: TtsVoice[], more: object = {}) =>
  recommendWriterVoices({
    officialVoices,
    gender: '女',
    commonLanguage: '',
    languageOptions: [
      { value: 'Chinese', label: '普通话' },
      { value: 'English', label: '英语' },
    ],
    titleFor: () => '声音',
    ...more,
  }).map(({ voiceId }) => voiceId)

it('recommends only what can be heard, chosen and fits the character', () => {
  const voices = [
    voice('late', { officialSortOrder: 2 }),
    voice('b'),
    voice('a', { officialSortOrder: 0 }),
    voice('a', { previewAudioUrl: 'other' }),
    voice('mute', { previewAudioUrl: ' ' }),
    voice('off', { enabled: false }),
    voice('man', { gender: '男' }),
    voice('nobody', { gender: '' }),
    voice('english', { ttsLanguage: 'English' }),
  ]
  // The voice b has no sort order and ranks as 0 beside a, so their ids decide; late follows with
  // 2. The second a is a duplicate.
  expect(ids(voices)).toEqual(['a', 'b', 'late'])
  // Here the gender filter is off. Five voices suit, and the usual limit of four cuts off late,
  // which ranks last.
  expect(ids(voices, { gender: '其他' })).toEqual(['a', 'b', 'man', 'nobody'])
  expect(ids(voices, { commonLanguage: '英语' })).toEqual(['english'])
  expect(ids(voices, { languageOptions: null })).toEqual([])
  // Only a positive whole number counts as a limit; 0 and 1.5 fall back to four.
  expect([1, 0, 1.5].map((limit) => ids(voices, { gender: '', limit }).length)).toEqual([1, 4, 4])
})

it.each([
  ['a choice from elsewhere is held', { selectedId: 'x', selectionChanged: true }, 'x'],
  ['a recommended choice is not', { selectedId: 'a', selectionChanged: true }, null],
  ['it stays while others are chosen', { selectedId: 'a', selectionChanged: true, heldExtraId: 'x' }, 'x'],
  ['another language drops it', { selectedId: 'a', languageChanged: true, heldExtraId: 'x' }, null],
  ['unless it is chosen', { selectedId: 'x', languageChanged: true, heldExtraId: 'x' }, 'x'],
])('%s', (_case, given, held) => {
  // One recommended voice and no change is the starting point; each row overrides what it is
  // about.
  const usual = { recommendedIds: ['a'], heldExtraId: '', languageChanged: false, selectionChanged: false }
  expect(resolveHeldVoiceId({ ...usual, ...given })).toBe(held)
})
