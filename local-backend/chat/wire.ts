import type { Backend } from '../context'
import { findByVirtualAccount } from '../domains/characters'
import { inboxOf, membersOf, visibleMessages, type Conversation, type StoredMessage } from './records'

/** A message as the account sees it. */
export function toWire(backend: Backend, message: StoredMessage): Record<string, unknown> {
  const { senderVirtualAccountId, ...rest } = message
  const sender = senderVirtualAccountId ? findByVirtualAccount(backend, senderVirtualAccountId) : null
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

/** One row of the account's conversation list. */
export function toSummary(
  backend: Backend,
  account: string,
  conversation: Conversation,
): Record<string, unknown> {
  const { conversationLocalId, conversationId, kind } = conversation
  const inbox = inboxOf(backend, account, conversationLocalId)
  const last = visibleMessages(backend, account, conversationLocalId).at(-1)
  const lastWire = last ? toWire(backend, last) : null
  const members = membersOf(backend, conversation)
  const peer = kind === 'direct' ? members.find((member) => member.virtualAccountId !== account) : undefined
  return {
    conversationId,
    conversationLocalId,
    lastPreview: last ? previewOf(last) : '',
    lastSide: lastWire?.side ?? 'system',
    lastMessageAt: last?.createdAt ?? '',
    lastSenderDisplayName: lastWire?.senderDisplayName ?? null,
    lastSenderDeleted: lastWire?.senderDeleted ?? false,
    lastSenderAvatarUrl: lastWire?.senderAvatarUrl ?? null,
    conversationKind: kind,
    groupName: kind === 'group' ? conversation.groupName : null,
    groupAvatarUrl: conversation.groupAvatarUrl,
    groupMemberNamesPreview: kind === 'group' ? members.map((member) => member.displayName).join('、') : null,
    directPeerDisplayName: peer?.displayName ?? null,
    directPeerCharacterId: peer?.id ?? null,
    directPeerDeleted: Boolean(peer?.deletedAt),
    directPeerAvatarUrl: peer?.avatarUrl || null,
    directPeerWechatRemark: inbox.prefs.wechatPeerRemark ?? null,
    historyOnly: Boolean(peer?.deletedAt),
    pinnedAt: inbox.prefs.pinnedAt ?? null,
    unreadCount: inbox.unread,
    inboxId: `${account}|${conversationLocalId}`,
    inboxRevision: String(inbox.revision),
    sortMessageOrder: last?.messageOrder ?? null,
    accessState: peer?.deletedAt ? 'history_only' : 'active',
  }
}
