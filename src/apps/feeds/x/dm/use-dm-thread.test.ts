/*
 * Runs the thread composable in a bare effect scope, with the API mocked and the shell's state in
 * plain refs, and counts the read marks after each event.
 */
import { flushPromises } from '@vue/test-utils'
import { effectScope, ref } from 'vue'
import { expect, test, vi } from 'vitest'
import { useDmThread } from './use-dm-thread'

/**
 * The vi.mock calls run before the imports, so the object that they hand out must be hoisted as
 * well.
 */
const api = vi.hoisted(() => ({
  fetchDmMessages: vi.fn(async () => ({ messages: [], meBloggerId: 'me' })),
  markDmConversationRead: vi.fn(),
}))
const isTopPage = ref(true)
const dmVersion = ref(0)
vi.mock('../data/x-api', () => api)
vi.mock('@/shell/navigation/use-is-top-page', () => ({ useIsTopPage: () => isTopPage }))
vi.mock('@/core/root/use-veridezi', () => ({
  useVeridezi: () => ({ dmVersion, dmLastConversationId: ref('talk') }),
}))

test('what comes while another page is in front stays unread until the reader is back', async () => {
  const scope = effectScope()
  const nothing = () => undefined
  scope.run(() =>
    useDmThread({
      conversationId: () => 'talk',
      peerBloggerId: () => 'peer',
      onResolved: nothing,
      onChanged: nothing,
    }),
  )
  const marksAfter = async (happens: () => void): Promise<number> => {
    // Setting up the thread marks it read already; clearing keeps that and earlier steps out of
    // the count.
    api.markDmConversationRead.mockClear()
    happens()
    await flushPromises()
    return api.markDmConversationRead.mock.calls.length
  }
  expect(await marksAfter(() => dmVersion.value++)).toBe(1)
  isTopPage.value = false
  expect(await marksAfter(() => dmVersion.value++)).toBe(0)
  // Coming back marks through the watcher of isTopPage, without a new message.
  expect(await marksAfter(() => (isTopPage.value = true))).toBe(1)
  scope.stop()
})
