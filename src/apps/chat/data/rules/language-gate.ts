import { isWalletMessageKind, type ChatMessage } from './chat-message'

/** A reply in another language isn't shown before its display text is there or has failed. */
export function isLanguageGatePending(
  message: Pick<ChatMessage, 'requiresLanguageGate' | 'displayTextStatus'>,
): boolean {
  const { requiresLanguageGate, displayTextStatus } = message
  return requiresLanguageGate === true && displayTextStatus !== 'succeeded' && displayTextStatus !== 'failed'
}

/** The text that stands in for the body; empty when there is none. */
export function readyDisplayText({ messageKind, displayTextStatus, displayText }: ChatMessage): string {
  if (displayTextStatus !== 'succeeded' || isWalletMessageKind(messageKind)) return ''
  return displayText?.trim() ?? ''
}
