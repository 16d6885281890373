/*
 * Shapes stored messages for the app, with the sender's details looked up at each call, and picks
 * the short text that stands for a message in previews.
 */
import type { Backend } from '../context'
import { findByVirtualAccount } from '../domains/characters'
import type { StoredMessage } from './records'

/** A message as the account sees it. */
export function toWire(backend: Backend, message: StoredMessage): Record<string, unknown> {
  const { senderVirtualAccountId, ...rest } = message
  const sender = senderVirtualAccountId ? findByVirtualAccount(backend, senderVirtualAccountId) : null
  // Only a message without a sender is 'system'. One whose sender isn't found counts as 'npc',
  // with null for the details.
  return {
    ...rest,
    side: !senderVirtualAccountId ? 'system' : sender?.characterType === 'persona' ? 'user' : 'npc',
    senderCharacterId: sender?.id ?? null,
    senderDisplayName: sender?.displayName ?? null,
    senderAvatarUrl: sender?.avatarUrl || null,
    senderDeleted: Boolean(sender?.deletedAt),
  }
}

const PREVIEWS: Record<string, string> = {
  image: '[图片]',
  sticker: '[表情]',
  voice: '[语音]',
  red_packet: '[红包]',
  transfer: '[转账]',
}

export function previewOf(message: StoredMessage): string {
  if (message.displayTextStatus === 'succeeded' && message.displayText) return message.displayText
  return PREVIEWS[message.messageKind] ?? message.body
}
