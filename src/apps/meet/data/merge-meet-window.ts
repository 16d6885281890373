/*
 * Merges the latest page of a session into the held window. The page decides what lies between its
 * first and last line; held rows outside that span stay only if the options or an unbroken join
 * allow it, and local rows that the page lacks go last. Page lines must come in row order, oldest
 * first, since the first and the last are taken as its bounds. An unchanged window is handed back
 * as the same array, so callers can compare by identity.
 */
import type { MeetMessageDto } from './meet-records'
import {
  buildMeetRow,
  compareMeetRows,
  insertMeetRowSorted,
  isServerRow,
  sameMeetRow,
  sortMeetRows,
  type MeetMessageRow,
} from './meet-rows'

export interface MergeOptions {
  /** Rows newer than the page stay: they came while it was fetched. */
  protectLocalOnlyRows?: boolean
  /** Rows older than the page stay, when the page joins them. */
  retainLocalNotInRemote?: boolean
  revealAll?: boolean
  /** What arrived while the page was fetched. */
  preserveLocalIds?: ReadonlySet<string>
  contiguousThroughMessageId?: string | null
}

export interface MergedWindow {
  messages: MeetMessageRow[]
  messagesChanged: boolean
  /** The page lay beyond a gap, and what was held before it is gone. */
  windowReset: boolean
  contiguousThroughMessageId: string | null
}

/** The window with the session's latest page in it; rows that haven't changed stay the same objects. */
export function mergeMeetWindow(
  window: MeetMessageRow[],
  page: readonly MeetMessageDto[],
  options: MergeOptions = {},
): MergedWindow {
  const {
    protectLocalOnlyRows = false,
    retainLocalNotInRemote = true,
    revealAll = false,
    preserveLocalIds = new Set(),
    contiguousThroughMessageId = null,
  } = options
  if (!page.length) {
    // An empty page clears the window only when both options are false.
    const keeps = protectLocalOnlyRows || retainLocalNotInRemote || !window.length
    return {
      messages: keeps ? window : [],
      messagesChanged: !keeps,
      windowReset: false,
      contiguousThroughMessageId: null,
    }
  }

  // Local rows are in here too: a page line under a client event id finds its optimistic row,
  // keeps that row's renderKey and gives it a round.
  const held = new Map(window.map((row) => [row.messageId, row]))
  const serverRows = window.filter(isServerRow)
  const hidden = revealAll ? [] : serverRows.filter(({ revealed }) => !revealed)
  const frontier = sortMeetRows(hidden)[0]
  const nextBatch = Math.max(-1, ...window.map(({ batchIdx }) => batchIdx)) + 1
  const pageRows = page.map((line) => {
    const existing = held.get(line.messageId)
    const fresh = buildMeetRow(line, { existing, batchIdx: nextBatch })
    // A new line may show only if it sorts before the earliest hidden row, or it would overtake
    // lines still waiting. Held rows keep their own flag unless all are revealed.
    const revealed = revealAll || (existing?.revealed ?? (!frontier || compareMeetRows(fresh, frontier) < 0))
    return existing && sameMeetRow(existing, line, revealed) ? existing : { ...fresh, revealed }
  })

  const pageIds = new Set(pageRows.map(({ messageId }) => messageId))
  const start = pageRows[0]
  const end = pageRows.at(-1) ?? start
  const heldStart = serverRows.find(({ messageId }) => messageId === start.messageId)
  const marker = serverRows.find(({ messageId }) => messageId === contiguousThroughMessageId)
  // The page joins the older rows when its first line is held and lies no later than the marker.
  // With b, c, d on the page and c as marker, b in round 1 is not after c in round 2, so an older
  // a stays.
  const connects =
    retainLocalNotInRemote && !!heldStart && !!marker && compareMeetRows(heldStart, marker) <= 0
  const isBefore = (row: MeetMessageRow): boolean => compareMeetRows(row, start) < 0
  const isAfter = (row: MeetMessageRow): boolean => compareMeetRows(row, end) > 0

  const front: MeetMessageRow[] = []
  const back: MeetMessageRow[] = []
  const tail: MeetMessageRow[] = []
  for (const row of window) {
    if (pageIds.has(row.messageId)) continue
    if (!isServerRow(row)) {
      tail.push(row)
      continue
    }
    const shown = revealAll && !row.revealed ? { ...row, revealed: true } : row
    const isPreserved = preserveLocalIds.has(row.messageId)
    // Older rows depend on the join alone. A server row within the page's span that the page lacks
    // counts as deleted unless it is preserved.
    if (isBefore(row)) {
      if (connects) front.push(shown)
    } else if (isAfter(row)) {
      if (isPreserved || protectLocalOnlyRows) back.push(shown)
    } else if (isPreserved) insertMeetRowSorted(pageRows, shown)
  }

  const merged = [...sortMeetRows(front), ...pageRows, ...sortMeetRows(back), ...tail]
  const messagesChanged =
    merged.length !== window.length || merged.some((row, index) => row !== window[index])
  return {
    messages: messagesChanged ? merged : window,
    messagesChanged,
    windowReset: !connects && serverRows.some((row) => !pageIds.has(row.messageId) && isBefore(row)),
    contiguousThroughMessageId: end.messageId,
  }
}
