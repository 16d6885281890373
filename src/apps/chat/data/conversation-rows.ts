import type { ChatStore } from './chat-state'
import { sortConversationRows } from './rules/conversation-order'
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
  const rows = store
    .getState()
    .conversations.map((row) =>
      row.conversationLocalId === conversationLocalId ? { ...row, ...fields } : row,
    )
  store.update({ conversations: sortConversationRows(rows) })
}
