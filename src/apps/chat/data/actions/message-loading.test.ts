/*
 * Drives the loading of messages against a fake chat whose server requests stay open until a test
 * answers or fails them. That lets a test put other events between a request and its answer: a new
 * message, a cleared history, a persona switch or a later request. The archive runs on a fake
 * IndexedDB and outlives a single chat, which is how a restart can be played. `pages` is shared by
 * the tests, so its list of calls is emptied before a new chat uses it, and the call indexes count
 * from there.
 */
import 'fake-indexeddb/auto'
import { expect, test, vi } from 'vitest'
import type { ChatMessagePage } from '../api/message-pages'
import { queueArchiveWrite } from '../archive/archive-marks'
import { createFakeChat, fakeMessage, fakeMessages, fakePage, pendingAnswers } from '../fake-chat'
import { isPageLoadedId } from '../page-loaded-ids'
import type { ChatMessage } from '../rules/chat-message'
import { mergeIntoStore, storedMessages } from '../stored-messages'
import { confirmSentMessage } from './confirming'
import type { ChatContext } from './context'
import {
  clearConversationMessagesLocalState,
  loadMessages,
  loadOlderMessages,
  refreshMessages,
  refreshMessagesBestEffort,
  whenEnterTailReady,
} from './message-loading'
import { loadMessagesAround, loadNewerAtPlace, loadOlderAtPlace } from './old-places'

const pages = pendingAnswers<ChatMessagePage>()
const newChat = () => {
  // Emptied in place, so `calls[0]` is the first page request made after this chat was created,
  // also after a restart.
  pages.calls.length = 0
  return createFakeChat({ fetchMessagePage: pages.request })
}
/**
 * Orders are held as strings, so both helpers turn them into numbers for a plain comparison.
 */
const shown = (chat: ChatContext) =>
  storedMessages(chat.store, 'c').map(({ messageOrder }) => Number(messageOrder))
const numbers = (from: number, to: number) =>
  fakeMessages(from, to).map(({ messageOrder }) => Number(messageOrder))
const pageState = (chat: ChatContext) => chat.store.getState().messagePages.c
/**
 * Gives 60 ms to work that nobody awaits, then waits for an empty job on the archive's write
 * queue, so a restart finds what the steps before it saved.
 */
async function settled(): Promise<void> {
  await new Promise((resolve) => setTimeout(resolve, 60))
  await queueArchiveWrite(async () => undefined)
}

/** What a persona switch does to the chat's state. */
function switchOwner(chat: ChatContext): void {
  // The raised revision is what running loads compare with the one they started under.
  chat.contextRevision += 1
  chat.store.update({
    conversationsVirtualAccountId: 'other',
    messages: {},
    messagePages: {},
    activeConversationId: null,
  })
}

/** The same user on the next start of the app, with everything but the archive gone. */
async function restart(chat: ChatContext): Promise<ChatContext> {
  await settled()
  const next = newChat()
  // The user id is carried over so that the new chat belongs to the user whose messages were
  // saved.
  Object.assign(next.signal, { userId: chat.signal.userId })
  return next
}

test('the last messages are there before the server answers, which then has the last word', async () => {
  const first = newChat()
  const opening = loadMessages(first, 'c')
  await whenEnterTailReady(first, 'c')
  pages.calls[0]?.answer(fakePage(fakeMessages(1, 40)))
  expect(await opening).toBe(true)

  const chat = await restart(first)
  const again = loadMessages(chat, 'c')
  await whenEnterTailReady(chat, 'c')
  expect(shown(chat)).toEqual(numbers(1, 40))
  // The saved messages count as loaded while the request is still open, so `initialLoaded` and
  // `loadingInitial` are both true here.
  expect(pageState(chat)).toMatchObject({ initialLoaded: true, loadingInitial: true, hasMoreOlder: true })
  expect(isPageLoadedId('c', 'm40')).toBe(true)

  await settled()
  mergeIntoStore(chat.store, 'c', [fakeMessage(43)])
  // The page covers 30 to 42 and lacks 35, so the saved 35 goes. Messages 1 to 29 lie before the
  // page and stay, and 43 stays because it came in after the page was asked for.
  const withoutOne = fakeMessages(30, 42).filter(({ id }) => id !== 'm35')
  pages.calls[0]?.answer(fakePage(withoutOne))
  expect(await again).toBe(true)
  expect(shown(chat)).toEqual([...numbers(1, 34), ...numbers(36, 43)])
  expect(pageState(chat)).toMatchObject({ loadingInitial: false, serverTailGeneration: 1 })
})

test('a message that comes in while an empty chat is being read stays', async () => {
  const chat = newChat()
  const opening = loadMessages(chat, 'c')
  await whenEnterTailReady(chat, 'c')
  // This message arrives after the request went out, so the empty page says nothing about it and
  // must not remove it.
  mergeIntoStore(chat.store, 'c', [fakeMessage(1)])
  pages.calls[0]?.answer(fakePage([], false))
  await opening
  expect(shown(chat)).toEqual([1])
})

test('saved messages that the newest page does not reach give way to it', async () => {
  const first = newChat()
  void loadMessages(first, 'c')
  pages.calls[0]?.answer(fakePage(fakeMessages(1, 10)))
  const chat = await restart(first)
  const opening = loadMessages(chat, 'c')
  await whenEnterTailReady(chat, 'c')
  mergeIntoStore(chat.store, 'c', [fakeMessage(60)])
  // Between the saved 1 to 10 and the page from 31 on, messages 11 to 30 are unknown. Keeping the
  // old ones would hide that gap, so they go and the cursor moves to 31, from where older pages
  // can be read.
  pages.calls[0]?.answer(fakePage(fakeMessages(31, 60)))
  await opening
  expect(shown(chat)).toEqual(numbers(31, 60))
  expect(pageState(chat)?.oldestCursor?.messageOrder).toBe('31')
})

test('a conversation that is gone takes its saved messages along, any other failure leaves them', async () => {
  const first = newChat()
  void loadMessages(first, 'c')
  pages.calls[0]?.answer(fakePage(fakeMessages(1, 3)))
  // Each round starts again from the archive. The offline round leaves the saved messages alone,
  // so the second one opens with them on the screen too.
  for (const [code, left] of [
    ['offline', [1, 2, 3]],
    ['wechat_conversation_not_found', []],
  ] as const) {
    const chat = await restart(first)
    const opening = loadMessages(chat, 'c')
    await whenEnterTailReady(chat, 'c')
    pages.calls[0]?.fail(new Error(code))
    await expect(opening).rejects.toThrow(code)
    expect([shown(chat), pageState(chat)?.loadingInitial]).toEqual([left, false])
  }
})

test('of two answers the one asked for last counts, whichever comes first', async () => {
  const chat = newChat()
  // The second refresh takes the later serial. Once its answer with 1 to 3 is applied, the first
  // one's answer with 1 and 2 comes too late and is dropped.
  const refreshes = [refreshMessages(chat, 'c'), refreshMessages(chat, 'c')]
  pages.calls[1]?.answer(fakePage(fakeMessages(1, 3), false))
  await refreshes[1]
  pages.calls[0]?.answer(fakePage(fakeMessages(1, 2), false))
  await refreshes[0]
  expect(shown(chat)).toEqual([1, 2, 3])
})

test('history cleared while its first page is on the way stays cleared', async () => {
  const chat = newChat()
  const opening = loadMessages(chat, 'c')
  await whenEnterTailReady(chat, 'c')
  clearConversationMessagesLocalState(chat, 'c')
  pages.calls[0]?.answer(fakePage(fakeMessages(1, 3)))
  // The late page makes the opening return false; it isn't an error.
  expect(await opening).toBe(false)
  expect(shown(chat)).toEqual([])
})

test("nothing that was asked for as one persona reaches the other's chats", async () => {
  const around = pendingAnswers<ChatMessage[]>()
  const one = pendingAnswers<ChatMessage | null>()
  // This test builds its chat without `newChat`, as it needs more open requests than the page one,
  // so it has to empty the list itself.
  pages.calls.length = 0
  const chat = createFakeChat({
    fetchMessagePage: pages.request,
    fetchMessagesAround: around.request,
    fetchMessageOne: one.request,
  })
  const opening = loadMessages(chat, 'c')
  const others = [
    refreshMessages(chat, 'c'),
    loadMessagesAround(chat, 'c', 'm1'),
    confirmSentMessage(chat, 'c', 'event'),
  ]
  // The switch happens while all the requests are still open; the answers below then arrive for a
  // persona that is no longer shown.
  switchOwner(chat)
  for (const { answer } of pages.calls) answer(fakePage([fakeMessage(1)]))
  around.calls[0]?.answer([fakeMessage(1)])
  one.calls[0]?.answer(fakeMessage(1))
  expect(await opening).toBe(false)
  await Promise.all(others)
  expect(chat.store.getState()).toMatchObject({ messages: {}, messagePages: {}, activeConversationId: null })
})

test('older pages join in front, one at a time, and only where they still adjoin', async () => {
  const chat = newChat()
  void refreshMessages(chat, 'c')
  pages.calls[0]?.answer(fakePage(fakeMessages(21, 30)))
  await vi.waitFor(() => expect(pageState(chat)?.hasMoreOlder).toBe(true))

  const older = loadOlderMessages(chat, 'c')
  // The first call set `loadingOlder` before its request went out, so this one returns at once.
  // The two calls counted are the refresh and a single older page.
  await loadOlderMessages(chat, 'c')
  expect(pages.calls).toHaveLength(2)
  pages.calls[1]?.answer(fakePage(fakeMessages(11, 20)))
  await older
  expect(shown(chat)).toEqual(numbers(11, 30))

  const late = loadOlderMessages(chat, 'c')
  void refreshMessages(chat, 'c')
  // The newer request is answered first and puts 51 in front. The page with 8 to 10 was asked for
  // when 11 was in front, so joining it now would hide a gap, and it is dropped.
  pages.calls[3]?.answer(fakePage(fakeMessages(51, 60)))
  await vi.waitFor(() => expect(shown(chat)).toEqual(numbers(51, 60)))
  pages.calls[2]?.answer(fakePage(fakeMessages(8, 10)))
  await late
  expect(shown(chat)).toEqual(numbers(51, 60))
  // The dropped page still has to release `loadingOlder`, or older messages could not be asked for
  // again.
  expect(pageState(chat)).toMatchObject({ hasMoreOlder: true, loadingOlder: false })
})

test('an old place stands apart from the newest messages until the two touch', async () => {
  const chat = newChat()
  const place = () =>
    chat.store.getState().oldPlaces.m3?.messages.map(({ messageOrder }) => Number(messageOrder))
  void refreshMessages(chat, 'c')
  pages.calls[0]?.answer(fakePage(fakeMessages(21, 30)))
  await vi.waitFor(() => expect(shown(chat)).toEqual(numbers(21, 30)))
  chat.api.fetchMessagesAround = async () => fakeMessages(3, 5)
  await loadMessagesAround(chat, 'c', 'm3')
  // Message 31 follows the newest messages. The edited 4 is known only to the old place, so it is
  // changed there and doesn't enter the main list.
  mergeIntoStore(chat.store, 'c', [fakeMessage(31), fakeMessage(4, { body: 'edited' })])
  expect([place(), shown(chat)]).toEqual([[3, 4, 5], numbers(21, 31)])
  expect(chat.store.getState().oldPlaces.m3?.messages[1]?.body).toBe('edited')

  const older = loadOlderAtPlace(chat, 'm3')
  pages.calls[1]?.answer(fakePage(fakeMessages(1, 2), false))
  await older
  // The place now reaches 18, but 19 and 20 are still missing before 21, so the two stay apart.
  chat.api.fetchMessagesAround = async () => fakeMessages(5, 18)
  await loadNewerAtPlace(chat, 'm3')
  expect([place(), shown(chat)]).toEqual([numbers(1, 18), numbers(21, 31)])
  // 18 to 25 runs past 21, so the place joins the main list and is gone as a place. Its knowledge
  // that nothing lies before message 1 goes along, which is why `hasMoreOlder` ends up false.
  chat.api.fetchMessagesAround = async () => fakeMessages(18, 25)
  await loadNewerAtPlace(chat, 'm3')
  expect([place(), shown(chat)]).toEqual([undefined, numbers(1, 31)])
  expect(pageState(chat)?.hasMoreOlder).toBe(false)
})

test('refreshes nobody waits for are spared, except for one that is forced behind the running one', async () => {
  const chat = newChat()
  refreshMessagesBestEffort(chat, ' c ')
  // Both spellings are trimmed to the same id, so the second call finds the first one running.
  refreshMessagesBestEffort(chat, 'c')
  expect(pages.calls).toHaveLength(1)
  refreshMessagesBestEffort(chat, 'c', { force: true })
  expect(pages.calls).toHaveLength(1)
  // A failure of the running refresh must not hold up the forced one that waits behind it.
  pages.calls[0]?.fail(new Error('offline'))
  await vi.waitFor(() => expect(pages.calls).toHaveLength(2))
  pages.calls[1]?.answer(fakePage([fakeMessage(1)], false))
  await vi.waitFor(() => expect(shown(chat)).toEqual([1]))
  // Nothing needs to be running for this call to be spared; the last refresh was started only a
  // moment ago.
  refreshMessagesBestEffort(chat, 'c')
  expect(pages.calls).toHaveLength(2)
})

test('a send is read back, with a second look when the server is a moment late', async () => {
  // The first look finds nothing and the second finds the message. The lookups after that stay
  // empty, for the send that is never found.
  const fetchMessageOne = vi
    .fn()
    .mockResolvedValueOnce(null)
    .mockResolvedValueOnce(fakeMessage(1, { clientMessageId: 'event' }))
    .mockResolvedValue(null)
  const chat = createFakeChat({ fetchMessageOne })
  expect(await confirmSentMessage(chat, 'c', 'event')).toMatchObject({ id: 'm1' })
  expect(fetchMessageOne.mock.calls[0]).toEqual([
    chat.signal.userId,
    'va',
    { clientMessageId: 'event', conversationLocalId: 'c' },
  ])
  const { messages } = chat.store.getState()
  expect(messages.c).toHaveLength(1)
  expect(await confirmSentMessage(chat, 'c', 'other', 'm2')).toBeNull()
  // The same object, not just an equal one: a send that isn't found writes no messages.
  expect(chat.store.getState().messages).toBe(messages)
})
