/*
 * Defines the shape of a chat message and builds it from an untyped record. `normalizeChatMessage`
 * settles the kind first, because the kind decides whether the wallet note or the display text
 * with its language gate is read; the other helpers each supply their own group of fields.
 * Required fields always get a value, while most optional ones are spread in only when the record
 * has something to say. An absent key therefore means "not told" and null means "told to be
 * empty", a difference that merging an update into a stored message relies on.
 */
import { isDictionary, oneOf, trimmedId, trimmedText, type Dictionary } from '@/platform/read-values'

export type ChatMessageSide = 'user' | 'npc' | 'system'

/** The kinds in use; servers may send further ones, and they pass unchanged. */
export type ChatMessageKind =
  | 'text'
  | 'voice'
  | 'image'
  | 'sticker'
  | 'quote'
  | 'recall'
  | 'pat_dm'
  | 'pat_group'
  | 'red_packet'
  | 'transfer'
  | 'handwritten_letter'
  | 'voice_memo'
  | 'system'
  | 'tarvo_progress_card'
  | 'relationship_change_invite'
  | 'relationship_change_reply'
  | 'reply_trigger'
  | 'regenerate_last_npc_message'
  | (string & {})

export type ChatMessageMetadata = Dictionary

export type DisplayTextStatus = 'pending' | 'succeeded' | 'failed'

/** One message of a conversation. Built only by `normalizeChatMessage`, never changed in place. */
export interface ChatMessage {
  id: string
  conversationLocalId: string
  side: ChatMessageSide
  body: string
  messageKind: ChatMessageKind
  /**
   * Left out when the record has no text here; the text is taken over without checking that it is
   * a date.
   */
  createdAt?: string
  /** Unsigned decimal digits of any length. */
  messageOrder: string
  /** The client event id of the send that created the message. */
  clientMessageId: string | null
  /**
   * Absent when the record did not mention it, null when it sent something that is no dictionary.
   */
  metadata?: ChatMessageMetadata | null
  isRevoked: boolean
  revokedAt: string | null
  senderCharacterId: string | null
  senderDisplayName: string | null
  senderDeleted: boolean
  senderAvatarUrl: string | null
  walletNoteDisplayStatus?: DisplayTextStatus
  walletNoteDisplayText?: string
  requiresLanguageGate?: boolean
  displayTextStatus?: DisplayTextStatus
  displayText?: string
  languageGateRefreshAt?: string
  zhTranslation?: string | null
  zhTranslationStatus?: 'pending' | 'succeeded' | null
  zhTranslationProvider?: string | null
  canRequestZhTranslation?: boolean
  canResendNpcImage?: boolean
}

/**
 * Used for the wallet note only; `languageGateOf` compares the display text status by itself,
 * since there each status also decides the gate.
 */
const DISPLAY_STATUSES = ['pending', 'succeeded', 'failed'] as const

/**
 * Anything unknown or missing counts as "npc", so "robot" or undefined never ends up on the user's
 * side.
 */
export function normalizeChatMessageSide(value: unknown): ChatMessageSide {
  return value === 'user' || value === 'system' ? value : 'npc'
}

/** Requests to the server that travel as messages and are never shown. */
export function isControlMessageKind(kind: string | null | undefined): boolean {
  return kind === 'reply_trigger' || kind === 'regenerate_last_npc_message'
}

/** Money messages keep their own text: no display text and no language gate. */
export function isWalletMessageKind(kind: string | null | undefined): boolean {
  return kind === 'red_packet' || kind === 'transfer'
}

/**
 * Never rejects a record: with neither `id` nor `messageId` the id is an empty string, and a
 * missing order becomes "0". The fallback conversation id serves only where the record names none.
 */
export function normalizeChatMessage(raw: Dictionary, fallbackConversationId = ''): ChatMessage {
  // Needed before the object is built, as it chooses between `walletNoteOf` and `displayTextOf`
  // below. An unknown kind is kept, while an empty one or one that is no text becomes "text".
  const kind = typeof raw.messageKind === 'string' && raw.messageKind ? raw.messageKind : 'text'
  return {
    id: trimmedId(raw.id) || trimmedId(raw.messageId),
    conversationLocalId: trimmedText(raw.conversationLocalId) || fallbackConversationId,
    side: normalizeChatMessageSide(raw.side),
    body: bodyOf(raw),
    messageKind: kind,
    ...(typeof raw.createdAt === 'string' && { createdAt: raw.createdAt }),
    messageOrder: trimmedId(raw.messageOrder) || '0',
    clientMessageId: trimmedId(raw.clientMessageId) || null,
    // A copy without metadata says nothing about it, so that merging it keeps what is stored.
    ...(raw.metadata !== undefined && { metadata: isDictionary(raw.metadata) ? raw.metadata : null }),
    isRevoked: raw.isRevoked === true,
    revokedAt: raw.revokedAt == null || raw.revokedAt === '' ? null : String(raw.revokedAt),
    senderCharacterId: trimmedText(raw.senderCharacterId) || null,
    senderDisplayName: typeof raw.senderDisplayName === 'string' ? raw.senderDisplayName : null,
    senderDeleted: Boolean(raw.senderDeleted),
    senderAvatarUrl: trimmedText(raw.senderAvatarUrl) || null,
    ...(isWalletMessageKind(kind) ? walletNoteOf(raw) : displayTextOf(raw)),
    ...(trimmedText(raw.languageGateRefreshAt) && {
      languageGateRefreshAt: trimmedText(raw.languageGateRefreshAt),
    }),
    ...translationOf(raw),
  }
}

/**
 * An empty `body` gives way to `text`. Neither is trimmed, so the spaces and line breaks of the
 * writer survive.
 */
function bodyOf(raw: Dictionary): string {
  if (typeof raw.body === 'string' && raw.body) return raw.body
  return typeof raw.text === 'string' ? raw.text : ''
}

/**
 * The gate is set to false outright and not left out, whatever the record says: a red packet with
 * `requiresLanguageGate: true` still comes out with false.
 */
function walletNoteOf(raw: Dictionary): Partial<ChatMessage> {
  const status = oneOf(DISPLAY_STATUSES, raw.walletNoteDisplayStatus)
  const note = trimmedText(raw.walletNoteDisplayText)
  return {
    requiresLanguageGate: false,
    ...(status && { walletNoteDisplayStatus: status }),
    ...(note && { walletNoteDisplayText: note }),
  }
}

/**
 * A blank display text leaves the key out, so it cannot wipe one that is already stored.
 */
function displayTextOf(raw: Dictionary): Partial<ChatMessage> {
  const displayText = trimmedText(raw.displayText)
  return { ...languageGateOf(raw), ...(displayText && { displayText }) }
}

/**
 * The status outranks the flag: "failed" lifts the gate even when the flag is true, and
 * "succeeded" sets it even without the flag. Only then does the flag count, with "pending" as its
 * status. A record with "pending" but no flag gives neither field.
 */
function languageGateOf(raw: Dictionary): Partial<ChatMessage> {
  const status = raw.displayTextStatus
  if (status === 'failed') return { requiresLanguageGate: false, displayTextStatus: 'failed' }
  if (status === 'succeeded') return { requiresLanguageGate: true, displayTextStatus: 'succeeded' }
  return raw.requiresLanguageGate === true ? { requiresLanguageGate: true, displayTextStatus: 'pending' } : {}
}

/** These fields exist only where the server sent them: an update without them leaves them alone. */
function translationOf(raw: Dictionary): Partial<ChatMessage> {
  const message: Partial<ChatMessage> = {}
  // `in` asks for the key and not for its value, so a blank text that was sent clears the
  // translation to null.
  if ('zhTranslation' in raw) message.zhTranslation = trimmedText(raw.zhTranslation) || null
  if ('zhTranslationStatus' in raw) {
    // There is no "failed" among these: such a status is stored as null.
    message.zhTranslationStatus = oneOf(['pending', 'succeeded'], raw.zhTranslationStatus) ?? null
  }
  if ('zhTranslationProvider' in raw) {
    message.zhTranslationProvider = trimmedText(raw.zhTranslationProvider) || null
  }
  if ('canRequestZhTranslation' in raw) {
    // Only a literal true permits it; 1 or "true" gives false.
    message.canRequestZhTranslation = raw.canRequestZhTranslation === true
  }
  if ('canResendNpcImage' in raw) message.canResendNpcImage = raw.canResendNpcImage === true
  return message
}
