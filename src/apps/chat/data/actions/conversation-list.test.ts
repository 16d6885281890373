/*
 * Tests how the conversation list takes in server rows while keeping, replacing or clearing the
 * texts it already shows. Each test builds a fake chat with one conversation, 'c', and then reads
 * that row back from the store. `removeNewest` sets up the state after a deletion for the tests
 * about going back. The fake IndexedDB import installs its globals for the code under test.
 */
import 'fake-indexeddb/auto'
import { expect, test, vi } from 'vitest'
import type { ChatMessagePage } from '../api/message-pages'
import { conversationRow } from '../conversation-rows'
import { createFakeChat, fakeMessage, fakePage, fakeRow, pendingAnswers } from '../fake-chat'
import type { ConversationSummary } from '../rules/conversation-summary'
import { writeMessages } from '../stored-messages'
import type { ChatContext } from './context'
import {
  hydrateConversationListSnapshot,
  loadConversations,
  publishConversationList,
  refreshConversations,
} from './conversation-list'
import { captureSentenceRewindAnchor, rewindStoredTail } from './list-sentences'

const row = (chat: ChatContext) => conversationRow(chat.store, 'c')
const preview = (chat: ChatContext) => row(chat)?.lastPreview

test('only the last request for the list counts, and only the owner has one', async () => {
  // Holds each request open, so that the test chooses the order of the answers.
  const lists = pendingAnswers<ConversationSummary[]>()
  const chat = createFakeChat({ fetchConversations: lists.request })
  // 'other' isn't the owner, so there is neither a request nor a stored row.
  await loadConversations(chat, 'other')
  hydrateConversationListSnapshot(chat, 'other', [fakeRow(1)])
  expect(lists.calls).toHaveLength(0)
  expect(chat.store.getState()).toMatchObject({ loading: false, conversations: [] })

  // ' va ' matches the owner once trimmed. The second call raises the request revision, so the
  // first answer, 'text 1', is dropped although it comes last.
  const loads = [loadConversations(chat, ' va '), refreshConversations(chat)]
  lists.calls[1]?.answer([fakeRow(2)])
  await loads[1]
  lists.calls[0]?.answer([fakeRow(1)])
  await loads[0]
  expect(preview(chat)).toBe('text 2')
  expect(chat.store.getState().loading).toBe(false)

  // A failure of the latest request ends the loading state, keeps the rows and still reaches the
  // caller.
  const failing = loadConversations(chat)
  lists.calls[2]?.fail(new Error('offline'))
  await expect(failing).rejects.toThrow('offline')
  expect(chat.store.getState()).toMatchObject({ loading: false, conversations: [{ lastPreview: 'text 2' }] })
})

test('a row that is behind keeps its text until its own messages have come', async () => {
  const pages = pendingAnswers<ChatMessagePage>()
  const chat = createFakeChat({
    // The server is at 9 and the row at 5, so the newest page is fetched. Until it comes only the
    // other fields, such as `groupName`, are taken over.
    fetchConversations: async () => [fakeRow(9, { lastPreview: 'untranslated', groupName: 'new' })],
    fetchMessagePage: pages.request,
  })
  chat.store.update({ conversations: [fakeRow(5)] })
  const onListApplied = vi.fn()
  const load = loadConversations(chat, 'va', { onListApplied, waitForSentences: true })
  // The callback runs once the rows are stored, while the page is still unanswered; this is the
  // moment to see the old text.
  await vi.waitFor(() => expect(onListApplied).toHaveBeenCalled())
  expect(row(chat)).toMatchObject({ lastPreview: 'text 5', groupName: 'new' })

  // The new text comes from the message's display text, not from the server row's 'untranslated'.
  const translated = { displayTextStatus: 'succeeded', displayText: 'translated' }
  pages.calls[0]?.answer(fakePage([fakeMessage(8), fakeMessage(9, translated)]))
  await load
  expect(preview(chat)).toBe('translated')
})

test('a row without any message yet catches up too', async () => {
  const chat = createFakeChat({ fetchMessagePage: async () => fakePage([fakeMessage(1)]) })
  chat.store.update({
    conversations: [fakeRow(1, { lastPreview: '', lastMessageAt: '', sortMessageOrder: null })],
  })
  // An empty `lastPreview` is still a string, so the row counts as known here and its messages are
  // fetched.
  await publishConversationList(chat, [fakeRow(1)])
  expect(preview(chat)).toBe('text 1')
})

test('a chat that was cleared on another device loses its text, one with a newer message does not', async () => {
  const chat = createFakeChat()
  const cleared = { lastPreview: '', lastMessageAt: '', sortMessageOrder: null, inboxRevision: '8' }
  // The server's revision is 8. A row at 8 knows nothing more and is cleared; a row at 9 is ahead
  // and keeps 'text 5'.
  for (const [inboxRevision, text] of [
    ['8', ''],
    ['9', 'text 5'],
  ]) {
    chat.store.update({ conversations: [fakeRow(5, { inboxRevision })] })
    await publishConversationList(chat, [fakeRow(5, cleared)])
    expect(preview(chat)).toBe(text)
  }
})

/** The newest message goes, as when the user deletes it. */
function removeNewest(chat: ChatContext, left: number[], more: object = {}): void {
  const messages = left.map((n) => fakeMessage(n, more))
  writeMessages(chat.store, 'c', [...messages, fakeMessage(5)])
  chat.store.update({ conversations: [fakeRow(5)] })
  // Has to be taken while the row still stands at message 5, before the write below drops that
  // message.
  const anchor = captureSentenceRewindAnchor(chat, 'm5')
  if (!anchor) throw new Error('the row is gone')
  writeMessages(chat.store, 'c', messages)
  chat.pendingSentenceRewinds.set('c', anchor)
  rewindStoredTail(chat, 'c', anchor)
}

test('after the newest message is removed, the row goes back and stays there', async () => {
  const chat = createFakeChat()
  removeNewest(chat, [3, 4])
  expect(preview(chat)).toBe('text 4')
  // The server still names message 5 here, and that must not bring the deleted text back.
  await publishConversationList(chat, [fakeRow(5)])
  expect(preview(chat)).toBe('text 4')
})

test('a removed message leaves the list even when no other is known here', async () => {
  // With no message left here the server's row decides, whether it names an older message or none.
  for (const server of [
    fakeRow(4),
    fakeRow(4, { lastPreview: '', lastMessageAt: '', sortMessageOrder: null }),
  ]) {
    const chat = createFakeChat()
    removeNewest(chat, [])
    await publishConversationList(chat, [server])
    expect(preview(chat)).toBe(server.lastPreview)
  }
})

test('a row of the last visit gives way to the server, which knows what was deleted since', async () => {
  const chat = createFakeChat()
  // Hydrating notes position 5 as a pending rewind for the row, so the server may move it back to
  // 4.
  hydrateConversationListSnapshot(chat, 'va', [fakeRow(5)])
  await publishConversationList(chat, [fakeRow(4)])
  expect(row(chat)).toMatchObject({ lastPreview: 'text 4', sortMessageOrder: '4' })
})

test('a message that arrives after the removal wins over it', async () => {
  const chat = createFakeChat()
  removeNewest(chat, [4])
  // Position 6 lies beyond the removed 5, so the server's older 4 doesn't pull the row back.
  chat.store.update({ conversations: [fakeRow(6)] })
  await publishConversationList(chat, [fakeRow(4)])
  expect(preview(chat)).toBe('text 6')
})

test('a message that waits for its display text leaves the row without a text', () => {
  const chat = createFakeChat()
  // The row moves to position 4 but shows no text, rather than one that isn't ready.
  removeNewest(chat, [3, 4], { requiresLanguageGate: true })
  expect(row(chat)).toMatchObject({ lastPreview: '', sortMessageOrder: '4' })
})
