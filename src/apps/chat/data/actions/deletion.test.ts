/*
 * Tests deletions of messages, histories and conversations across the store, the list preview and
 * the archive. `openChat` supplies a chat with three stored messages, and each test replaces the
 * API calls it needs to fail, answer late or change the state midway. Archive checks first queue
 * an empty write, so that they read only after the writes queued before it.
 */
import 'fake-indexeddb/auto'
import { expect, test, vi } from 'vitest'
import { queueArchiveWrite } from '../archive/archive-marks'
import { readArchivedTail } from '../archive/archive-reads'
import { commitArchivedTail } from '../archive/archive-tail'
import type { ChatApi } from '../chat-api'
import { createFakeChat, fakeMessage, fakePage } from '../fake-chat'
import type { ConversationSummary } from '../rules/conversation-summary'
import { mergeIntoStore, storedMessages, writeMessages } from '../stored-messages'
import { clearConversationHistory, softDeleteConversation, softDeleteMessage } from './deletion'
import { loadMessagesAround } from './old-places'
import { activateVirtualAccount } from './owner-switch'

let chats = 0

/** A chat of three messages whose ids no other test has deleted. */
function openChat(api: Partial<ChatApi>) {
  // The run number goes into the ids, such as '1-2', because a deletion mark would otherwise hide
  // the same message in a later test.
  const run = ++chats
  const messages = [1, 2, 3].map((n) => fakeMessage(n, { id: `${run}-${n}` }))
  // The list can't be fetched by default, so a changed preview must come from the stored messages.
  // `api` is spread last and can override this.
  const chat = createFakeChat({ fetchConversations: () => Promise.reject(new Error('offline')), ...api })
  const last = messages[2]!
  const row = { conversationLocalId: 'c', lastPreview: last.body, lastMessageAt: last.createdAt }
  chat.store.update({
    activeConversationId: 'c',
    conversations: [{ ...row, sortMessageOrder: last.messageOrder } as ConversationSummary],
  })
  writeMessages(chat.store, 'c', messages)
  const shown = () => storedMessages(chat.store, 'c').map(({ messageOrder }) => Number(messageOrder))
  return { chat, messages, shown, preview: () => chat.store.getState().conversations[0]?.lastPreview }
}

// 'at most 50' is a refusal, so message 2 returns even though the lookup would find nothing.
// 'Failed to fetch' leaves the outcome open and the lookup decides: null means deleted, a message
// means it is still there. If the lookup fails too, the message returns and the first error is
// reported.
test.each([
  ['is refused', 'at most 50', async () => null, [1, 2, 3], true],
  ['may have gone through, and did', 'Failed to fetch', async () => null, [1, 3], false],
  ['may have gone through, and did not', 'Failed to fetch', async () => fakeMessage(2), [1, 2, 3], true],
  ['leaves no way to ask', 'Failed to fetch', () => Promise.reject(new Error('offline')), [1, 2, 3], true],
])('a deletion that %s', async (_case, error, fetchMessageOne, left, isReported) => {
  const softDeleteMessages = vi.fn().mockRejectedValue(new Error(error))
  const { chat, messages, shown } = openChat({ softDeleteMessages, fetchMessageOne })
  const deletion = softDeleteMessage(chat, messages[1]!.id)
  // Checked before awaiting: the message disappears at once, not when the server answers.
  expect(shown()).toEqual([1, 3])
  if (isReported) await expect(deletion).rejects.toThrow(error)
  else await deletion
  expect(shown()).toEqual(left)
})

test('a deleted last message leaves the list, the archive and every later page, also after leaving the chat', async () => {
  const { chat, messages, shown, preview } = openChat({})
  const scope = [chat.signal.userId, 'va', 'c'] as const
  await commitArchivedTail(...scope, messages)
  // The chat is left while the request is under way. The answer also names message 1, with spaces
  // around its id, and a number that is no id, so only message 2 remains.
  chat.api.softDeleteMessages = async () => {
    chat.store.update({ activeConversationId: null })
    return { softDeletedIds: [messages[2]!.id, ` ${messages[0]!.id} `, 7] }
  }
  await softDeleteMessage(chat, ` ${messages[2]!.id} `)
  expect([shown(), preview()]).toEqual([[2], 'text 2'])
  // Merging all three again stands for a later page that still holds the deleted ones.
  mergeIntoStore(chat.store, 'c', messages)
  expect(shown()).toEqual([2])
  await queueArchiveWrite(async () => undefined)
  expect((await readArchivedTail(...scope))?.map(({ id }) => id)).toEqual([messages[1]!.id])
})

test('a cleared history leaves the conversation open and empty', async () => {
  const softDeleteConversation = vi.fn().mockResolvedValue({})
  const { chat, shown } = openChat({
    softDeleteConversation,
    // The empty page without older ones is what `hasMoreOlder` and `oldestCursor` reflect below.
    fetchMessagePage: async () => fakePage([], false),
  })
  await clearConversationHistory(chat, 'c')
  // The first argument is left out of the comparison.
  expect(softDeleteConversation.mock.calls[0]?.slice(1)).toEqual(['c', 'va'])
  expect(shown()).toEqual([])
  expect(chat.store.getState()).toMatchObject({
    activeConversationId: 'c',
    conversations: [{ conversationLocalId: 'c', lastPreview: '' }],
    messagePages: { c: { hasMoreOlder: false, oldestCursor: null, loadingInitial: false } },
  })
})

test('a found message stays where it was found, whether it changes or its deletion fails', async () => {
  const found = [1, 2, 3].map((n) => fakeMessage(n, { id: `found-${n}` }))
  const chat = createFakeChat({
    fetchMessagesAround: async () => found,
    softDeleteMessages: () => Promise.reject(new Error('voice_call_in_progress')),
  })
  await loadMessagesAround(chat, 'c', 'found-2')
  const place = () => chat.store.getState().oldPlaces['found-2']?.messages.map(({ body }) => body)
  // A merge must also reach the copy in `oldPlaces`, and the failed deletion has to restore this
  // changed body, not 'text 2'.
  mergeIntoStore(chat.store, 'c', [{ ...found[1]!, body: 'changed' }])
  const deletion = softDeleteMessage(chat, 'found-2')
  expect(place()).toEqual(['text 1', 'text 3'])
  await expect(deletion).rejects.toThrow()
  expect(place()).toEqual(['text 1', 'changed', 'text 3'])
  // The conversation's ordinary messages stay empty: neither the merge nor the restored message
  // may leak into them.
  expect(chat.store.getState().messages).toEqual({})
})

test.each([
  ['conversation', softDeleteConversation],
  ['history', clearConversationHistory],
])(
  'a %s that was deleted for one persona is gone although the user acts as another by then',
  async (_what, remove) => {
    const { chat, messages } = openChat({})
    const scope = [chat.signal.userId, 'va', 'c'] as const
    await commitArchivedTail(...scope, messages)
    // The persona changes before the server answers, so the clean-up has to use the account that
    // the deletion began with.
    chat.api.softDeleteConversation = async () => {
      activateVirtualAccount(chat, 'other')
      return {}
    }
    await remove(chat, 'c')
    await queueArchiveWrite(async () => undefined)
    activateVirtualAccount(chat, 'va')
    // Null means that no tail is left for 'va', although 'other' was active when the deletion
    // finished.
    expect(await readArchivedTail(...scope)).toBeNull()
  },
)
