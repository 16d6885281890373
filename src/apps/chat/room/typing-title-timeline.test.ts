/*
 * Checks the pause timeline over many seeded tickets, at its edges and in windows too short for
 * pauses, and then the choice of the ticket to follow.
 */
import { expect, test } from 'vitest'
import {
  buildTypingTimeline,
  isTypingVisibleAt,
  nextTypingBoundary,
  pickTypingTicket,
  seededTypingRandom,
  TYPING_WINDOW_MS,
} from './typing-title-timeline'

const timelineOf = (ticket: string, windowMs = TYPING_WINDOW_MS) =>
  buildTypingTimeline(seededTypingRandom(ticket), windowMs)

test('types for a while, pauses briefly, types, pauses longer and is there again at the end', () => {
  // The lengths are drawn from the ticket's seed, so ranges are tested over many tickets instead
  // of fixed values.
  for (let ticket = 0; ticket < 400; ticket += 1) {
    const timeline = timelineOf(`ticket-${ticket}`)
    expect(timeline.map(({ on }) => on)).toEqual([true, false, true, false, true])
    const lengths = timeline.map(({ fromMs, toMs }) => toMs - fromMs)
    const [first = 0, short = 0, burst = 0, long = 0, last = 0] = lengths
    expect(lengths.reduce((sum, length) => sum + length)).toBe(TYPING_WINDOW_MS)
    // The first burst is the 4000 ms lead plus a drawn 1200 to 2600 ms.
    expect(first >= 5200 && first <= 6600, `first ${first}`).toBe(true)
    expect(short >= 400 && short <= 900, `short ${short}`).toBe(true)
    expect(burst >= 1200 && burst <= 2600, `burst ${burst}`).toBe(true)
    expect(long >= 1400 && long <= 2200, `long ${long}`).toBe(true)
    expect(last >= 1200, `last ${last}`).toBe(true)
  }
  expect(timelineOf('a')).toEqual(timelineOf('a'))
  expect(timelineOf('a')).not.toEqual(timelineOf('b'))
})

test('a short window has no pauses, and a window that is over shows the title steadily', () => {
  expect(timelineOf('a', 3000)).toEqual([{ fromMs: 0, toMs: 3000, on: true }])
  // Two pauses need at least 4000 + 2 * 1200 + 400 + 1400 = 8200 ms, and 1200 ms are held back for
  // the end. So 9400 is the least window for them.
  expect(timelineOf('a', 9399)).toHaveLength(1)
  expect(timelineOf('a', 0)).toEqual([])
  const timeline = timelineOf('a')
  const pause = timeline[1]!
  // A segment owns its start but not its end, so at `toMs` the next burst already counts.
  expect(isTypingVisibleAt(pause.fromMs, timeline, TYPING_WINDOW_MS)).toBe(false)
  expect(isTypingVisibleAt(pause.toMs, timeline, TYPING_WINDOW_MS)).toBe(true)
  expect(isTypingVisibleAt(-5, timeline, TYPING_WINDOW_MS)).toBe(true)
  expect(nextTypingBoundary(pause.fromMs, timeline, TYPING_WINDOW_MS)).toBe(pause.toMs)
  expect(isTypingVisibleAt(TYPING_WINDOW_MS, timeline, TYPING_WINDOW_MS)).toBe(true)
  expect(nextTypingBoundary(TYPING_WINDOW_MS, timeline, TYPING_WINDOW_MS)).toBeNull()
})

test('follows the answer that lasts longest, and never the acting character', () => {
  const entry = (ticketId: string, expiresAt: number, npcCharacterIds = ['ann']) => ({
    ticketId,
    expiresAt,
    npcCharacterIds,
  })
  const entries = [entry('b', 5), entry('c', 9, ['me']), entry('a', 7), entry('z', 7), entry('', 99)]
  // `c` has no character but the acting one and the entry expiring at 99 has no ticket. `a` and
  // `z` tie at 7, where the greater id wins.
  expect(pickTypingTicket(entries, 'me')).toEqual({ ticketId: 'z', expiresAt: 7 })
  expect(pickTypingTicket([entry('a', 7, ['me']), entry('b', NaN)], 'me')).toBeNull()
})
