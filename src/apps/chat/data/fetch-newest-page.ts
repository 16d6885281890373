/*
 * Fetches a page of messages for the conversation's owner, and reads from the stored row whether
 * the chat is history only.
 */
import type { ChatContext } from './actions/context'
import { requireConversationOwnerVirtualAccountId } from './actions/owner'
import type { ChatMessagePage } from './api/message-pages'
import { conversationRow } from './conversation-rows'

export async function fetchNewestPage(
  chat: ChatContext,
  conversationLocalId: string,
  historyOnly: boolean,
): Promise<ChatMessagePage> {
  // Found before the request: if this throws, the caller gets a rejected promise and the server is
  // not asked.
  const owner = requireConversationOwnerVirtualAccountId(chat)
  return chat.api.fetchMessagePage(chat.signal.userId, conversationLocalId, owner, { historyOnly })
}

/** Whether the conversation's row says that it is kept for reading only. */
export function isHistoryOnly({ store }: ChatContext, conversationLocalId: string): boolean {
  // A row that is missing or does not carry the flag counts as not history only.
  return conversationRow(store, conversationLocalId)?.historyOnly === true
}
