import type { ChatMessage } from './chat-message'

/** Where a message stands in its conversation; cursors and list rows are positions too. */
export interface MessagePosition {
  createdAt: string
  messageOrder: string
}

type Ordered = Partial<Pick<ChatMessage, 'id' | 'createdAt' | 'messageOrder'>>

/** Server times carry microseconds; they count to the millisecond. */
function toMilliseconds(time: string | null | undefined): number | null {
  const parsed = time ? Date.parse(time) : NaN
  return Number.isNaN(parsed) ? null : parsed
}

export function messageCreatedAtMs(message: Ordered): number {
  return toMilliseconds(message.createdAt) ?? 0
}

/** Numeric order of unsigned decimals of any length, without converting them to numbers. */
export function compareMessageOrder(a: string | null | undefined, b: string | null | undefined): number {
  const left = (a || '0').replace(/^0+(?=.)/, '')
  const right = (b || '0').replace(/^0+(?=.)/, '')
  return left.length - right.length || compareTexts(left, right)
}

function compareTexts(a: string, b: string): number {
  if (a === b) return 0
  return a < b ? -1 : 1
}

/** The one order of messages: time, then order, then id. */
export function compareChatMessages(a: Ordered, b: Ordered): number {
  return (
    messageCreatedAtMs(a) - messageCreatedAtMs(b) ||
    compareMessageOrder(a.messageOrder, b.messageOrder) ||
    compareTexts(a.id ?? '', b.id ?? '')
  )
}

/** Whether position A lies after position B; two positions are the same when neither is later. */
export function isLaterPosition(
  timeA: string | null | undefined,
  orderA: string | null | undefined,
  timeB: string | null | undefined,
  orderB: string | null | undefined,
): boolean {
  const a = toMilliseconds(timeA)
  const b = toMilliseconds(timeB)
  if (a !== null && b !== null && a !== b) return a > b
  return Boolean(orderA && orderB) && compareMessageOrder(orderA, orderB) > 0
}
