import type { ConversationSummary } from './conversation-summary'
import { digitText } from './digit-text'
import { compareMessageOrder } from './message-order'

/** Pinned rows first, then by the time and the order of the last message, newest first. */
export function sortConversationRows(rows: readonly ConversationSummary[]): ConversationSummary[] {
  return rows
    .map((row) => ({ row, pinned: row.pinnedAt ? 1 : 0, at: Date.parse(row.lastMessageAt) || 0 }))
    .sort((a, b) => b.pinned - a.pinned || b.at - a.at || compareOrders(b.row, a.row))
    .map(({ row }) => row)
}

function compareOrders(a: ConversationSummary, b: ConversationSummary): number {
  return compareMessageOrder(digitText(a.sortMessageOrder), digitText(b.sortMessageOrder))
}
