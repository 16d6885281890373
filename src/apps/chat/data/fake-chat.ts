/*
 * Builds the chats, messages, pages and rows that the tests work with. Messages and rows are
 * derived from the same number, so a row of n has exactly the time, order and text of message n,
 * and comparing numbers tells which is newer.
 */
import type { SignalSubmitter } from '@/core/gateway/signal-submitter'
import { createAppStore } from '@/core/app-store'
import { createChatContext, type ChatContext } from './actions/context'
import type { ChatMessagePage } from './api/message-pages'
import { archiveOwnerOf } from './archive-owner'
import { bindArchiveWriter, setArchiveOwnerProvider } from './archive/archive-writer'
import type { ChatApi } from './chat-api'
import { CHAT_APP_ID, initialChatState } from './chat-state'
import { normalizeChatMessage, type ChatMessage } from './rules/chat-message'
import type { ConversationSummary } from './rules/conversation-summary'

/**
 * Gives every fake chat a user id of its own, so that what is kept by user does not mix between
 * tests.
 */
let worlds = 0

/** Chat actions of a signed-in user before a server that the test plays; for tests only. */
export function createFakeChat(api: Partial<ChatApi> = {}): ChatContext {
  const userId = `user${++worlds}`
  // Only the user id is there; code that needs more of the signal finds undefined.
  const signal = { userId } as SignalSubmitter
  const store = createAppStore(CHAT_APP_ID, {
    ...initialChatState(),
    conversationsVirtualAccountId: 'va',
  })
  setArchiveOwnerProvider(() => archiveOwnerOf(signal, store))
  bindArchiveWriter(store)
  // Besides the list of conversations no call has a default: a test must pass each one its actions
  // use, or calling it throws.
  return createChatContext(signal, store, { fetchConversations: async () => [], ...api } as ChatApi)
}

/** The nth message of a chat, one a second. */
export function fakeMessage(n: number, more: object = {}): ChatMessage {
  // The extra fields are laid on before normalizing, so they go through the same rules as the
  // rest. A number past 59 runs on into the next minute: 65 gives 10:01:05.
  return normalizeChatMessage({
    id: `m${n}`,
    conversationLocalId: 'c',
    createdAt: new Date(Date.UTC(2026, 4, 1, 10, 0, n)).toISOString(),
    messageOrder: n,
    body: `text ${n}`,
    ...more,
  })
}

export function fakeMessages(from: number, to: number): ChatMessage[] {
  // Both ends are included: 3 to 5 gives three messages. With an end below the start the list is
  // empty.
  return Array.from({ length: to - from + 1 }, (_, index) => fakeMessage(from + index))
}

export function fakePage(items: ChatMessage[], hasMoreOlder = true): ChatMessagePage {
  // Expects the oldest message first, because the cursor is taken from the first item. An empty
  // page has no cursor.
  const [oldest] = items
  const oldestCursor = oldest?.createdAt
    ? { createdAt: oldest.createdAt, messageOrder: oldest.messageOrder }
    : null
  return { items, pageInfo: { hasMoreOlder, oldestCursor } }
}

/** The row of the list whose newest message is the nth. */
export function fakeRow(n: number, more: Partial<ConversationSummary> = {}): ConversationSummary {
  // The time, order and text come from the message; fields passed in replace them.
  const { createdAt = '', messageOrder, body } = fakeMessage(n)
  return {
    conversationLocalId: 'c',
    lastPreview: body,
    lastSide: 'npc',
    lastMessageAt: createdAt,
    lastSenderDisplayName: null,
    lastSenderDeleted: false,
    lastSenderAvatarUrl: null,
    conversationKind: 'direct',
    groupName: null,
    groupAvatarUrl: null,
    groupMemberNamesPreview: null,
    directPeerDisplayName: null,
    directPeerCharacterId: null,
    directPeerDeleted: false,
    directPeerAvatarUrl: null,
    directPeerWechatRemark: null,
    pinnedAt: null,
    sortMessageOrder: messageOrder,
    ...more,
  }
}

/** Answers that the test gives when it wants to, in the order of the calls. */
export function pendingAnswers<T>() {
  const calls: { answer: (value: T) => void; fail: (error: Error) => void }[] = []
  // The call is recorded as soon as the request is made, so its answer can be given at once, and
  // later calls may be answered before earlier ones.
  const request = () => new Promise<T>((answer, fail) => calls.push({ answer, fail }))
  return { calls, request }
}
