/*
 * Marks a conversation as read and soft-deletes messages or whole conversations. Marking read
 * checks the answer and reduces it to an unread count and a revision. The two deletions return the
 * server's fields unchecked, so their callers must test what they read.
 */
import type { Dictionary } from '@/platform/read-values'
import { CHAT_PATH, ChatApiError, callChat, type ChatHttp } from './chat-http'

export interface ConversationReadResult {
  unreadCount: number
  inboxRevision: string | null
}

/** Marks the conversation read through this message, or through its newest one. */
export async function markConversationNotificationsRead(
  http: ChatHttp,
  userId: string,
  conversationLocalId: string,
  forVirtualAccountId: string,
  seenThroughMessageId?: string,
): Promise<ConversationReadResult> {
  // A blank id is treated like none: the body is then left out, which asks for reading through the
  // newest message.
  const seen = seenThroughMessageId?.trim()
  const request = {
    method: 'POST',
    path: `${CHAT_PATH}/conversations/${encodeURIComponent(conversationLocalId)}/read`,
    query: { userId, forVirtualAccountId: forVirtualAccountId.trim() },
    ...(seen && { body: { seenThroughMessageId: seen } }),
  } as const
  const body = await callChat(http, request, ['message', 'error'])
  // A successful status isn't enough; the body must also confirm with `ok: true`.
  if (body.ok !== true) throw new ChatApiError('mark_conversation_read_unexpected_response')
  const { unreadCount, inboxRevision } = body
  // A negative count such as -2 becomes 0, and so does a missing one. The revision is kept only as
  // text; a number gives null.
  return {
    unreadCount: typeof unreadCount === 'number' ? Math.max(0, unreadCount) : 0,
    inboxRevision: typeof inboxRevision === 'string' ? inboxRevision : null,
  }
}

/** Callers read `softDeletedIds`. */
export function softDeleteMessages(
  http: ChatHttp,
  userId: string,
  forVirtualAccountId: string,
  messageIds: readonly string[],
): Promise<Dictionary> {
  const body = { userId, forVirtualAccountId, messageIds }
  return callChat(http, { method: 'POST', path: `${CHAT_PATH}/messages/soft-delete`, body }, [
    'message',
    'error',
  ])
}

export function softDeleteConversation(
  http: ChatHttp,
  userId: string,
  conversationLocalId: string,
  forVirtualAccountId: string,
  { clearConversationPrefs }: { clearConversationPrefs?: boolean } = {},
): Promise<Dictionary> {
  // The flag is always sent as a boolean, and leaving it out means false.
  const body = {
    userId,
    forVirtualAccountId,
    conversationLocalId,
    clearConversationPrefs: clearConversationPrefs === true,
  }
  return callChat(http, { method: 'POST', path: `${CHAT_PATH}/conversations/soft-delete`, body }, [
    'message',
    'error',
  ])
}
