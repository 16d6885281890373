/*
 * Turns stored messages into the bubbles that the room shows. A row settles the id first, and the
 * bubble takes it over unchanged along with a display time from the caller. For a local recording,
 * a separate step yields just the id and metadata that differ from the plain bubble.
 */
import { trimmedText } from '@/platform/read-values'
import type { ChatBubbleMessage } from './bubble-blocks'
import type { ChatMessage } from './chat-message'
import type { TempBubble } from './temp-bubble'

/** A message of the filtered list under the id by which the room knows it. */
export interface MessageRow {
  id: string
  message: ChatMessage
}

export function messageRow(message: ChatMessage, index: number): MessageRow {
  // With both ids blank, the message at index 3 becomes `row:3`; such an id follows the place in
  // the list, not the message.
  return { id: message.id.trim() || message.clientMessageId?.trim() || `row:${index}`, message }
}

export function storedBubble({ id, message }: MessageRow, displayTime: string): ChatBubbleMessage {
  const note = message.walletNoteDisplayText?.trim()
  // A stored message is neither pending nor failed, so those fields get resting values. The wallet
  // keys are absent when they have nothing to show.
  return {
    id,
    body: message.body,
    displayTime,
    createdAt: message.createdAt,
    isTempPending: false,
    isTempFailed: false,
    tempId: '',
    errorText: '',
    messageKind: message.messageKind,
    metadata: message.metadata ?? null,
    isRevoked: message.isRevoked,
    revokedAt: message.revokedAt,
    side: message.side,
    senderCharacterId: message.senderCharacterId,
    zhTranslation: message.zhTranslation ?? null,
    zhTranslationStatus: message.zhTranslationStatus,
    zhTranslationProvider: message.zhTranslationProvider ?? null,
    canRequestZhTranslation: message.canRequestZhTranslation === true,
    ...(message.walletNoteDisplayStatus && { walletNoteDisplayStatus: message.walletNoteDisplayStatus }),
    ...(note && { walletNoteDisplayText: note }),
  }
}

/** A recording that plays from this device goes on playing when its stored message arrives. */
export function localVoicePreview(
  { clientMessageId, metadata }: ChatMessage,
  temps: ReadonlyMap<string, TempBubble>,
): Pick<ChatBubbleMessage, 'id' | 'metadata'> | null {
  const local = clientMessageId ? temps.get(clientMessageId)?.metadata : null
  const voiceUrl = trimmedText(local?.voiceUrl)
  // As soon as the stored message has a voice address of its own, the local one gives way.
  if (local?.localVoicePreview !== true || !voiceUrl || trimmedText(metadata?.voiceUrl)) return null
  // This is the id that the temporary bubble had. The stored metadata is kept, with only the
  // address taken from this device.
  return { id: `temp:${clientMessageId}`, metadata: { ...metadata, voiceUrl } }
}
