/*
 * Looks up and changes single rows of the conversation list in the store. Both functions find a
 * row by its exact id, without trimming it.
 */
import type { ChatStore } from './chat-state'
import { replaceConversationRow } from './rules/conversation-order'
import type { ConversationSummary } from './rules/conversation-summary'

export function conversationRow(
  store: ChatStore,
  conversationLocalId: string,
): ConversationSummary | undefined {
  return store.getState().conversations.find((row) => row.conversationLocalId === conversationLocalId)
}

/** Lays the fields over the conversation's row and puts it in its place. */
export function patchConversationRow(
  store: ChatStore,
  conversationLocalId: string,
  fields: Partial<ConversationSummary>,
): void {
  const { conversations } = store.getState()
  const index = conversations.findIndex((row) => row.conversationLocalId === conversationLocalId)
  const row = conversations[index]
  // For an unknown id the index is -1 and the row undefined, so the store is left alone and no row
  // is created.
  if (!row) return
  // A field given as undefined also overwrites the row's value; leave it out to keep the old one.
  store.update({ conversations: replaceConversationRow(conversations, index, { ...row, ...fields }) })
}
