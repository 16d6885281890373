/*
 * Reads conversations and their messages: page by page backwards, around a given message, or one
 * at a time. Most calls go through callChat, but the page and the single message use
 * sendChatRequest first, because for them a 404 can be a normal result and the status has to be
 * seen before successBody judges the answer. Paging depends on the cursor: the `oldestCursor` of
 * one page supplies `beforeCreatedAt` and `beforeMessageOrder` for the next.
 */
import { isDictionary, trimmedId, trimmedText } from '@/platform/read-values'
import type { ChatMessage } from '../rules/chat-message'
import { normalizeChatMessage } from '../rules/chat-message'
import type { ConversationSummary } from '../rules/conversation-summary'
import type { MessagePosition } from '../rules/message-order'
import {
  CHAT_PATH,
  callChat,
  listFrom,
  messagesFrom,
  sendChatRequest,
  successBody,
  type ChatHttp,
} from './chat-http'

export interface ChatMessagePageInfo {
  hasMoreOlder: boolean
  oldestCursor: MessagePosition | null
}

export interface ChatMessagePage {
  items: ChatMessage[]
  pageInfo: ChatMessagePageInfo
}

/**
 * One object shared by all results without older messages, so it must not be changed in place.
 */
const NO_OLDER: ChatMessagePageInfo = { hasMoreOlder: false, oldestCursor: null }

export async function fetchConversations(
  http: ChatHttp,
  userId: string,
  forVirtualAccountId: string,
): Promise<ConversationSummary[]> {
  const request = { path: `${CHAT_PATH}/conversations`, query: { userId, forVirtualAccountId } }
  const { items } = await callChat(http, request, ['error', 'message'])
  return listFrom(items).filter(isConversationRow)
}

/** Rows are taken as the server sends them; one without an id could never be opened or updated. */
function isConversationRow(row: unknown): row is ConversationSummary {
  return isDictionary(row) && trimmedText(row.conversationLocalId) !== ''
}

/** One page, the newest one without a cursor. A deleted group has no messages. */
export async function fetchMessagePage(
  http: ChatHttp,
  userId: string,
  conversationLocalId: string,
  forVirtualAccountId: string,
  options: {
    limit?: number
    beforeCreatedAt?: string
    beforeMessageOrder?: string
    historyOnly?: boolean
  } = {},
): Promise<ChatMessagePage> {
  // Empty cursor strings become undefined, the same as no cursor, which asks for the newest page.
  // `historyOnly` is either '1' or undefined, never a textual false.
  const answer = await sendChatRequest(http, {
    path: `${CHAT_PATH}/messages`,
    query: {
      userId,
      conversationLocalId,
      forVirtualAccountId,
      limit: options.limit,
      beforeCreatedAt: options.beforeCreatedAt || undefined,
      beforeMessageOrder: options.beforeMessageOrder || undefined,
      historyOnly: options.historyOnly ? '1' : undefined,
    },
  })
  // Both the status and the error code must match. Another 404 goes on to successBody, so it isn't
  // mistaken for an empty conversation.
  if (answer.status === 404 && answer.body.error === 'group_not_found_or_deleted') {
    return { items: [], pageInfo: NO_OLDER }
  }
  const { items, pageInfo } = successBody(answer, ['error', 'message'])
  return { items: messagesFrom(items, conversationLocalId), pageInfo: pageInfoFrom(pageInfo) }
}

function pageInfoFrom(raw: unknown): ChatMessagePageInfo {
  const cursor = isDictionary(raw) ? raw.oldestCursor : null
  // Without a usable cursor there is no way to ask for the next page, so `hasMoreOlder: true` with
  // `oldestCursor: null` still yields false. Otherwise a caller could keep requesting the newest
  // page in search of older messages.
  if (!isDictionary(raw) || !isDictionary(cursor)) return NO_OLDER
  const messageOrder = trimmedId(cursor.messageOrder)
  if (typeof cursor.createdAt !== 'string' || !messageOrder) return NO_OLDER
  return {
    hasMoreOlder: raw.hasMoreOlder === true,
    oldestCursor: { createdAt: cursor.createdAt, messageOrder },
  }
}

export async function fetchMessages(
  http: ChatHttp,
  userId: string,
  conversationLocalId: string,
  forVirtualAccountId: string,
): Promise<ChatMessage[]> {
  // The page info is dropped here; a caller that wants to page further back needs
  // fetchMessagePage.
  return (await fetchMessagePage(http, userId, conversationLocalId, forVirtualAccountId)).items
}

export async function fetchMessagesAround(
  http: ChatHttp,
  _userId: string,
  conversationLocalId: string,
  messageId: string,
  forVirtualAccountId: string,
  { beforeLimit, afterLimit }: { beforeLimit?: number; afterLimit?: number } = {},
): Promise<ChatMessage[]> {
  const request = {
    path: `${CHAT_PATH}/messages/around`,
    query: { conversationLocalId, messageId, forVirtualAccountId, beforeLimit, afterLimit },
  }
  const { items } = await callChat(http, request, ['message', 'error'])
  return messagesFrom(items, conversationLocalId)
}

/** One message by its id or by the client event id that created it; null when the server has none. */
export async function fetchMessageOne(
  http: ChatHttp,
  userId: string,
  forVirtualAccountId: string,
  ids: { messageId?: string; conversationLocalId?: string; clientMessageId?: string },
): Promise<ChatMessage | null> {
  const answer = await sendChatRequest(http, {
    path: `${CHAT_PATH}/messages/one`,
    query: {
      userId,
      forVirtualAccountId,
      messageId: ids.messageId || undefined,
      conversationLocalId: ids.conversationLocalId || undefined,
      clientMessageId: ids.clientMessageId || undefined,
    },
  })
  // Any 404 means no such message here, whatever its error code, unlike in fetchMessagePage.
  if (answer.status === 404) return null
  const { item } = successBody(answer, ['message', 'error'])
  // A successful answer without an item also gives null. The conversation id is passed on only if
  // the caller supplied one.
  return isDictionary(item) ? normalizeChatMessage(item, ids.conversationLocalId) : null
}
