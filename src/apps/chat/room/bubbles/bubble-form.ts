import { isWalletMessageKind } from '../../data/rules/chat-message'
import type { ChatBubbleMessage } from '../../data/rules/bubble-blocks'
import { trimmedText } from '../../data/rules/read-values'

export type BubbleForm =
  'revoked' | 'text' | 'voice' | 'image' | 'sticker' | 'order_progress' | 'order' | 'letter' | 'wallet'

const LETTER_KINDS = ['handwritten_letter', 'relationship_change_invite', 'relationship_change_reply']

/** How a message is drawn. An old phone app can't open orders: it shows their text. */
export function bubbleFormOf(
  { isRevoked, messageKind, metadata }: Pick<ChatBubbleMessage, 'isRevoked' | 'messageKind' | 'metadata'>,
  canOpenOrders: boolean,
): BubbleForm {
  if (isRevoked) return 'revoked'
  if (messageKind === 'voice' || messageKind === 'image' || messageKind === 'sticker') return messageKind
  if (messageKind === 'tarvo_progress_card' && canOpenOrders) {
    return trimmedText(metadata?.cardText) ? 'order_progress' : 'order'
  }
  if (LETTER_KINDS.includes(messageKind)) return 'letter'
  return isWalletMessageKind(messageKind) ? 'wallet' : 'text'
}
