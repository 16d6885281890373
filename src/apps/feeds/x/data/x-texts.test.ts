/*
 * Pins down the texts, counts and colours that users see, and how post bodies are read. Times are
 * counted back from a fixed moment, so the results don't depend on the clock.
 */
import { expect, test } from 'vitest'
import { postImages, postText } from './x-records'
import { avatarGradientFor, formatCount, formatRelativeTime, formatTalkTime } from './x-texts'

/**
 * Noon UTC keeps the expected dates the same in time zones within 11 hours of UTC.
 */
const NOW = Date.parse('2026-03-20T12:00:00Z')
const ago = (ms: number) => new Date(NOW - ms).toISOString()
const HOUR = 3_600_000

// The first case lies five seconds in the future. The others sit close to the limits where the
// unit changes.
test.each([
  [-5000, '刚刚'],
  [59_000, '刚刚'],
  [60_000, '1分钟前'],
  [24 * HOUR - 60_000, '23小时前'],
  [29 * 24 * HOUR, '29天前'],
  [31 * 24 * HOUR, '2月17日'],
])('%i ms ago is %s', (ms, text) => expect(formatRelativeTime(ago(ms), NOW)).toBe(text))

test('a conversation shows its date after a day', () => {
  expect([59 * 60_000, 25 * HOUR].map((ms) => formatTalkTime(ago(ms), NOW))).toEqual(['59分钟前', '3/19'])
  expect(formatTalkTime('', NOW)).toBe('')
})

// 1.15 is stored slightly below its value and rounds down, while 1.25 is exact and rounds up. 9999
// rounds to 10.0 but keeps its `k`.
test.each([
  [999, '999'],
  [1000, '1k'],
  [1150, '1.1k'],
  [1250, '1.3k'],
  [9999, '10k'],
  [12_345, '1.2w'],
  [1_000_000, '100w'],
])('%i is %s', (count, text) => expect(formatCount(count)).toBe(text))

// A change to the hash, or to the order or number of gradients, shows up here.
test.each([
  ['abc', '#0f172a', '#43e97b'],
  ['blogger-1', '#0f172a', '#43e97b'],
  ['a', '#ffffff', '#c471ed'],
  ['00000000-0000-4000-8000-000000000000', '#ffffff', '#f83600'],
  ['', '#ffffff', '#FF6B6B'],
])('%s keeps its colours', (seed, color, first) => {
  expect(avatarGradientFor(seed)).toMatchObject({ color, background: expect.stringContaining(first) })
})

// An image whose width is a text still counts; the one with an empty address doesn't.
test.each([
  ['晚安', '晚安', 0],
  [{ text: '', images: [{ url: 'a', w: '9' }, { url: '' }] }, '', 1],
  [{ blocks: [{ text: 'a' }, {}, 'b'] }, 'a\nb', 0],
  [null, '', 0],
])('%j reads as %s', (body, text, images) => {
  expect(postText(body)).toBe(text)
  expect(postImages(body)).toHaveLength(images)
})
