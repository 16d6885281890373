import type { ConversationSummary } from './conversation-summary'
import { isLaterPosition } from './message-order'

/** What the list shows of a conversation: its last message's text, sender and position. */
export interface SentencePosition {
  at: string
  order: string | null
}

export function sentencePosition({ lastMessageAt, sortMessageOrder }: ConversationSummary): SentencePosition {
  return { at: lastMessageAt || '', order: sortMessageOrder ?? null }
}

/** A conversation without messages stands before every message. */
export function isLaterSentence(a: SentencePosition, b: SentencePosition): boolean {
  if (!a.at || !b.at) return Boolean(a.at)
  return isLaterPosition(a.at, a.order, b.at, b.order)
}

export function sameListSentence(
  atA: string,
  orderA: string | null,
  atB: string,
  orderB: string | null,
): boolean {
  return !isLaterPosition(atA, orderA, atB, orderB) && !isLaterPosition(atB, orderB, atA, orderA)
}
