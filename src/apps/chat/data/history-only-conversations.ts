import { shallowRef } from 'vue'
import { isDirectConversationId } from './rules/conversation-ids'

/** Chats whose character was deleted since the app was opened; later the server says so. */
const conversations = shallowRef<ReadonlySet<string>>(new Set())

export function markDmConversationHistoryOnly(conversationId: string): void {
  const id = conversationId.trim()
  if (isDirectConversationId(id)) conversations.value = new Set([...conversations.value, id])
}

export function isDmConversationHistoryOnly(conversationId: string): boolean {
  return conversations.value.has(conversationId)
}
