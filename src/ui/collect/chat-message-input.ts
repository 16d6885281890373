/*
 * Turns a chat message into a notebook entry, or refuses it with a text for the user. The
 * message's kind picks a content reader, which runs only if the message still stands and isn't
 * waiting for a translation. The reader's fields are laid over the common ones, then the time and
 * the related character are added, and the length check comes last.
 */
import type { ChatMessage } from '@/apps/chat/data/rules/chat-message'
import { isHandwrittenLetter } from '@/apps/chat/data/rules/handwritten-letter'
import { COLLECT_MESSAGE_UNAVAILABLE_TEXT } from '@/apps/collect/data/collect-texts'
import type { CollectInputResult } from '@/apps/collect/data/ingest-input'
import { isStanding } from './chat-message-standing'
import {
  isZhTranslationPending,
  refused,
  relatedCharacterRef,
  toIsoTimestamp,
  unlessTooLong,
  usableName,
} from './collect-rules'
import { CONTENT_OF_KIND, type CollectViewer } from './message-contents'
import { isProgressCard, progressCardOrderId } from './progress-card'

/** Kinds whose text may still be on its way into Chinese. */
const TRANSLATED_KINDS = [
  'text',
  'voice',
  'voice_memo',
  'handwritten_letter',
  'relationship_change_reply',
  'quote',
]

/** A chat message as an entry of the notebook. */
export function chatMessageCollectInput(message: ChatMessage, viewer: CollectViewer): CollectInputResult {
  // Only own keys count, so that a kind named 'constructor' doesn't find an inherited function.
  const readContent = Object.hasOwn(CONTENT_OF_KIND, message.messageKind)
    ? CONTENT_OF_KIND[message.messageKind]
    : undefined
  if (!readContent || !isStanding(message) || isCollectBlockedByTranslation(message)) {
    return refused(COLLECT_MESSAGE_UNAVAILABLE_TEXT)
  }
  const content = readContent(message, viewer)
  // A reader that refuses returns its reason as a string.
  if (typeof content === 'string') return refused(content)
  // A letter is collected as it is read; everything else belongs to its moment.
  const isLetter = isHandwrittenLetter(message.messageKind)
  const occurredAt = toIsoTimestamp(isLetter ? new Date().toISOString() : message.createdAt)
  // The content is spread after the defaults and may replace them, as a voice memo does with its
  // sourceKind.
  return unlessTooLong({
    sourceAppId: 'rerazozivuriv',
    sourceKind: 'message',
    sourceRef: message.id,
    ...content,
    ...(occurredAt && { occurredAt }),
    ...messageRelatedCharacter(message, viewer),
  })
}

export function canCollectChatMessage(message: ChatMessage, viewer: CollectViewer): boolean {
  // A card is judged by its order id alone and skips the checks for entries.
  if (isProgressCard(message)) return progressCardOrderId(message) !== ''
  return chatMessageCollectInput(message, viewer).ok
}

export function isCollectBlockedByTranslation(message: ChatMessage): boolean {
  // Gated text is held back until its display text has succeeded; a missing status blocks as well.
  if (message.requiresLanguageGate && message.displayTextStatus !== 'succeeded') return true
  const { canRequestZhTranslation, zhTranslation, zhTranslationStatus, messageKind } = message
  return (
    TRANSLATED_KINDS.includes(messageKind) &&
    isZhTranslationPending(canRequestZhTranslation, zhTranslation, zhTranslationStatus === 'pending')
  )
}

function messageRelatedCharacter(message: ChatMessage, viewer: CollectViewer) {
  const { senderCharacterId, senderDisplayName } = message
  // Without the first test, two missing ids would be equal and the message would count as the
  // viewer's own.
  const isOwn = Boolean(senderCharacterId) && senderCharacterId === viewer.viewerCharacterId
  const ownName = isOwn ? usableName(viewer.viewerDisplayName) : ''
  // If the viewer's name isn't usable, the sender's display name is tried instead.
  return relatedCharacterRef(senderCharacterId, ownName || senderDisplayName)
}
