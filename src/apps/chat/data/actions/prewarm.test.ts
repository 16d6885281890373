/*
 * Checks how message pages are fetched ahead: in what order, what a tap, a pull or a change of
 * persona does to the queue, and what ends up in the store. The fake api notes each requested
 * conversation in `fetched` and leaves the answer open, so a test decides when and in what order
 * requests are answered or fail.
 */
import 'fake-indexeddb/auto'
import { beforeEach, expect, test, vi } from 'vitest'
import type { ChatMessagePage } from '../api/message-pages'
import { createFakeChat, fakeMessage, fakeMessages, fakePage, pendingAnswers } from '../fake-chat'
import { storedMessages, writeMessages } from '../stored-messages'
import type { ChatContext } from './context'
import { cancelQueuedMessagePrewarms } from './initial-page-jobs'
import { loadMessages } from './message-loading'
import { prewarmMessages } from './prewarm'

const fetched: string[] = []
let pages: ReturnType<typeof pendingAnswers<ChatMessagePage>>
let chat: ChatContext

beforeEach(() => {
  // Emptied in place, because the constant array is shared by all the tests.
  fetched.length = 0
  pages = pendingAnswers()
  chat = createFakeChat({
    fetchMessagePage: (_user, conversation) => {
      fetched.push(conversation)
      return pages.request()
    },
  })
})

const count = (conversation: string) => storedMessages(chat.store, conversation).length
const page = () => fakePage(fakeMessages(1, 3))

test('pages are fetched ahead one at a time, and a tap takes over the one that waits', async () => {
  const prewarms = ['a', 'b', 'c'].map((id) => prewarmMessages(chat, id))
  expect(fetched).toEqual(['a'])
  const opening = loadMessages(chat, 'b')
  // The tap on b doesn't wait for a, which is still unanswered; c stays in the queue until a is
  // done.
  expect(fetched).toEqual(['a', 'b'])
  pages.calls[1]?.answer(page())
  expect(await opening).toBe(true)
  pages.calls[0]?.answer(page())
  await vi.waitFor(() => expect(fetched).toEqual(['a', 'b', 'c']))
  pages.calls[2]?.answer(fakePage([], false))
  await Promise.all(prewarms)
  // b was fetched once for both its prewarm and its opening, and c was answered with an empty
  // page.
  expect(['a', 'b', 'c'].map(count)).toEqual([3, 3, 0])

  await Promise.all([
    prewarmMessages(chat, 'a'),
    prewarmMessages(chat, 'b', true),
    prewarmMessages(chat, 'c'),
  ])
  // All three have had their answer, even the empty c, so neither a prewarm nor the pull on b asks
  // again.
  expect(fetched).toHaveLength(3)
})

test('a pull that finds nothing keeps what is stored, one that finds something joins it', async () => {
  // Written straight to the store without a page from the server, so the pull still has a reason
  // to fetch.
  writeMessages(chat.store, 'c', fakeMessages(1, 2))
  const empty = prewarmMessages(chat, 'c', true)
  pages.calls[0]?.answer(fakePage([], false))
  await empty
  expect(count('c')).toBe(2)
  const pull = prewarmMessages(chat, 'c', true)
  pages.calls[1]?.answer(fakePage([fakeMessage(2), fakeMessage(3)]))
  await pull
  // Messages 1 and 2 were stored and 2 and 3 came in; the shared one counts once, which makes
  // three.
  expect(count('c')).toBe(3)
})

test('a switch of persona turns away everything that has not begun', async () => {
  const running = prewarmMessages(chat, 'a')
  const waiting = ['b', 'c', 'd'].map((id) => prewarmMessages(chat, id))
  // Both steps belong to the switch: the new revision makes the running fetch outdated, and the
  // cancel rejects those still queued.
  chat.contextRevision += 1
  cancelQueuedMessagePrewarms(chat)
  const results = await Promise.allSettled(waiting)
  expect(results).toEqual(
    waiting.map(() => ({ status: 'rejected', reason: new Error('wechat_context_changed') })),
  )
  pages.calls[0]?.answer(page())
  await running
  // The answer for a came after the switch, so its three messages are not stored, and b, c and d
  // were never requested.
  expect([fetched, count('a')]).toEqual([['a'], 0])
})

test('a pull waits so long from the start of its fetch, then the next one begins', async () => {
  vi.useFakeTimers()
  const done = vi.fn()
  const pull = (id: string) => prewarmMessages(chat, id, true, { giveUpMs: 8000 }).then(() => done(id))
  void pull('a')
  void pull('b')
  await vi.advanceTimersByTimeAsync(7999)
  // One millisecond before the limit a still blocks the queue. At 8000 ms its pull resolves
  // without an answer and b is fetched, so b's own wait starts there and not when it was queued.
  expect([fetched, done.mock.calls]).toEqual([['a'], []])
  await vi.advanceTimersByTimeAsync(1)
  expect([fetched, done.mock.calls]).toEqual([['a', 'b'], [['a']]])

  // Whoever asks again for the hung fetch isn't kept waiting either.
  await pull('a')
  // The answer to the fetch that was given up comes too late and stores nothing. The failure of b
  // still resolves its pull, as the last `done` call shows.
  pages.calls[0]?.answer(page())
  pages.calls[1]?.fail(new Error('offline'))
  await vi.advanceTimersByTimeAsync(0)
  expect([count('a'), done.mock.calls]).toEqual([0, [['a'], ['a'], ['b']]])
  vi.useRealTimers()
})
