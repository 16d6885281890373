import type { ChatMessageSide } from './chat-message'

/** One row of the conversation list. */
export interface ConversationSummary {
  conversationId?: string
  conversationLocalId: string
  lastPreview: string
  lastSide: ChatMessageSide
  /** The text is a system line, which nobody has said; `lastSide` then tells of the message before it. */
  isSystemLine?: boolean
  /** Empty when there is no message. */
  lastMessageAt: string
  lastSenderDisplayName: string | null
  lastSenderDeleted: boolean
  lastSenderAvatarUrl: string | null
  conversationKind: 'group' | 'direct'
  groupName: string | null
  groupAvatarUrl: string | null
  groupMemberNamesPreview: string | null
  directPeerDisplayName: string | null
  directPeerCharacterId: string | null
  directPeerDeleted: boolean
  directPeerAvatarUrl: string | null
  /** Kept for reading only. */
  historyOnly?: boolean
  directPeerWechatRemark: string | null
  pinnedAt: string | null
  unreadCount?: number
  inboxId?: string
  /** Decimal digits; every unread count travels with the revision it belongs to. */
  inboxRevision?: string
  sortMessageOrder: string | null
  accessState?: 'active' | 'history_only' | 'hidden'
}
