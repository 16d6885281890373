import type { ChatMessage } from '@/apps/chat/data/rules/chat-message'
import { trimmedText } from '@/platform/read-values'
import { isStanding } from './chat-message-standing'
import { isUuid } from './collect-rules'

export function isProgressCard({ messageKind }: ChatMessage): boolean {
  return messageKind === 'tarvo_progress_card'
}

/** The food order whose progress the message shows; '' when it names none. */
export function progressCardOrderId(message: ChatMessage): string {
  const orderId = trimmedText(message.metadata?.orderId)
  return isProgressCard(message) && isStanding(message) && isUuid(orderId) ? orderId : ''
}
