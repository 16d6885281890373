/*
 * Checks how a transcript is cut into sentences, which caption belongs to a moment, and how long a
 * memo is taken to last.
 */
import { expect, test } from 'vitest'
import { fallbackMemoDuration } from './memo-duration'
import { splitTranscriptSentences, voiceMemoCaption } from './voice-memo-transcript'

const SPOKEN = '你好呀。今天好吗？！\n 再见'

test('a text falls into sentences that keep their marks', () => {
  expect(splitTranscriptSentences(SPOKEN)).toEqual(['你好呀。', '今天好吗？！', '再见'])
  expect(splitTranscriptSentences('…… \n。')).toEqual([])
})

// The sentences weigh 4, 6 and 2 characters, one second each, so 6 s falls in the second. `A.B`
// has no third sentence, so its second stays to the end.
test.each([
  [0, false, '你好呀。'],
  [6, false, '今天好吗？！'],
  [11.96, false, '再见'],
  [NaN, false, '你好呀。'],
  [6, true, 'B'],
  [12, true, 'B'],
])('after %d of 12 s, in Chinese: %s, the caption reads %s', (time, showsChinese, caption) => {
  expect(voiceMemoCaption(SPOKEN, 'A.B', showsChinese, time, 12).replace('A.', 'A')).toBe(caption)
})

test.each([
  [{ displayDuration: '12' }, 12],
  [{ mediaDuration: 7400, displayDuration: 12 }, 7],
  [{ displayDuration: 0.2 }, 1],
  [{}, 6],
])('a memo with %o lasts %d s until its sound tells more', (metadata, seconds) => {
  // Twenty letters at 3.8 a second make 5.26 s, rounded up to 6.
  expect(fallbackMemoDuration({ body: '二'.repeat(20), metadata })).toBe(seconds)
})
