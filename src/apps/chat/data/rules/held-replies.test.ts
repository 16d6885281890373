/*
 * Covers when finished replies are released or held back, and which messages qualify for a gradual
 * reveal. The replies share one timestamp, so their order alone decides the sequence.
 */
import { expect, test } from 'vitest'
import { normalizeChatMessage } from './chat-message'
import { releaseHeldReplies } from './held-replies'
import { isRevealEligible, splitAtScreenAnchor, trackScreenFront } from './reveal-rules'

const reply = (id: string, order: number) =>
  normalizeChatMessage({ id, createdAt: '2026-05-01T10:00:00.000000Z', messageOrder: order })

// The columns are: thinking, orders arriving, orders held, ids still held, ids released. Reply 3
// joins the held 2 and waits; reply 1 belongs before 2 and releases both; two at once release
// everything, sorted.
test.each([
  ['nothing at all', true, [], [], '', ''],
  ['the thinking ends', false, [], [2], '', '2'],
  ['the thinking goes on', true, [], [2], '2', ''],
  ['a lone reply while thinking', true, [3], [2], '2 3', ''],
  ['an earlier reply arrives', true, [1], [2], '', '1 2'],
  ['two arrive together', true, [4, 3], [2], '', '2 3 4'],
])('%s', (_case, thinking, incoming, held, hold, enqueue) => {
  const replies = (orders: number[]) => orders.map((order) => reply(String(order), order))
  const result = releaseHeldReplies({ thinking, incomingReady: replies(incoming), held: replies(held) })
  const ids = (messages: { id: string }[]) => messages.map(({ id }) => id).join(' ')
  expect([ids(result.hold), ids(result.enqueue)]).toEqual([hold, enqueue])
})

test('only what arrives live, before the eyes and not long ago is revealed', () => {
  const shown = 100_000
  expect(isRevealEligible(false, true)).toBe(true)
  // A message may be somewhat older than the moment the screen appeared: 4 seconds pass, 6 don't.
  expect(isRevealEligible(false, true, { createdAtMs: shown - 4000, screenShownAtMs: shown })).toBe(true)
  expect(isRevealEligible(false, true, { createdAtMs: shown - 6000, screenShownAtMs: shown })).toBe(false)
  // A zero stands for a screen that hasn't been shown, so even a message with a later time isn't
  // revealed.
  expect(isRevealEligible(false, true, { createdAtMs: shown, screenShownAtMs: 0 })).toBe(false)
  expect(isRevealEligible(true, true)).toBe(false)
  expect(isRevealEligible(undefined, true)).toBe(false)
  expect(isRevealEligible(false, false)).toBe(false)
})

test('the anchor itself and what follows is live', () => {
  const messages = [reply('a', 1), reply('b', 2), reply('c', 3)]
  // The anchor has no id and is matched by time and order: `b`, with order 2, is already live.
  const anchor = { createdAt: '2026-05-01T10:00:00.000000Z', messageOrder: '2' }
  expect(splitAtScreenAnchor(messages, anchor).live.map(({ id }) => id)).toEqual(['b', 'c'])
  expect(splitAtScreenAnchor(messages, null).prepend).toEqual([])
})

test('the time of coming to the front outlives leaving it', () => {
  const shown = trackScreenFront({ inFront: false, shownAtMs: 0 }, true, 5)
  // The same object comes back when nothing changes, and the first time, 5, isn't overwritten by
  // 9.
  expect(trackScreenFront(shown, true, 9)).toBe(shown)
  expect(trackScreenFront(shown, false, 9)).toEqual({ inFront: false, shownAtMs: 5 })
})
