/*
 * Chooses the one line by which the conversation list stands for a message. A fixed label wins if
 * there is one; otherwise the display text is tried, then a progress card's own text, then the raw
 * body.
 */
import { trimmedText } from '@/platform/read-values'
import type { ChatMessage } from './chat-message'
import { handwrittenLetterListLabel, isHandwrittenLetter } from './handwritten-letter'
import { readyDisplayText } from './language-gate'
import { isVoiceCallTipMessage, tipInitiatorSide } from './voice-call-tips'
import { voiceMemoListLabel } from './voice-memo'

const CALL = '[语音通话]'
const MISSED_CALL = `[未接通话]${CALL}`

/** What the conversation list says about calls, letters, voice memos and generated pictures. */
export function fixedListPreview(message: ChatMessage): string | null {
  const { messageKind, metadata } = message
  if (isVoiceCallTipMessage(message)) {
    // Missed means unanswered and started by the npc side; a call from the other side that nobody
    // took keeps the plain label.
    const missed = metadata?.endReason === 'failed_unanswered' && tipInitiatorSide(message) === 'npc'
    return missed ? MISSED_CALL : CALL
  }
  if (isHandwrittenLetter(messageKind)) return handwrittenLetterListLabel(metadata)
  if (messageKind === 'image' && trimmedText(metadata?.imageGenerateStatus)) return '[图片]'
  return voiceMemoListLabel(message)
}

/** What the conversation list says about a message. */
export function messagePreviewText(message: ChatMessage): string {
  const { messageKind, metadata, body } = message
  const cardText = messageKind === 'tarvo_progress_card' ? trimmedText(metadata?.cardText) : ''
  // `??` moves on only when there is no fixed label, while `||` also skips empty texts.
  return fixedListPreview(message) ?? (readyDisplayText(message) || cardText || body)
}
