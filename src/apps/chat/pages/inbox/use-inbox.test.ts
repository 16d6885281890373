/*
 * Drives `useInbox` with mocked notification calls whose answers the tests release by hand, so
 * that loads can overlap in a chosen order. `answers` queues the open requests, `asked` lists the
 * cursors requested so far, and `summary` stands in for the unread counter that the inbox watches.
 * Each inbox lives in an effect scope that the next `beforeEach` stops; otherwise its watcher
 * would go on reacting to the shared counter.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { effectScope, nextTick, shallowRef } from 'vue'
import {
  clearRead,
  fetchNotifications,
  markRead,
  type EngagementNotification,
  type NotificationPage,
} from '@/core/engagement/notifications-api'
import { applyNotificationAction } from '@/core/root/apply-notification-action'
import { useInbox } from './use-inbox'

const summary = shallowRef({ unreadCount: 0 })
// `vi.mock` is hoisted above `summary`. That works because `summary` is read only when
// `useEngagement` is called.
vi.mock('@/core/root/engagement', () => ({ useEngagement: () => ({ summary }) }))
vi.mock('@/core/root/apply-notification-action')
vi.mock('@/core/root/notifications', () => ({ markNotificationRead: (id: string) => markRead(id) }))
vi.mock('@/core/engagement/notifications-api')

const notice = (id: string, given: Partial<EngagementNotification> = {}) =>
  ({ id, category: '', readAt: null, action: { target: id }, ...given }) as EngagementNotification

const answers: { resolve: (page: NotificationPage) => void; reject: (error: Error) => void }[] = []
const asked = () => vi.mocked(fetchNotifications).mock.calls.map(([query]) => query?.cursor)
async function answer(items: EngagementNotification[], nextCursor: string | null = null): Promise<void> {
  // The oldest request is answered first, and the wait lets the code behind it run before the test
  // looks at the result.
  answers.shift()?.resolve({ items, nextCursor })
  await vi.waitFor(() => undefined)
}
let page = effectScope()
const openInbox = () => page.run(useInbox)!

beforeEach(() => {
  vi.clearAllMocks()
  page.stop()
  page = effectScope()
  answers.length = 0
  summary.value = { unreadCount: 2 }
  vi.mocked(fetchNotifications).mockImplementation(
    () => new Promise((resolve, reject) => answers.push({ resolve, reject })),
  )
})

test('a tap marks the notice read and follows it; a wish that is ready stays unread', async () => {
  const inbox = openInbox()
  await answer([notice('a'), notice('b', { category: 'tuijian_wish_ready' })])
  for (const item of inbox.items.value) inbox.open(item)
  expect(inbox.items.value.map(({ readAt }) => Boolean(readAt))).toEqual([true, false])
  expect(vi.mocked(markRead).mock.calls).toEqual([['a']])
  expect(vi.mocked(applyNotificationAction).mock.calls).toEqual([[{ target: 'a' }], [{ target: 'b' }]])
})

test('new notices reload the list, also those that come while a page loads', async () => {
  const inbox = openInbox()
  await answer([notice('a')], 'next')
  // A fall from 2 to 1 must not load anything, so the first request stays the only one.
  summary.value = { unreadCount: 1 }
  await nextTick()
  expect(asked()).toEqual([null])

  inbox.loadNext()
  // The rise comes while the page at 'next' is loading, so it is only noted, and the second
  // `loadNext` is ignored. Once 'b' has arrived, the first page is requested again and replaces
  // both 'a' and 'b'.
  summary.value = { unreadCount: 2 }
  await nextTick()
  inbox.loadNext()
  expect(asked()).toEqual([null, 'next'])
  await answer([notice('b')])
  expect(asked()).toEqual([null, 'next', null])
  await answer([notice('c'), notice('a')])
  expect(inbox.items.value.map(({ id }) => id)).toEqual(['c', 'a'])
})

test('only an inbox that was never read shows the failure; one that can not be cleared stays', async () => {
  const inbox = openInbox()
  answers.shift()!.reject(new Error('engagement API 503'))
  await vi.waitFor(() => expect(inbox.failure.value).toBe('503'))
  void inbox.load()
  await answer([notice('a', { readAt: 'now' })])
  vi.mocked(clearRead).mockRejectedValueOnce(new Error('offline'))
  await inbox.clear()
  // The two requests are the failed first load and the repeated one: a refused clear doesn't
  // reload.
  expect(asked()).toHaveLength(2)
  void inbox.load()
  answers.shift()!.reject(new Error('offline'))
  await vi.waitFor(() => expect(inbox.isLoading.value).toBe(false))
  // This load failed too, but the inbox has been read once, so the failure stays hidden and the
  // old notice stays in the list.
  expect([inbox.failure.value, inbox.items.value.length]).toEqual([null, 1])
})
