import type { ChatStore } from './chat-state'
import type { ChatMessage } from './rules/chat-message'
import { mergeConversationMessages } from './rules/merge-messages'
import type { MessagePosition } from './rules/message-order'
import { mergeMessagePage, type MessagePageState } from './rules/message-page-state'

export function storedMessages(store: ChatStore, conversationLocalId: string): readonly ChatMessage[] {
  return store.getState().messages[conversationLocalId] ?? []
}

/** The first stored message with this id, in whichever conversation. */
export function findStoredMessage(store: ChatStore, messageId: string): ChatMessage | undefined {
  for (const messages of Object.values(store.getState().messages)) {
    const found = messages.find((message) => message.id === messageId)
    if (found) return found
  }
  return undefined
}

/** Stores exactly this list, which must be sorted, and with it whatever the page state gains. */
export function writeMessages(
  store: ChatStore,
  conversationLocalId: string,
  messages: readonly ChatMessage[],
  page?: Partial<MessagePageState>,
): void {
  const state = store.getState()
  store.update({
    messages: { ...state.messages, [conversationLocalId]: messages },
    ...(page && {
      messagePages: {
        ...state.messagePages,
        [conversationLocalId]: mergeMessagePage(state.messagePages[conversationLocalId], page),
      },
    }),
  })
}

export function writeMessagePage(
  store: ChatStore,
  conversationLocalId: string,
  page: Partial<MessagePageState>,
): void {
  const { messagePages } = store.getState()
  const merged = mergeMessagePage(messagePages[conversationLocalId], page)
  store.update({ messagePages: { ...messagePages, [conversationLocalId]: merged } })
}

/** Merges messages into the conversation's list and returns the new list. */
export function mergeIntoStore(
  store: ChatStore,
  conversationLocalId: string,
  incoming: readonly ChatMessage[],
): readonly ChatMessage[] {
  const merged = mergeConversationMessages(
    store.getState(),
    storedMessages(store, conversationLocalId),
    incoming,
  )
  writeMessages(store, conversationLocalId, merged)
  return merged
}

/** The position from which older pages are read, when the oldest message has a time. */
export function oldestPosition(messages: readonly ChatMessage[]): MessagePosition | null {
  const oldest = messages[0]
  return oldest?.createdAt ? { createdAt: oldest.createdAt, messageOrder: oldest.messageOrder } : null
}
