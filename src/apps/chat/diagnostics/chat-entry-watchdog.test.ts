/*
 * Runs the watchdog on fake timers with event reporting mocked, and reads back the reason of the
 * events sent. The start event is turned off because it carries no reason and would add an
 * undefined entry. A table covers chats left in one state, and a last test follows one chat
 * through updates.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { trackJourneyEvent } from '@/platform/journey-events'
import { createChatEntryWatchdog } from './chat-entry-watchdog'
import type { ChatEntryState } from './chat-entry-watchdog'

vi.mock('@/platform/journey-events', () => ({
  trackJourneyEvent: vi.fn(),
  clientEnvironmentSnapshot: () => ({}),
}))

beforeEach(() => {
  vi.useFakeTimers()
  // The mock is shared by the tests, so calls from an earlier one would otherwise show up in
  // reasons().
  vi.mocked(trackJourneyEvent).mockClear()
})
afterEach(() => vi.useRealTimers())

const empty: ChatEntryState = {
  conversationLocalId: 'c',
  activeMaskCharacterId: 'm',
  virtualAccountId: 'v',
  rawMessageCount: 0,
  messageBlockCount: 0,
  hasChatError: false,
  chatErrorCode: null,
  loadingVisible: false,
}
const reasons = () =>
  vi.mocked(trackJourneyEvent).mock.calls.map(([, fields]) => (fields as Record<string, unknown>).reason)

it.each<[string, Partial<ChatEntryState>, string[]]>([
  ['without messages', {}, ['messages_timeout']],
  ['without an account', { virtualAccountId: null }, ['mask_timeout']],
  ['whose messages give no blocks', { rawMessageCount: 3 }, ['blocks_empty_timeout']],
  [
    'that keeps loading',
    { rawMessageCount: NaN, loadingVisible: true },
    ['messages_timeout', 'loading_stuck'],
  ],
  ['without a conversation', { conversationLocalId: null, loadingVisible: true }, []],
  ['that shows an error', { hasChatError: true }, ['chat_error_visible']],
])('reports a chat %s', async (_, change, expected) => {
  createChatEntryWatchdog({ ...empty, ...change }, { emitStarted: false })
  await vi.advanceTimersByTimeAsync(20_000)
  expect(reasons()).toEqual(expected)
})

it('counts a stall from its beginning, and is done once messages show', async () => {
  const watchdog = createChatEntryWatchdog(empty, { emitStarted: false })
  await vi.advanceTimersByTimeAsync(7000)
  watchdog.update({ ...empty, loadingVisible: true })
  // 7000 + 1500 = 8500 ms is past the 8000 for messages, whose wait the update did not restart;
  // loading has lasted only 1500 of its own 8000.
  await vi.advanceTimersByTimeAsync(1500)
  expect(reasons()).toEqual(['messages_timeout'])
  watchdog.update({ ...empty, rawMessageCount: 2, messageBlockCount: 1 })
  // Loading again after blocks were shown starts no timer, since the entry is already resolved.
  watchdog.update({ ...empty, loadingVisible: true })
  await vi.advanceTimersByTimeAsync(20_000)
  expect(reasons()).toEqual(['messages_timeout', 'message_blocks_visible'])
})
