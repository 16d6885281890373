/*
 * Derives a wallet snapshot purely from a chat message and the facts of its conversation, without
 * asking a server. Whether the acting character sent the message decides which side is labelled as
 * the user and which as the peer. Times stay null and the envelope id stays empty, since nothing
 * here supplies them.
 */
import { trimmedText } from '@/platform/read-values'
import {
  RED_PACKET_DEFAULT_NOTE,
  walletAmountOfMessage,
  walletStatusLabel,
  type WalletKind,
} from '../../data/rules/wallet-cards'
import type { BubbleCharacter } from '../../data/rules/bubble-blocks'
import type { WalletMessageSnapshot } from '../../data/wallet-notice-cache'
import type { FoundMessage } from '../blocks/use-message-blocks'

export interface SnapshotFacts {
  userId: string
  conversationLocalId: string
  kind: WalletKind
  /** Newer than what the message says. */
  status?: string
  actingCharacterId: string | null
  peerCharacterId: string | null
  peer: BubbleCharacter | undefined
}

/** What the chat knows of money in a message: its page shows this until the server has answered. */
export function buildWalletMessageSnapshot(
  { message, senderName, senderAvatarUrl }: FoundMessage,
  { userId, conversationLocalId, kind, actingCharacterId, peerCharacterId, peer, ...facts }: SnapshotFacts,
): WalletMessageSnapshot {
  const { metadata, senderCharacterId } = message
  // Two nulls would be equal, so without the first check a message with no sender would count as
  // the user's own when no character is acting.
  const isMine = senderCharacterId !== null && senderCharacterId === actingCharacterId
  // An empty status falls through as well as a missing one: the caller's comes first, then the
  // message's, then 'pending'.
  const status = facts.status || trimmedText(metadata?.walletStatus) || 'pending'
  // A red packet without words gets the default note, while a transfer without words keeps an
  // empty text.
  const text = trimmedText(metadata?.walletText) || (kind === 'red_packet' ? RED_PACKET_DEFAULT_NOTE : '')
  // A name of nothing but spaces is trimmed to empty and gives way to the general word, just as a
  // missing peer does.
  const peerName = peer?.displayName?.trim() || '对方'
  const peerAvatarUrl = peer?.avatarUrl ?? null
  return {
    envelopeId: '',
    userId,
    conversationLocalId,
    messageId: message.id,
    kind,
    amount: walletAmountOfMessage(metadata),
    status,
    sentByUser: isMine,
    senderCharacterId: senderCharacterId ?? (isMine ? actingCharacterId : null),
    senderDisplayName: isMine ? '我' : senderName,
    senderAvatarUrl: isMine ? null : senderAvatarUrl,
    receiverCharacterId: isMine ? peerCharacterId : actingCharacterId,
    receiverDisplayName: isMine ? peerName : '我',
    receiverAvatarUrl: isMine ? peerAvatarUrl : null,
    counterpartyName: isMine ? peerName : senderName,
    counterpartyAvatarUrl: isMine ? peerAvatarUrl : senderAvatarUrl,
    text,
    messageBody: message.body || text,
    cardStatusText: walletStatusLabel({ kind, status, sentByCurrentViewer: isMine }),
    createdAt: null,
    acceptedAt: null,
    claimedAt: null,
    refundedAt: null,
    expiresAt: null,
    expiredRefundedAt: null,
  }
}
