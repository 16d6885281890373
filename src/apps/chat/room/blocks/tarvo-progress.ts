import type { ChatMessage } from '../../data/rules/chat-message'
import { compareChatMessages, messageCreatedAtMs } from '../../data/rules/message-order'

/** Whether the order that the user asked for in a message is on its way. */
export function hasTarvoProgressAfter(messages: readonly ChatMessage[], clientMessageId: string): boolean {
  const id = clientMessageId.trim()
  const asked = messages.find(
    (message) => id && message.side === 'user' && !message.isRevoked && message.clientMessageId === id,
  )
  if (!asked || messageCreatedAtMs(asked) <= 0) return false
  return messages.some(
    (message) =>
      !message.isRevoked &&
      message.messageKind === 'tarvo_progress_card' &&
      compareChatMessages(message, asked) > 0,
  )
}
