/*
 * Pins the clock labels, the progress cap and the seek ratio with worked numbers.
 */
import { expect, test } from 'vitest'
import { playbackProgressPercent, playbackTimeLabels, seekRatioAt } from './playback-clock'

// 7.4 s rounds to 7. At 7.3 s all 7 are played, yet the labels hold at 0:06 and -0:01 until
// `ended` is true.
test.each([
  [7.4, 0, false, '0:00', '-0:07'],
  [7.4, 7.3, false, '0:06', '-0:01'],
  [7.4, 7.3, true, '0:07', '-0:00'],
  [125, 61.9, false, '1:01', '-1:04'],
  [NaN, NaN, false, '0:00', '-0:01'],
])('%d s, %d s played, at the end: %s', (duration, elapsed, ended, elapsedLabel, remainingLabel) => {
  expect(playbackTimeLabels(duration, elapsed, ended)).toEqual({ elapsedLabel, remainingLabel })
})

test('only a length that is known can be reached', () => {
  expect([playbackProgressPercent(9, 8, true, false), playbackProgressPercent(9, 8, false, false)]).toEqual([
    100, 99,
  ])
  expect([seekRatioAt(30, 10, 40), seekRatioAt(0, 10, 40), seekRatioAt(5, 0, 0)]).toEqual([0.5, 0, 0])
})
