/*
 * Checks `useRoomLoading` against a faked store, mask and event tracking, under fake timers.
 * `open` builds a minimal room, runs the composable in its own effect scope and lets the first
 * load settle. `account`, `page` and `reports` are shared by the tests and reset before each. A
 * test that opens several rooms stops the scope in between, so that watchers and timers of the
 * earlier room don't join in.
 */
import { computed, effectScope, nextTick, ref, shallowRef } from 'vue'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import type { ChatBubbleBlock } from '../../data/rules/bubble-blocks'
import type { ChatMessage } from '../../data/rules/chat-message'
import type { RoomConversation } from '../contracts'
import { useRoomLoading } from './use-room-loading'

/**
 * Hoisted because `vi.mock` factories are moved above the imports and may run before ordinary
 * constants exist.
 */
const store = vi.hoisted(() => ({
  loadMessages: vi.fn(),
  loadMessagesAround: vi.fn(),
  enterConversation: vi.fn(),
}))
/**
 * Needs no hoisting: the mock reads it only when `useEffectiveMask` is called, which is after this
 * line has run.
 */
const account = ref<string | null>('me')
const page = ref({ initialLoaded: false })
const reports = vi.hoisted(() => [] as string[])

vi.mock('@/core/root/use-wechat', () => ({
  useWechat: () => store,
}))
vi.mock('@/core/session/acting-identity', () => ({
  useEffectiveMask: () => ({ virtualAccountId: account, characterId: ref('c-me') }),
}))
// Only the outgoing event is faked, so the diagnostics that build it run for real; of each event
// just the reason is kept.
vi.mock('@/platform/journey-events', () => ({
  clientEnvironmentSnapshot: () => ({}),
  trackJourneyEvent: (_name: string, { reason }: { reason: string }) => reports.push(reason),
}))

const notFound = new Error('wechat_conversation_not_found')
let scope = effectScope()
beforeEach(() => {
  vi.useFakeTimers()
  store.loadMessages.mockReset().mockResolvedValue(true)
  store.loadMessagesAround.mockReset().mockResolvedValue(undefined)
  account.value = 'me'
  page.value = { initialLoaded: false }
  reports.length = 0
})
afterEach(() => {
  scope.stop()
  vi.useRealTimers()
})

async function open(id = 'dm:me:ann', { held = [] as string[], anchorId = '' } = {}) {
  const messages = shallowRef(held.map((each) => ({ id: each }) as ChatMessage))
  const oldPlaceId = ref(anchorId)
  const isAtOldMessage = computed(() => oldPlaceId.value !== '')
  const room = { conversationId: ref(id), messages, messagePage: page, oldPlaceId, isAtOldMessage }
  // Two ids are special: 'waiting' is neither visible nor has a block, 'broken' is visible but has
  // no block. Any other id has both.
  const blocks = computed(() =>
    messages.value.flatMap(({ id }) =>
      id === 'waiting' || id === 'broken' ? [] : [{ id } as ChatBubbleBlock],
    ),
  )
  scope = effectScope()
  const loading = scope.run(() =>
    useRoomLoading(room as unknown as RoomConversation, {
      visibleMessages: computed(() => messages.value.filter(({ id }) => id !== 'waiting')),
      blocks,
      isEntering: ref(false),
    }),
  )!
  // Advancing by 0 ms lets settled promises run their handlers, so a first load that fails at once
  // has already been dealt with.
  await vi.advanceTimersByTimeAsync(0)
  return { ...loading, messages, oldPlaceId, error: loading.chatErrorCode }
}

test('a chat that is not found is asked for three times, and shows once it is there', async () => {
  store.loadMessages.mockRejectedValue(notFound)
  const { error, messages } = await open()
  // The calls come at 0, 250 and 500 ms. At 499 ms there are two and no error; one millisecond
  // later the third fails and the error shows.
  await vi.advanceTimersByTimeAsync(499)
  expect([error.value, store.loadMessages.mock.calls.length]).toEqual([null, 2])
  await vi.advanceTimersByTimeAsync(1)
  expect([error.value, store.loadMessages.mock.calls.length]).toEqual([2102, 3])
  expect(reports).toEqual([
    'initial_messages:not_found_retry',
    'initial_messages:not_found_retry',
    'initial_messages',
  ])
  // The message brings a block, and the change from no blocks to some clears the error.
  messages.value = [{ id: 'm' } as ChatMessage]
  await nextTick()
  expect(error.value).toBe(null)
})

test('a failure takes nothing away that is on the screen; a failed retry is told', async () => {
  store.loadMessages.mockRejectedValue(new Error('offline'))
  // With a message held the failure is reported but not shown. The retry below fails in the same
  // way and is shown, because the user asked for it.
  const { error, retry } = await open('dm:me:ann', { held: ['m'] })
  expect([error.value, reports]).toEqual([null, ['initial_messages']])
  await retry()
  expect(error.value).toBe(2102)
})

test('without a chat, a persona or an answer the page says so in the end', async () => {
  // A missing conversation is an error at once, without any timer.
  expect((await open('')).error.value).toBe(2101)
  scope.stop()

  account.value = null
  const { error } = await open()
  expect(store.loadMessages).not.toHaveBeenCalled()
  await vi.advanceTimersByTimeAsync(3000)
  expect(error.value).toBe(2104)
  scope.stop()

  account.value = 'me'
  // A promise that never settles: nothing is thrown, so only the timer can end the wait.
  store.loadMessages.mockReturnValue(new Promise(() => undefined))
  const silent = await open()
  await vi.advanceTimersByTimeAsync(7999)
  expect(silent.error.value).toBe(null)
  await vi.advanceTimersByTimeAsync(1)
  expect(silent.error.value).toBe(2103)
})

test('messages without a block are an error, unless they only wait for their turn', async () => {
  // Marked as loaded, so that missing blocks no longer count as loading.
  page.value = { initialLoaded: true }
  const waiting = await open('dm:me:ann', { held: ['waiting'] })
  await vi.advanceTimersByTimeAsync(60_000)
  expect(waiting.error.value).toBe(null)
  scope.stop()
  const broken = await open('dm:me:ann', { held: ['broken'] })
  await vi.advanceTimersByTimeAsync(2000)
  expect(broken.error.value).toBe(2105)
})

test('an old place is fetched only when the app no longer has it; whoever leaves it gets the newest', async () => {
  // The anchor message is held already, so the place isn't fetched.
  await open('dm:me:ann', { held: ['old'], anchorId: 'old' })
  expect(store.loadMessagesAround).not.toHaveBeenCalled()
  scope.stop()
  const { oldPlaceId } = await open('dm:me:ann', { anchorId: 'old' })
  expect(store.loadMessagesAround).toHaveBeenCalledWith('dm:me:ann', 'old')
  expect(store.loadMessages).not.toHaveBeenCalled()
  // Emptying the id is how a reader leaves the old place; the watcher on `isAtOldMessage` then
  // loads the newest messages.
  oldPlaceId.value = ''
  await nextTick()
  expect(store.loadMessages).toHaveBeenCalledWith('dm:me:ann')
})
