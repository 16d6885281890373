import type { ChatMessageMetadata } from './chat-message'

/** An outgoing message that the server hasn't confirmed yet. */
export interface TempBubble {
  /** The client event id of the send, later the stored message's `clientMessageId`. */
  tempId: string
  body: string
  createdAt: string
  senderCharacterId: string | null
  senderDisplayName: string | null
  senderAvatarUrl: string | null
  status: 'pending' | 'failed'
  errorText: string
  messageKind?: 'text' | 'quote' | 'sticker' | 'image' | 'voice' | 'pat_dm' | 'pat_group'
  metadata?: ChatMessageMetadata | null
  /** The server's message has been seen in its place; when that one is deleted, this mustn't come back. */
  isStored?: true
  /** Only for a pat, which shows as a system line. */
  side?: 'system'
  sendErrorCode?: 'wechat_dm_blocked'
  /** Which side blocked. */
  dmBlockFailureKind?: 'unblock' | 'rejected'
}
