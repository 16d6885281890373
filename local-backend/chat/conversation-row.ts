/*
 * Builds the plain object that stands for one conversation in an account's list, seen from that
 * account's side. The account's inbox supplies the unread count, revision and preferences, its
 * last listed message supplies the preview and sort position, and the member list supplies the
 * names and, in a direct chat, the peer. Nothing is sent from here; the result goes back to the
 * caller.
 */
import { normalizeChatMessage } from '../../src/apps/chat/data/rules/chat-message'
import { messagePreviewText } from '../../src/apps/chat/data/rules/message-preview-text'
import type { Backend } from '../context'
import { inboxOf, listedMessage, membersOf, type Conversation } from './records'
import { toWire } from './wire'

/** One row of the account's conversation list. */
export function toConversationRow(
  backend: Backend,
  account: string,
  conversation: Conversation,
): Record<string, unknown> {
  const { conversationLocalId, conversationId, kind } = conversation
  const inbox = inboxOf(backend, account, conversationLocalId)
  const last = listedMessage(backend, account, conversationLocalId)
  // The message takes its wire form and is normalized before the preview is made, so preview, side
  // and sender fields share one shape. With no listed message this is null, and the row falls back
  // to an empty preview and side 'system'.
  const lastWire = last ? normalizeChatMessage(toWire(backend, last)) : null
  const members = membersOf(backend, conversation)
  // Stays undefined for a group, so the fields read from it become null or false and accessState
  // is 'active'.
  const peer = kind === 'direct' ? members.find((member) => member.virtualAccountId !== account) : undefined
  return {
    conversationId,
    conversationLocalId,
    lastPreview: lastWire ? messagePreviewText(lastWire) : '',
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
