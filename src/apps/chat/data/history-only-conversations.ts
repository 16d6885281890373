import { stateOf } from '@/core/session/forgetting'
import { isDirectConversationId } from './rules/conversation-ids'

/** Chats whose character was deleted since the app was opened; later the server says so. */
const conversations = stateOf<ReadonlySet<string>>('user', () => new Set())

export function markDmConversationHistoryOnly(conversationId: string): void {
  const id = conversationId.trim()
  if (isDirectConversationId(id)) conversations.value = new Set([...conversations.value, id])
}

export function isDmConversationHistoryOnly(conversationId: string): boolean {
  return conversations.value.has(conversationId)
}
