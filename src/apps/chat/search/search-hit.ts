/*
 * Prepares a found message for display: its text split at the query's occurrences, a label for the
 * sender and a short local time.
 */
import type { ChatMessage } from '../data/rules/chat-message'

export interface HitPart {
  text: string
  isHit: boolean
}

const SPECIAL = /[\\^$.*+?()[\]{}|]/g

/** The text in pieces, each occurrence of the query one of its own. */
export function hitParts(text: string, query: string): HitPart[] {
  const wanted = query.trim()
  if (!wanted) return [{ text, isHit: false }]
  const parts = text.split(new RegExp(`(${wanted.replace(SPECIAL, '\\$&')})`, 'iu'))
  // The capturing group makes `split` keep the matches, at odd indexes: "Hello" with "l" gives He,
  // l, "", l, o. Empty pieces may go only after the marking, or the indexes would shift.
  return parts.map((part, at) => ({ text: part, isHit: at % 2 === 1 })).filter((part) => part.text)
}

export function hitSender(
  { side, senderDisplayName, senderCharacterId }: ChatMessage,
  myCharacterId: string | null,
): string {
  if (side === 'system') return '系统消息'
  const name = senderDisplayName?.trim()
  if (name) return name
  // Without the first check, two null ids would count as the user's own message.
  return senderCharacterId && senderCharacterId === myCharacterId ? '我' : '对方'
}

const timeFormat = new Intl.DateTimeFormat(undefined, {
  month: '2-digit',
  day: '2-digit',
  hour: '2-digit',
  minute: '2-digit',
})

export function hitTime(createdAt: string | undefined): string {
  const time = Date.parse(createdAt ?? '')
  return Number.isNaN(time) ? '' : timeFormat.format(time)
}
