/*
 * Holds message snapshots in memory by message id and, beyond twenty, drops the one cached longest
 * ago; reading does not renew a place.
 */
import { forgetWith } from '@/core/session/forgetting'

/** A red packet or transfer as its message tells it; its page shows this until the server has answered. */
export interface WalletMessageSnapshot {
  messageId: string
  conversationLocalId: string
  kind: 'red_packet' | 'transfer'
  envelopeId: string
  userId: string
  /** In cents. */
  amount: number
  status: string
  sentByUser: boolean
  senderCharacterId: string | null
  senderDisplayName: string | null
  senderAvatarUrl: string | null
  receiverCharacterId: string | null
  receiverDisplayName: string | null
  receiverAvatarUrl: string | null
  counterpartyName: string | null
  counterpartyAvatarUrl: string | null
  text: string
  messageBody: string
  cardStatusText: string
  createdAt: string | null
  acceptedAt: string | null
  claimedAt: string | null
  refundedAt: string | null
  expiresAt: string | null
  expiredRefundedAt: string | null
}

const MOST = 20

/** The newest last. */
const notices = new Map<string, WalletMessageSnapshot>()
forgetWith('user', () => notices.clear())

export function cacheWalletNotice(notice: WalletMessageSnapshot): void {
  // Setting a key that a Map already holds leaves it in its old place, so the delete comes first
  // to move a repeated notice to the end.
  notices.delete(notice.messageId)
  notices.set(notice.messageId, notice)
  // A Map lists its keys in order of insertion, which makes the first the oldest. A call adds at
  // most one entry, so one deletion is enough.
  const [oldest] = notices.keys()
  if (notices.size > MOST && oldest) notices.delete(oldest)
}

export function getCachedWalletNotice(messageId: string): WalletMessageSnapshot | null {
  return notices.get(messageId.trim()) ?? null
}
