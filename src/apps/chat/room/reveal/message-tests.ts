/*
 * Small tests on a message that decide how it is revealed.
 */
import type { ChatMessage } from '../../data/rules/chat-message'
import { isHandwrittenLetter } from '../../data/rules/handwritten-letter'
import { isLanguageGatePending } from '../../data/rules/language-gate'

export function isMediaMessage({ messageKind }: Pick<ChatMessage, 'messageKind'>): boolean {
  return messageKind === 'sticker' || messageKind === 'image'
}

/** A letter shows its envelope in the meantime. */
export function isAwaitingDisplayText(message: ChatMessage): boolean {
  // The language gate alone isn't enough: a handwritten letter with a pending gate counts as
  // ready.
  return isLanguageGatePending(message) && !isHandwrittenLetter(message.messageKind)
}
