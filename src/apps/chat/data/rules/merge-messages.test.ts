/*
 * Fixes the rules by which message lists are ordered and combined: comparing positions, merging
 * fields of two copies, keeping suppressed messages out and letting a fetched page replace its
 * span. Most cases reduce the result to a string of ids, which shows order and membership
 * together.
 */
import { expect, test } from 'vitest'
import { normalizeChatMessage } from './chat-message'
import { mergeChatMessages, mergeConversationMessages, mergeFetchedWindow } from './merge-messages'
import { compareChatMessages, compareMessageOrder, isLaterPosition } from './message-order'

/** A message of that minute. */
const at = (id: string, minute: number, more = {}) =>
  normalizeChatMessage({
    id,
    createdAt: `2026-05-01T10:${String(minute).padStart(2, '0')}:00.000000Z`,
    ...more,
  })
const ids = (messages: { id: string }[]) => messages.map(({ id }) => id).join(' ')
const nothingSuppressed = { suppressedMessageIds: {} }

test('orders are numbers of any length, kept as text', () => {
  expect(compareMessageOrder('007', '7')).toBe(0)
  expect(compareMessageOrder('10', '9')).toBeGreaterThan(0)
  // Thirty nines against a one with thirty zeros: the values differ by one, far beyond what a
  // JavaScript number holds exactly.
  expect(compareMessageOrder('9'.repeat(30), '1' + '0'.repeat(30))).toBeLessThan(0)
})

// `c` has the later microseconds, yet stands before `a` and `b`: within millisecond 123 its order
// 9 comes before 10. `a` and `b` tie on order and fall back to the id.
test('messages of one millisecond stand by order, then by id; without a time they come first', () => {
  const list = [
    normalizeChatMessage({ id: 'b', createdAt: '2026-05-01T10:00:00.123001Z', messageOrder: '10' }),
    normalizeChatMessage({ id: 'a', createdAt: '2026-05-01T10:00:00.123001Z', messageOrder: '10' }),
    normalizeChatMessage({ id: 'c', createdAt: '2026-05-01T10:00:00.123999Z', messageOrder: '9' }),
    normalizeChatMessage({ id: 'timeless' }),
  ]
  expect(ids(list.sort(compareChatMessages))).toBe('timeless c a b')
})

test('positions without an order to compare are the same position', () => {
  const time = '2026-05-01T10:00:00.000000Z'
  // Neither position is later than the other when one lacks an order, so callers see them as
  // equal.
  expect(isLaterPosition(time, '5', time, null)).toBe(false)
  expect(isLaterPosition(time, null, time, '5')).toBe(false)
  expect(isLaterPosition(time, '10', time, '9')).toBe(true)
  // Here a missing time counts as later, whereas sorting whole messages puts one without a time
  // first.
  expect(isLaterPosition(null, '10', time, '9')).toBe(true)
  expect(isLaterPosition('2026-05-01T11:00:00Z', '1', time, '9')).toBe(true)
})

test('an absent field keeps the stored value, null clears it', () => {
  const stored = [at('m', 1, { metadata: { openedAt: 'x' }, zhTranslation: '你好' })]
  const [kept] = mergeChatMessages(stored, [at('m', 1, { body: 'new' })])
  expect(kept).toMatchObject({ body: 'new', metadata: { openedAt: 'x' }, zhTranslation: '你好' })
  const [cleared] = mergeChatMessages(stored, [at('m', 1, { metadata: null, zhTranslation: null })])
  expect(cleared).toMatchObject({ metadata: null, zhTranslation: null })
  // The merge builds new objects; the stored message must stay as it was.
  expect(stored[0]?.metadata).toEqual({ openedAt: 'x' })
})

test('suppressed messages stay away and messages without an id never enter', () => {
  const state = { suppressedMessageIds: { gone: true } } as const
  // `gone` is suppressed and the third message has no id. The rest comes out sorted by time, not
  // in the order passed in.
  const merged = mergeConversationMessages(state, [at('a', 2)], [at('gone', 1), at('', 3), at('b', 0)])
  expect(ids(merged)).toBe('b a')
})

test('a fetched page rules over its own span and nothing else', () => {
  // The page spans minutes 1 to 5, though given in reverse. `older` and `newer` lie outside and
  // stay, `dropped` lies inside and goes, `arrived` is inside too but the callback keeps it.
  const stored = [at('older', 0), at('dropped', 2), at('arrived', 3), at('newer', 9), at('', 2)]
  const page = [at('last', 5), at('first', 1)]
  const arrivedMeanwhile = ({ id }: { id: string }) => id === 'arrived'
  const merged = mergeFetchedWindow(nothingSuppressed, stored, page, arrivedMeanwhile)
  expect(ids(merged)).toBe('older first arrived last newer')
  // An empty page has no span, so nothing counts as outside and the callback alone decides what
  // stays.
  expect(ids(mergeFetchedWindow(nothingSuppressed, stored, [], arrivedMeanwhile))).toBe('arrived')
})
