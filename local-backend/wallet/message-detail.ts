/*
 * Builds the view of one red packet or transfer for the user who asks. The identity is checked
 * first, then the envelope is looked up and one of its two accounts must belong to that user. From
 * the two characters it then works out who counts as the counterparty, and from the status which
 * of the outcome times is filled.
 */
import type { Backend } from '../context'
import { findByVirtualAccount } from '../domains/characters'
import { assertIdentity } from '../domains/identities'
import { ApiFailure } from '../http'
import { findEnvelope, type Envelope } from './envelopes'

const STATUS_TEXTS: Record<Envelope['status'], string> = {
  pending: '待领取',
  received: '已领取',
  refunded: '已退还',
  expired_refunded: '已超时退还',
}

/** A red packet or transfer as one of its two sides sees it. */
export function moneyDetail(backend: Backend, userId: string, messageId: string, account: string) {
  assertIdentity(backend, userId, { virtualAccountId: account })
  const envelope = findEnvelope(backend, messageId)
  // Without an envelope this is undefined and so is isOwn, so an unknown message and somebody
  // else's end in the same 404.
  const sides = envelope && [envelope.senderAccount, envelope.receiverAccount]
  // Another persona of the same user may open it from the ledger, which covers them all.
  const isOwn = sides?.some((side) => findByVirtualAccount(backend, side)?.ownerUserId === userId)
  if (!envelope || !isOwn) throw new ApiFailure(404, 'message_not_found')

  const { kind, status, amount, text, conversationLocalId, createdAt, expiresAt, settledAt } = envelope
  const [sender, receiver] = [envelope.senderAccount, envelope.receiverAccount].map((side) =>
    findByVirtualAccount(backend, side),
  )
  // A persona on the sending side counts as the user. Between two personas the receiver is
  // therefore shown as the counterparty, whichever of them opened the message.
  const sentByUser = sender?.characterType === 'persona'
  const other = sentByUser ? receiver : sender
  // There is one settledAt for every outcome. A received transfer shows it as acceptedAt, a
  // received red packet as claimedAt, and a pending envelope leaves all four times null.
  const when = (...outcomes: Envelope['status'][]) => (outcomes.includes(status) ? settledAt : null)
  return {
    envelopeId: messageId,
    messageId,
    userId,
    conversationLocalId,
    kind,
    amount,
    status,
    text,
    messageBody: text,
    sentByUser,
    senderCharacterId: sender?.id ?? null,
    senderDisplayName: sender?.displayName ?? '',
    senderAvatarUrl: sender?.avatarUrl || null,
    receiverCharacterId: receiver?.id ?? null,
    receiverDisplayName: receiver?.displayName ?? '',
    receiverAvatarUrl: receiver?.avatarUrl || null,
    counterpartyName: other?.displayName ?? '',
    counterpartyAvatarUrl: other?.avatarUrl || null,
    cardStatusText: STATUS_TEXTS[status],
    createdAt,
    expiresAt,
    acceptedAt: kind === 'transfer' ? when('received') : null,
    claimedAt: kind === 'red_packet' ? when('received') : null,
    refundedAt: when('refunded'),
    expiredRefundedAt: when('expired_refunded'),
  }
}
