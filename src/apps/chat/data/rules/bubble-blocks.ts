import type { ChatMessage, ChatMessageKind, ChatMessageMetadata, ChatMessageSide } from './chat-message'
import type { TempBubble } from './temp-bubble'

/** One bubble of the chat room: a stored message, or one that waits for its confirmation. */
export interface ChatBubbleMessage {
  id: string
  body: string
  displayTime: string
  createdAt?: string
  isTempPending: boolean
  isTempFailed: boolean
  tempId: string
  errorText: string
  sendErrorCode?: TempBubble['sendErrorCode']
  dmBlockFailureKind?: TempBubble['dmBlockFailureKind']
  messageKind: ChatMessageKind
  metadata: ChatMessageMetadata | null
  isRevoked: boolean
  revokedAt: string | null
  side: ChatMessageSide
  senderCharacterId: string | null
  zhTranslation?: string | null
  zhTranslationStatus?: ChatMessage['zhTranslationStatus']
  zhTranslationProvider?: string | null
  canRequestZhTranslation?: boolean
  walletNoteDisplayStatus?: ChatMessage['walletNoteDisplayStatus']
  walletNoteDisplayText?: string
}

/** One avatar with its bubbles, a centred system line, or the tip of a call. */
export interface ChatBubbleBlock {
  id: string
  kind: ChatMessageSide
  side: ChatMessageSide
  senderCharacterId: string | null
  displayName: string | null
  avatarUrl: string | null
  /** Set by the renderer when the picture fails. */
  avatarError: boolean
  messages: ChatBubbleMessage[]
}

export interface BubbleCharacter {
  displayName: string | null
  avatarUrl: string | null
}

/** Name and avatar to show for a sender. The user's own character shows exactly as the room knows it. */
export function bubbleIdentity(
  characters: ReadonlyMap<string, BubbleCharacter>,
  myCharacterId: string | null,
  senderId: string | null,
  fallback: Partial<BubbleCharacter>,
): BubbleCharacter {
  const known = senderId ? characters.get(senderId) : undefined
  if (known && senderId === myCharacterId) {
    return { displayName: known.displayName, avatarUrl: known.avatarUrl }
  }
  return {
    displayName: known?.displayName?.trim() || fallback.displayName || null,
    avatarUrl: fallback.avatarUrl || known?.avatarUrl || null,
  }
}

export function bubbleBlock(
  id: string,
  side: ChatMessageSide,
  senderCharacterId: string | null,
  identity: BubbleCharacter,
  message: ChatBubbleMessage,
): ChatBubbleBlock {
  return {
    id,
    kind: side,
    side,
    senderCharacterId,
    displayName: identity.displayName,
    avatarUrl: identity.avatarUrl,
    avatarError: false,
    messages: [message],
  }
}

export const NOBODY: BubbleCharacter = { displayName: null, avatarUrl: null }
