import { monthKey } from '@/core/calendar-month'
import type { BrowseCursor } from '../../data/api/message-search'
import type { ChatMessage } from '../../data/rules/chat-message'
import { compareMessageOrder } from '../../data/rules/message-order'

export interface BrowseSection {
  /** Empty for messages whose time can't be read. */
  month: string
  items: ChatMessage[]
}

/** Both lists as one, newest first, each message once and as it came last. */
export function mergeBrowseItems(
  known: readonly ChatMessage[],
  added: readonly ChatMessage[],
): ChatMessage[] {
  const byId = new Map([...known, ...added].map((message) => [message.id, message]))
  return [...byId.values()].sort(
    (a, b) =>
      compareTexts(b.createdAt ?? '', a.createdAt ?? '') ||
      compareMessageOrder(b.messageOrder, a.messageOrder),
  )
}

export function browseSections(items: readonly ChatMessage[]): BrowseSection[] {
  const sections = new Map<string, ChatMessage[]>()
  const undated: ChatMessage[] = []
  for (const message of items) {
    const date = new Date(message.createdAt ?? NaN)
    const month = Number.isNaN(date.getTime()) ? '' : monthKey(date)
    const section = month ? (sections.get(month) ?? []) : undated
    section.push(message)
    if (month) sections.set(month, section)
  }
  const dated = [...sections].map(([month, section]) => ({ month, items: section }))
  return undated.length ? [...dated, { month: '', items: undated }] : dated
}

/** A page that doesn't lead further back would be asked for again and again. */
export function isOlderCursor(next: BrowseCursor, sent: BrowseCursor): boolean {
  const byTime = compareTexts(next.createdAt, sent.createdAt)
  return byTime < 0 || (byTime === 0 && compareMessageOrder(next.messageOrder, sent.messageOrder) < 0)
}

/** Times of one fixed format: their texts sort as they do. */
function compareTexts(a: string, b: string): number {
  if (a === b) return 0
  return a < b ? -1 : 1
}

/** "9日 08:05" */
export function browseTime(createdAt: string | undefined): string {
  const date = new Date(createdAt ?? NaN)
  if (Number.isNaN(date.getTime())) return ''
  const two = (value: number) => String(value).padStart(2, '0')
  return `${date.getDate()}日 ${two(date.getHours())}:${two(date.getMinutes())}`
}
