import type { ChatMessage } from './chat-message'
import { mergeChatMessages } from './merge-messages'
import { compareChatMessages } from './message-order'

/**
 * Decides which ready replies show now. A single one waits while another character is still thinking, so
 * that a burst of replies appears together and in order.
 */
export function releaseHeldReplies(replies: {
  thinking: boolean
  incomingReady: readonly ChatMessage[]
  held: readonly ChatMessage[]
}): { hold: ChatMessage[]; enqueue: ChatMessage[] } {
  const incoming = sortedWithIds(replies.incomingReady)
  const held = sortedWithIds(replies.held)
  const merged = mergeChatMessages(held, incoming)
  const [first] = incoming
  const release =
    !replies.thinking ||
    incoming.length > 1 ||
    (first !== undefined && held[0] !== undefined && compareChatMessages(first, held[0]) < 0)
  return release ? { hold: [], enqueue: merged } : { hold: merged, enqueue: [] }
}

function sortedWithIds(messages: readonly ChatMessage[]): ChatMessage[] {
  return messages.filter((message) => message.id).sort(compareChatMessages)
}
