/*
 * Decides how a message is drawn in two steps: first its form, from the kind, the metadata and
 * whether it was recalled, then the classes for the bubble's root. The second step takes the form
 * as an argument beside the message, so both must come from the same state of it. Some classes
 * also look at the kind, where one form covers several kinds.
 */
import { trimmedText } from '@/platform/read-values'
import type { ChatBubbleMessage } from '../../data/rules/bubble-blocks'
import { isWalletMessageKind } from '../../data/rules/chat-message'
import { walletCardAppearance } from '../../data/rules/wallet-cards'

export type BubbleForm =
  'revoked' | 'text' | 'voice' | 'image' | 'sticker' | 'order_progress' | 'order' | 'letter' | 'wallet'

type Message = Pick<ChatBubbleMessage, 'isRevoked' | 'messageKind' | 'metadata'>

const LETTER_KINDS = ['handwritten_letter', 'relationship_change_invite', 'relationship_change_reply']

/** How a message is drawn. An old phone app can't open orders: it shows their text. */
export function bubbleFormOf(
  { isRevoked, messageKind, metadata }: Message,
  canOpenOrders: boolean,
): BubbleForm {
  // Comes first, so a recalled message is drawn the same way whatever its kind.
  if (isRevoked) return 'revoked'
  if (messageKind === 'voice') return 'voice'
  if (messageKind === 'image') return 'image'
  // Without a picture address the sticker is drawn by its text.
  if (messageKind === 'sticker') return trimmedText(metadata?.imageUrl) ? 'sticker' : 'text'
  // When orders can't be opened, the card matches none of the checks below and ends as 'text'.
  if (messageKind === 'tarvo_progress_card' && canOpenOrders) {
    return trimmedText(metadata?.cardText) ? 'order_progress' : 'order'
  }
  if (LETTER_KINDS.includes(messageKind)) return 'letter'
  return isWalletMessageKind(messageKind) ? 'wallet' : 'text'
}

/** For the bubble's root; themes know bubbles by them. */
export function bubbleClassesOf(
  { isRevoked, messageKind, metadata, isTempFailed }: Message & Pick<ChatBubbleMessage, 'isTempFailed'>,
  form: BubbleForm,
  side: 'user' | 'npc',
  isPhotoBusy: boolean,
): (string | false)[] {
  const isSpoken = ['revoked', 'text', 'order'].includes(form)
  // A photo that is being worked on takes no press; stickers with a picture, letters, orders with
  // card text and wallet cards don't get the pressable class either.
  const isPressable = isSpoken || form === 'voice' || (form === 'image' && !isPhotoBusy)
  return [
    'wmb',
    `wmb--${side}`,
    isRevoked && 'wmb--revoked',
    isTempFailed && 'wmb--failed',
    isSpoken && `wmb-fill wmb-fill--${side}`,
    isPressable && 'wmb--is-pressable',
    form === 'voice' && 'wmb--is-voice',
    form === 'image' && 'wmb--image',
    form === 'image' && isPhotoBusy && 'wmb--image-processing',
    messageKind === 'sticker' && !isRevoked && 'wmb--sticker',
    form === 'letter' && 'wmb--letter',
    form === 'letter' && messageKind !== 'handwritten_letter' && 'wmb--relationship-invite',
    (form === 'order' || form === 'order_progress') && 'wmb--gift',
    form === 'order_progress' && 'wmb--gift-card',
    form === 'wallet' && walletClasses(messageKind === 'red_packet' ? 'red_packet' : 'transfer', metadata),
  ]
}

/**
 * In the wallet form, a kind other than red_packet counts as a transfer, so the class names one of
 * two kinds.
 */
function walletClasses(kind: 'red_packet' | 'transfer', metadata: Message['metadata']): string {
  const { tier } = walletCardAppearance({ kind, status: trimmedText(metadata?.walletStatus) })
  return `wmb--wallet wmb--wallet-kind-${kind} wmb--wallet-tier-${tier}`
}
