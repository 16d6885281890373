/*
 * Turns a wallet message's status into the state its detail page draws, and lists the dated rows
 * of a transfer. The state functions are pure and map a status they don't know to terminal, so a
 * new status needs its own case here before it shows as anything else.
 */
import {
  TRANSFER_NOTE_LABEL,
  TRANSFER_RECEIVED_TIME_LABEL,
  TRANSFER_REFUNDED_TIME_LABEL,
  TRANSFER_TIME_LABEL,
} from '../../data/rules/wallet-texts'
import { formatWalletDateTime } from '../../data/rules/wallet-times'
import type { WalletMessageSnapshot } from '../../data/wallet-notice-cache'

export type RedPacketDetailState =
  'sender_pending' | 'receiver_pending' | 'sender_claimed' | 'receiver_claimed' | 'terminal'
export type TransferDetailState =
  'sender_pending' | 'receiver_pending' | 'received' | 'refunded' | 'expired_refunded' | 'terminal'

/**
 * Pending and received are told apart by side: a sender with received gets sender_claimed. Refunds
 * end in terminal for both sides.
 */
export function redPacketDetailState(sentByCurrentViewer: boolean, status: string): RedPacketDetailState {
  const side = sentByCurrentViewer ? 'sender' : 'receiver'
  if (status === 'pending') return `${side}_pending`
  return status === 'received' ? `${side}_claimed` : 'terminal'
}

/**
 * Only pending depends on the side; once settled, both see the same state.
 */
export function transferDetailState(sentByCurrentViewer: boolean, status: string): TransferDetailState {
  if (status === 'pending') return sentByCurrentViewer ? 'sender_pending' : 'receiver_pending'
  return status === 'received' || status === 'refunded' || status === 'expired_refunded' ? status : 'terminal'
}

export interface TransferDetailRow {
  label: string
  /** The note is drawn by its own line. */
  value: string | 'note'
}

/** What happened when; what isn't known is left out. */
export function transferDetailRows(
  state: TransferDetailState,
  detail: WalletMessageSnapshot,
  hasNote: boolean,
): TransferDetailRow[] {
  const { createdAt, acceptedAt, refundedAt, expiredRefundedAt } = detail
  const at = (label: string, time: string | null) => ({ label, value: formatWalletDateTime(time) })
  const sent = at(TRANSFER_TIME_LABEL, createdAt)
  const note = { label: TRANSFER_NOTE_LABEL, value: hasNote ? 'note' : '' }
  // An expired transfer falls back to refundedAt when it has no time of its own.
  const backAt = state === 'expired_refunded' ? expiredRefundedAt || refundedAt : refundedAt
  const isBack = state === 'refunded' || state === 'expired_refunded'
  const rows =
    state === 'received'
      ? [sent, at(TRANSFER_RECEIVED_TIME_LABEL, acceptedAt), note]
      : [note, sent, ...(isBack ? [at(TRANSFER_REFUNDED_TIME_LABEL, backAt)] : [])]
  // Rows with an empty value drop out here. A pending transfer without a note starts as note and
  // sent time, and only the sent time is left.
  return rows.filter(({ value }) => value)
}
