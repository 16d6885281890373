/*
 * Requests Chinese text for a message and keeps the stored status in step: pending before the
 * call, then succeeded, or null again when nothing is to come. The voice call variant only passes
 * the request on and leaves the store alone.
 */
import type { ChatMessage } from '../rules/chat-message'
import type { ChineseCompanionResult } from '../rules/chinese-companion'
import { findStoredMessage, mergeIntoStore } from '../stored-messages'
import type { ChatContext } from './context'
import { requireConversationOwnerVirtualAccountId } from './owner'

/** Asks for the Chinese text beside a foreign message. A slow one comes later with the message itself. */
export async function requestChineseCompanion(
  chat: ChatContext,
  messageId: string,
): Promise<ChineseCompanionResult> {
  // Stands before the status change and outside the `try`, so an error here leaves no message
  // pending.
  const owner = requireConversationOwnerVirtualAccountId(chat)
  patchStoredMessage(chat, messageId, { zhTranslationStatus: 'pending' })
  try {
    const answer = await chat.api.requestChineseCompanion(messageId, owner)
    const { status, zhTranslation } = answer
    // A 'ready' answer without text ends the waiting too; only 'pending' leaves the mark standing.
    if (status === 'ready' && zhTranslation) {
      patchStoredMessage(chat, messageId, { zhTranslation, zhTranslationStatus: 'succeeded' })
    } else if (status !== 'pending') {
      stopWaiting(chat, messageId)
    }
    return answer
  } catch (error) {
    stopWaiting(chat, messageId)
    throw error
  }
}

/** The same for something said in a voice call. */
export function requestVoiceCallChineseCompanion(
  { api }: ChatContext,
  utteranceId: string,
): Promise<ChineseCompanionResult> {
  return api.requestVoiceCallChineseCompanion(utteranceId)
}

/** A translation that has arrived meanwhile stays. */
function stopWaiting(chat: ChatContext, messageId: string): void {
  // Read afresh, since the status may have changed during the request.
  const isWaiting = findStoredMessage(chat.store, messageId)?.zhTranslationStatus === 'pending'
  if (isWaiting) patchStoredMessage(chat, messageId, { zhTranslationStatus: null })
}

function patchStoredMessage({ store }: ChatContext, messageId: string, fields: Partial<ChatMessage>): void {
  const message = findStoredMessage(store, messageId)
  // An id that isn't stored changes nothing.
  if (message) mergeIntoStore(store, message.conversationLocalId, [{ ...message, ...fields }])
}
