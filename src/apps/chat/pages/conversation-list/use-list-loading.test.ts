/*
 * Runs useListLoading in a mounted page together with the chat actions, a store and the list
 * cache. Requests for conversations stay pending until a test answers or fails them by their
 * position in lists, so slow, failing and overtaken loads can be played out step by step. Timers
 * are faked, and waiting times pass by advancing the clock. fake-indexeddb is imported first, so
 * that IndexedDB exists before the other modules load.
 */
import 'fake-indexeddb/auto'
import { mount } from '@vue/test-utils'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { defineComponent, nextTick, ref, shallowRef } from 'vue'
import { createChatActions } from '../../data/chat-actions'
import type { ChatApi } from '../../data/chat-api'
import { readConversationListCache, writeConversationListCache } from '../../data/conversation-list-cache'
import { createFakeChat, fakeRow, pendingAnswers } from '../../data/fake-chat'
import { rememberConversationList } from '../../data/remember-conversation-list'
import type { ConversationSummary } from '../../data/rules/conversation-summary'
import { useListLoading } from './use-list-loading'

vi.mock('../../diagnostics/wechat-diagnostics')
beforeEach(() => void vi.useFakeTimers())
afterEach(() => void vi.useRealTimers())

/** The page before a server that answers when the test says so. */
async function openPage(virtualAccountId: string | null = 'va') {
  const lists = pendingAnswers<ConversationSummary[]>()
  const api = {
    fetchConversations: lists.request,
    // These requests answer with empty lists at once, so the conversations alone are what a page
    // waits for.
    fetchFriendRequests: async () => [],
    fetchFriendships: async () => [],
    fetchDeletedFriendships: async () => [],
    fetchBlocks: async () => [],
  } as Partial<ChatApi>
  const { signal, store } = createFakeChat()
  // No persona is set for the fake store's list, so a page begins as before any load.
  store.update({ conversationsVirtualAccountId: null })
  const actions = createChatActions(signal, store, api as ChatApi)
  rememberConversationList(store, () => signal.userId)
  // Mirrors the store into a ref, since Vue doesn't notice changes of the store by itself.
  const state = shallowRef(store.getState())
  store.subscribe((now) => (state.value = now))
  const account = ref(virtualAccountId)
  const userId = signal.userId

  // Separate from openPage, so that a test can fill the cache before the page is set up.
  const start = async () => {
    let loading!: ReturnType<typeof useListLoading>
    // A component gives the composable a setup to run in. mount runs it synchronously, so loading
    // is assigned before it is returned.
    const page = defineComponent({
      setup() {
        loading = useListLoading({
          wechat: {
            ...actions,
            state,
            conversations: () => state.value.conversations,
            loading: () => state.value.loading,
          },
          mask: { characterId: ref('me'), virtualAccountId: account } as never,
          userId: () => userId,
          isActive: () => true,
          onRows: () => undefined,
        })
        return () => null
      },
    })
    mount(page)
    await nextTick()
    return loading
  }
  const previews = () => state.value.conversations.map((row) => row.lastPreview)
  return { lists: lists.calls, actions, account, userId, previews, start }
}
/**
 * The async form also lets pending promises run, and one millisecond is far below the waiting
 * times tested here.
 */
const settle = () => vi.advanceTimersByTimeAsync(1)

test('the rows of the last visit are there at once, and a slow answer is told only after a while', async () => {
  const { lists, actions, previews, start, userId } = await openPage()
  // Written before start, so text 1 is shown and no skeleton is needed although lists[0] is still
  // pending.
  writeConversationListCache(userId, 'va', [fakeRow(1)])
  const { notice, showsSkeleton } = await start()
  expect(previews()).toEqual(['text 1'])
  expect(showsSkeleton.value).toBe(false)
  expect(notice.isReceiving.value).toBe(true)

  // After 3000 ms the receiving state gives way to the visible notice; the answer then ends both.
  await vi.advanceTimersByTimeAsync(3000)
  expect([notice.isVisible.value, notice.isReceiving.value]).toEqual([true, false])
  lists[0]?.answer([fakeRow(1, { groupName: 'new' })])
  await settle()
  expect([notice.isVisible.value, notice.isReceiving.value]).toEqual([false, false])

  // The next visit begins with what has been seen last, whatever came after the list.
  actions.updateConversationLocal('c', (row) => ({ ...row, lastPreview: 'later' }))
  // Gives the cache time to be written. The kept row has to hold both the name from the server and
  // the preview changed locally.
  await vi.advanceTimersByTimeAsync(1000)
  const [kept] = readConversationListCache(userId, 'va')
  expect([kept?.groupName, kept?.lastPreview]).toEqual(['new', 'later'])
  // The switch to another persona must not empty the rows kept for va.
  actions.activateVirtualAccount('other')
  await vi.advanceTimersByTimeAsync(1000)
  expect(readConversationListCache(userId, 'va')).toHaveLength(1)
})

test('a failure fills the page only while there is nothing else to show', async () => {
  const { lists, start } = await openPage()
  const { errorCode, showsSkeleton, retry, retryLatest } = await start()
  expect(showsSkeleton.value).toBe(true)
  // Nothing else is on screen, so the failure takes the place of the skeleton, with code 2001.
  lists[0]?.fail(new Error('offline'))
  await settle()
  expect([errorCode.value, showsSkeleton.value]).toEqual([2001, false])

  retry()
  // retry clears the code and brings the skeleton back at once, before lists[1] is answered.
  expect([errorCode.value, showsSkeleton.value]).toEqual([null, true])
  lists[1]?.answer([fakeRow(1)])
  await settle()
  // A row is there by now, so the failure of this third request leaves errorCode null.
  retryLatest()
  lists[2]?.fail(new Error('offline'))
  await settle()
  expect(errorCode.value).toBeNull()
})

test('a page that waits too long says for what', async () => {
  const waiting = await (await openPage()).start()
  const personless = await (await openPage(null)).start()
  // Both pages wait on the same clock. The one with a persona, whose list stays unanswered, ends
  // at 2003, and the one without a persona at 2002.
  await vi.advanceTimersByTimeAsync(8000)
  expect([waiting.errorCode.value, personless.errorCode.value]).toEqual([2003, 2002])
})

test('a load that somebody else overtook is neither an empty list nor cached as one', async () => {
  const { lists, actions, start, userId, previews } = await openPage()
  writeConversationListCache(userId, 'va', [fakeRow(1)])
  await start()
  // Makes the second request, which stays pending and overtakes the page's own. The empty answer
  // to the first must therefore change neither the rows nor the cache.
  void actions.refreshConversations()
  lists[0]?.answer([])
  await settle()
  expect(previews()).toEqual(['text 1'])
  expect(readConversationListCache(userId, 'va')).toHaveLength(1)
  // Index 2 is a further request, made after the first load turned out to be overtaken; without it
  // the page would keep the old row.
  lists[2]?.answer([fakeRow(2, { conversationLocalId: 'other' })])
  await settle()
  expect(previews()).toEqual(['text 2'])
})

test('another persona starts with a waiting page of its own', async () => {
  const { lists, account, start, previews } = await openPage()
  const { showsSkeleton } = await start()
  lists[0]?.answer([fakeRow(1)])
  await settle()
  account.value = 'other'
  await nextTick()
  // The first persona's rows are gone before the second one's answer arrives, which is the request
  // at index 1.
  expect([previews(), showsSkeleton.value]).toEqual([[], true])
  lists[1]?.answer([fakeRow(2)])
  await settle()
  expect(previews()).toEqual(['text 2'])
})
