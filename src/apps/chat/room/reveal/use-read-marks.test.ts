/*
 * Drives useReadMarks through refs that the test flips by hand, with the server call mocked and
 * the clock faked. Each step changes a condition, lets the watchers run and compares the orders
 * sent so far, so the expected lists accumulate from step to step.
 */
import { computed, effectScope, nextTick, ref, shallowRef } from 'vue'
import { expect, test, vi } from 'vitest'
import { normalizeChatMessage } from '../../data/rules/chat-message'
import type { RoomConversation } from '../contracts'
import { useReadMarks } from './use-read-marks'

/**
 * Hoisted because vi.mock is lifted above the imports, and its factory needs this function.
 */
const markConversationRead = vi.hoisted(() => vi.fn())
vi.mock('@/core/root/use-wechat', () => ({
  useWechat: () => ({ markConversationRead, messagePageFor: () => undefined }),
}))

test('marks what the user sees, nothing under a cover, and tries once more after a failure', async () => {
  vi.useFakeTimers()
  const message = (id: string) => normalizeChatMessage({ id, messageOrder: id })
  const shown = shallowRef([message('1')])
  const [isInFront, isOverlayOpen] = [ref(false), ref(false)]
  const scope = effectScope()
  const room = { conversationId: ref('a'), messages: shown } as unknown as RoomConversation
  const markRead = scope.run(() =>
    useReadMarks(room, { visibleMessages: computed(() => shown.value), isInFront }, isOverlayOpen),
  )!
  const marked = () => markConversationRead.mock.calls.map(([, cursor]) => cursor.order)
  const become = async (change: () => void) => {
    change()
    await nextTick()
  }

  markConversationRead.mockRejectedValue(new Error('offline'))
  await become(markRead)
  expect(marked()).toEqual([])
  await become(() => (isInFront.value = true))
  // The first call fails, the retry 1000 ms later fails too, and a failed retry plans no other:
  // two calls, however long the wait.
  await vi.advanceTimersByTimeAsync(5000)
  expect(marked()).toEqual(['1', '1'])

  markConversationRead.mockResolvedValue(null)
  await become(() => (isOverlayOpen.value = true))
  await become(() => (shown.value = [message('1'), message('2')]))
  expect(marked()).toEqual(['1', '1'])
  // Closing the overlay is itself a watched change, so message 2, which came under it, is marked
  // now.
  await become(() => (isOverlayOpen.value = false))
  expect(marked()).toEqual(['1', '1', '2'])
  scope.stop()
  vi.useRealTimers()
})
