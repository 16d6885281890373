import type { ConversationSummary } from './conversation-summary'
import { digitText } from './digit-text'
import { compareMessageOrder } from './message-order'

interface Place {
  isPinned: boolean
  at: number
  order: string | null
}

function placeOf({ pinnedAt, lastMessageAt, sortMessageOrder }: ConversationSummary): Place {
  return {
    isPinned: Boolean(pinnedAt),
    at: Date.parse(lastMessageAt) || 0,
    order: digitText(sortMessageOrder),
  }
}

/** Pinned rows first, then by the time and the order of the last message, newest first. */
function comparePlaces(a: Place, b: Place): number {
  return Number(b.isPinned) - Number(a.isPinned) || b.at - a.at || compareMessageOrder(b.order, a.order)
}

export function sortConversationRows(rows: readonly ConversationSummary[]): ConversationSummary[] {
  return rows
    .map((row) => ({ row, place: placeOf(row) }))
    .sort((a, b) => comparePlaces(a.place, b.place))
    .map(({ row }) => row)
}

/** The sorted rows with one of them replaced and in its new place: what sorting them all would give. */
export function replaceConversationRow(
  rows: readonly ConversationSummary[],
  index: number,
  row: ConversationSummary,
): ConversationSummary[] {
  const others = [...rows]
  others.splice(index, 1)
  const place = placeOf(row)
  const countWhere = (isBefore: (difference: number) => boolean) => {
    let [from, to] = [0, others.length]
    while (from < to) {
      const middle = (from + to) >> 1
      if (isBefore(comparePlaces(placeOf(others[middle]!), place))) from = middle + 1
      else to = middle
    }
    return from
  }
  const first = countWhere((difference) => difference < 0)
  const last = countWhere((difference) => difference <= 0)
  others.splice(Math.min(Math.max(index, first), last), 0, row)
  return others
}
