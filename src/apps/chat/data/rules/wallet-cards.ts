/*
 * Turns the state of a red packet or a transfer into what its card shows: texts, icon, tone and
 * note. The status label depends on who is looking, and the card texts reuse it as their subline.
 * Tone and icon are worked out apart from the texts, from kind and status alone. Everything here
 * computes from its arguments and keeps no state, so a card follows a new status only when it is
 * asked for again.
 */
import { trimmedText } from '@/platform/read-values'
import type { ChatMessage, ChatMessageMetadata } from './chat-message'
import { formatOrvilAmountSpaced, orvilCents } from './orvil-amounts'

export const RED_PACKET_DEFAULT_NOTE = '恭喜发财，大吉大利'

export type WalletKind = 'red_packet' | 'transfer'

export interface WalletState {
  kind: WalletKind
  /** `pending`, `received`, `refunded` or `expired_refunded`; servers may send others. */
  status: string
  sentByCurrentViewer: boolean
}

export interface WalletCardTexts {
  kindLabel: string
  headline: string
  subline: string
  /** The headline is the amount, and large. */
  showAmountHero: boolean
  /** The headline is still being translated. */
  headlinePending: boolean
}

export interface WalletCardAppearance {
  tier: 'active' | 'muted'
  icon: 'red_packet' | 'transfer_pending' | 'transfer_received' | 'transfer_refunded'
}

/** A red packet has a picture of its own. */
export const TRANSFER_GLYPHS = {
  transfer_pending: 'ph-arrows-left-right',
  transfer_received: 'ph-check',
  transfer_refunded: 'ph-arrow-u-up-left',
}

export interface WalletNoteDisplay {
  text: string
  pending: boolean
  showTranslate: boolean
}

/** Cents. */
export function walletAmountOfMessage(metadata: ChatMessageMetadata | null | undefined): number {
  return orvilCents(metadata?.walletAmount)
}

export function walletNoteOfMessage(metadata: ChatMessageMetadata | null | undefined): string {
  // Gives the red packet's default wish for a blank note whatever the kind, as the metadata alone
  // doesn't tell a transfer apart.
  return trimmedText(metadata?.walletText) || RED_PACKET_DEFAULT_NOTE
}

export function walletStatusLabel({ kind, status, sentByCurrentViewer }: WalletState): string {
  const isRedPacket = kind === 'red_packet'
  switch (status) {
    case 'received':
      // Both sides of a transfer read the same once it is received; a red packet tells its sender
      // that it was taken and the other side that they took it.
      if (!isRedPacket) return '已收款'
      return sentByCurrentViewer ? '已被接收' : '已领取'
    case 'refunded':
      return '已退还'
    case 'expired_refunded':
      return '已超时退还'
    // An empty or unknown status is worded like a pending one.
    default:
      if (isRedPacket) return '待领取'
      return sentByCurrentViewer ? '待对方收款' : '待收款'
  }
}

export function walletCardAppearance({
  kind,
  status,
}: Pick<WalletState, 'kind' | 'status'>): WalletCardAppearance {
  // An empty status counts as pending here; every other one, known or not, mutes the card.
  const tier = !status || status === 'pending' ? 'active' : 'muted'
  if (kind === 'red_packet') return { tier, icon: 'red_packet' }
  if (status === 'received') return { tier, icon: 'transfer_received' }
  const isBack = status === 'refunded' || status === 'expired_refunded'
  return { tier, icon: isBack ? 'transfer_refunded' : 'transfer_pending' }
}

/** A red packet shows its wish and never its amount. */
export function walletCardTexts({
  amountCents,
  noteText,
  notePending,
  ...state
}: WalletState & { amountCents: number; noteText: string; notePending: boolean }): WalletCardTexts {
  // Stricter than the label: an empty or unknown status isn't pending here, so a red packet with
  // one shows 待领取 as its subline, while a truly pending one shows none.
  const isPending = state.status === 'pending'
  const label = walletStatusLabel(state)
  if (state.kind === 'red_packet') {
    // While the note is being translated the headline stays empty and is flagged, so that neither
    // the original nor the default wish appears first.
    return {
      kindLabel: '红包',
      headline: notePending ? '' : noteText.trim() || RED_PACKET_DEFAULT_NOTE,
      subline: isPending ? '' : label,
      showAmountHero: false,
      headlinePending: notePending,
    }
  }
  // The note plays no part for a transfer. While it is pending the sender reads 你发起了一笔转账 and the
  // receiver 待收款.
  return {
    kindLabel: '转账',
    headline: formatOrvilAmountSpaced(amountCents),
    subline: isPending && state.sentByCurrentViewer ? '你发起了一笔转账' : label,
    showAmountHero: true,
    headlinePending: false,
  }
}

/** A note in another language is shown translated, once the translation is there. */
export function walletNoteDisplay(note: {
  noteText?: string
  displayText?: string
  displayTextStatus?: ChatMessage['walletNoteDisplayStatus']
  fallbackText?: string
  canRequestZhTranslation?: boolean
}): WalletNoteDisplay {
  const { noteText = '', displayText = '', displayTextStatus, fallbackText = '' } = note
  // Pending wins over any text that is already there.
  if (displayTextStatus === 'pending') return { text: '', pending: true, showTranslate: false }
  // A translation that succeeded but is blank falls through to the original note.
  if (displayTextStatus === 'succeeded' && displayText.trim()) {
    return {
      text: displayText.trim(),
      pending: false,
      showTranslate: note.canRequestZhTranslation === true,
    }
  }
  // Reached without a usable translation, so there is nothing to switch and showTranslate stays
  // false. The fallback comes back untrimmed.
  return { text: noteText.trim() || fallbackText, pending: false, showTranslate: false }
}
