/*
 * Checks the pure scrolling rules and the block window with plain numbers, without a DOM. Most
 * cases sit right at a threshold or change one value of a passing case, so a failure points to a
 * single condition.
 */
import { expect, test } from 'vitest'
import { blockAt, blockWindow } from './block-window'
import { isLayoutOnlyScrollChange, shouldBackfillShortChat, shouldLoadOlderOnScroll } from './scroll-rules'

/**
 * With these defaults the list can scroll 1400 px, so 100 is near the top.
 */
const at = (scrollTop: number, scrollHeight = 2000, clientHeight = 600) => ({
  scrollTop,
  scrollHeight,
  clientHeight,
})

// Columns are the name, the current snapshot, the previous one and the result. While the content
// grows, an upward move of up to 1 px still counts as layout; from 100 to 95 is 5 px, so the
// reader did it.
test.each([
  ['nothing is known of before', at(100), null, false],
  ['messages came below', at(100, 2300), at(100), true],
  ['messages came while the reader scrolled up', at(95, 2300), at(100), false],
  ['the reader scrolled up', at(95), at(100), false],
  ['nothing moved', at(100), at(100), true],
  ['the reader scrolled down', at(104), at(100), false],
  ['messages went', at(100, 1900), at(100), false],
  ['the keyboard came', at(100, 2000, 300), at(100), false],
])('only the layout has changed: %s', (_name, now, before, expected) => {
  expect(isLayoutOnlyScrollChange(now, before)).toBe(expected)
})

test('older messages are fetched at the top of a long chat, or when a chat is too short to scroll', () => {
  const top = { ...at(80), followingTail: false, topThreshold: 80, bottomThreshold: 96 }
  expect(shouldLoadOlderOnScroll(top)).toBe(true)
  expect(shouldLoadOlderOnScroll({ ...top, scrollTop: 81 })).toBe(false)
  expect(shouldLoadOlderOnScroll({ ...top, followingTail: true })).toBe(false)
  // 690 - 600 leaves 90 px to scroll, within the 96 of the bottom threshold, so the chat counts as
  // short; backfilling covers that case below.
  expect(shouldLoadOlderOnScroll({ ...top, scrollHeight: 690 })).toBe(false)

  const short = {
    ...at(0, 690),
    anchored: false,
    messageCount: 3,
    hasMoreOlder: true,
    loadingOlder: false,
    bottomThreshold: 96,
    pagesLoaded: 0,
    maxPages: 3,
  }
  expect(shouldBackfillShortChat(short)).toBe(true)
  for (const change of [{ anchored: true }, { pagesLoaded: 3 }, { scrollHeight: 700 }, { clientHeight: 0 }]) {
    expect(shouldBackfillShortChat({ ...short, ...change })).toBe(false)
  }
})

test('of a long chat only what is near the screen is rendered, and the rest keeps its room', () => {
  const heights = Array.from({ length: 5000 }, () => 100)
  // Without a first block it fills 600 + 1000 px upwards from the end: 16 blocks of 100, hence
  // 5000 - 16 = 4984.
  expect(blockWindow(heights, null, 600, 1000)).toEqual({ from: 4984, to: 5000, above: 498_400, below: 0 })
  // Here 1600 px go down from block 2000 and only the margin of 1000 goes up: 16 blocks after it,
  // 10 before.
  expect(blockWindow(heights, 2000, 600, 1000)).toEqual({
    from: 1990,
    to: 2016,
    above: 199_000,
    below: 298_400,
  })
  expect(blockWindow(heights.slice(0, 3), 1, 600, 1000)).toEqual({ from: 0, to: 3, above: 0, below: 0 })
  // Positions outside the list give its first or last block.
  expect([blockAt(heights, 250), blockAt(heights, -5), blockAt(heights, 1e9)]).toEqual([2, 0, 4999])
})
