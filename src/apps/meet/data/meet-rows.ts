import type { MeetMessageDto, MeetSide } from './meet-records'
import type { MeetMessagePage } from './meet-state'

/** One line of a meeting as the screens show it. */
export interface MeetMessageRow {
  /** Stays the same for the row's whole life, so that its bubble is never made anew. */
  renderKey: string
  messageId: string
  /** -1 until the server has confirmed a line of the user's. */
  round: number
  displayOrder: number
  side: MeetSide
  characterId: string | null
  characterName: string | null
  characterAvatarUrl: string | null
  text: string
  zhTranslation: string | null
  canRequestZhTranslation: boolean
  voiceUrl: string | null
  requiresLanguageGate: boolean
  languageGateStatus?: string
  languageGateRefreshAt?: string
  createdAt?: string
  /** The arrival that brought it; -1 for what was there from the start. */
  batchIdx: number
  revealed: boolean
}

const LOCAL_KEY = 'opt:'

export const meetServerRenderKey = (messageId: string): string => `srv:${messageId}`
export const meetOptimisticRenderKey = (clientEventId: string): string => `${LOCAL_KEY}${clientEventId}`

/** The server knows it by its round. */
export const isServerRow = ({ round }: MeetMessageRow): boolean => round >= 0
export const isLocallyMade = ({ renderKey }: MeetMessageRow): boolean => renderKey.startsWith(LOCAL_KEY)
export const isLanguageGatePending = (row: MeetMessageRow): boolean => row.languageGateStatus === 'pending'

export function hasOptimisticMeetUserRow(rows: readonly MeetMessageRow[]): boolean {
  return rows.some((row) => isLocallyMade(row) && row.side === 'user' && !isServerRow(row))
}

export function latestMeetUserRound(rows: readonly MeetMessageRow[]): number | null {
  const rounds = rows.filter((row) => row.side === 'user' && isServerRow(row)).map(({ round }) => round)
  return rounds.length ? Math.max(...rounds) : null
}

export function latestMeetRound(rows: readonly MeetMessageRow[]): number {
  return rows.reduce((latest, { round }) => (Number.isInteger(round) ? Math.max(latest, round) : latest), 0)
}

export function meetOldestCursor(rows: readonly MeetMessageRow[]): string | null {
  return rows.find(isServerRow)?.messageId ?? null
}

/** Within a round the user speaks first. */
export function compareMeetRows(a: MeetMessageRow, b: MeetMessageRow): number {
  return (
    a.round - b.round ||
    Number(b.side === 'user') - Number(a.side === 'user') ||
    a.displayOrder - b.displayOrder ||
    a.messageId.localeCompare(b.messageId)
  )
}

export const sortMeetRows = (rows: readonly MeetMessageRow[]): MeetMessageRow[] =>
  [...rows].sort(compareMeetRows)

export function insertMeetRowSorted(rows: MeetMessageRow[], row: MeetMessageRow): void {
  const next = rows.findIndex((each) => compareMeetRows(each, row) > 0)
  rows.splice(next < 0 ? rows.length : next, 0, row)
}

function optimisticRow(side: MeetSide, text: string, clientEventId: string): MeetMessageRow {
  return {
    renderKey: meetOptimisticRenderKey(clientEventId),
    messageId: clientEventId,
    round: -1,
    displayOrder: -1,
    side,
    characterId: null,
    characterName: null,
    characterAvatarUrl: null,
    text,
    zhTranslation: null,
    canRequestZhTranslation: false,
    voiceUrl: null,
    requiresLanguageGate: false,
    batchIdx: -1,
    revealed: true,
  }
}

export const optimisticMeetUserRow = (text: string, clientEventId: string): MeetMessageRow =>
  optimisticRow('user', text, clientEventId)
export const optimisticMeetNarrationRow = (text: string, clientEventId: string): MeetMessageRow =>
  optimisticRow('narration', text, clientEventId)

/** What every line says for itself, whichever way it came. */
function lineFields(line: MeetMessageDto, existing: MeetMessageRow | undefined) {
  const createdAt = line.createdAt ?? existing?.createdAt
  return {
    side: line.side,
    characterId: line.characterId,
    characterName: line.characterName,
    characterAvatarUrl: line.characterAvatarUrl,
    text: line.text,
    voiceUrl: line.voiceUrl === undefined ? (existing?.voiceUrl ?? null) : line.voiceUrl,
    requiresLanguageGate: line.requiresLanguageGate,
    languageGateStatus: line.languageGateStatus,
    languageGateRefreshAt: line.languageGateRefreshAt,
    ...(createdAt && { createdAt }),
  }
}

interface RowOptions {
  existing?: MeetMessageRow
  batchIdx?: number
  revealed?: boolean
}

/** From a line of a page, or from one that has got its voice. */
export function buildMeetRow(
  line: MeetMessageDto,
  { existing, batchIdx, revealed }: RowOptions = {},
): MeetMessageRow {
  return {
    renderKey: existing?.renderKey ?? meetServerRenderKey(line.messageId),
    messageId: line.messageId,
    round: line.round ?? 0,
    displayOrder: line.displayOrder ?? 0,
    ...lineFields(line, existing),
    zhTranslation: line.zhTranslation ?? null,
    canRequestZhTranslation: line.canRequestZhTranslation === true,
    batchIdx: existing?.batchIdx ?? batchIdx ?? -1,
    revealed: revealed ?? existing?.revealed ?? true,
  }
}

export interface CommandRowContext {
  sessionId: string
  round: number
  /** The line's place in its command. */
  index: number
  batchIdx: number
  renderKey?: string
  revealed?: boolean
  existing?: MeetMessageRow
}

/** From a line of a command, which may leave out what hasn't changed. */
export function buildMeetCommandRow(
  line: MeetMessageDto,
  { sessionId, round, index, batchIdx, renderKey, revealed, existing }: CommandRowContext,
): MeetMessageRow {
  const messageId = line.messageId || `fc-${sessionId}-${round}-${index}`
  return {
    renderKey: renderKey ?? meetServerRenderKey(messageId),
    messageId,
    round: line.round ?? round,
    displayOrder: line.displayOrder ?? index,
    ...lineFields(line, existing),
    zhTranslation: line.zhTranslation === undefined ? (existing?.zhTranslation ?? null) : line.zhTranslation,
    canRequestZhTranslation: line.canRequestZhTranslation ?? existing?.canRequestZhTranslation ?? false,
    batchIdx,
    revealed: revealed ?? index === 0,
  }
}

/** Whether the held row already shows the line as it was sent. */
export function sameMeetRow(held: MeetMessageRow, line: MeetMessageDto, revealed: boolean): boolean {
  const next = buildMeetRow(line, { existing: held, revealed })
  return (Object.keys(next) as (keyof MeetMessageRow)[]).every((field) => next[field] === held[field])
}

/** Gives the user's own line the server's id and, when it is known, its place. */
export function confirmOptimisticMeetRow(
  rows: readonly MeetMessageRow[],
  renderKey: string,
  messageId: string,
  round?: number,
): MeetMessageRow[] {
  const own = rows.find((row) => row.renderKey === renderKey)
  // The window was loaded anew meanwhile, and has the line as the server keeps it.
  if (!own) return [...rows]
  const others = rows.filter((row) => row !== own && row.messageId !== messageId)
  const confirmed = { ...own, messageId, round: round ?? own.round }
  const server = others.filter(isServerRow)
  const local = others.filter((row) => !isServerRow(row))
  if (!isServerRow(confirmed)) return [...server, ...local, confirmed]
  insertMeetRowSorted(server, confirmed)
  return [...server, ...local]
}

/** Puts a row back between its old neighbours. */
export function restoreDeletedMeetRow(
  rows: readonly MeetMessageRow[],
  before: readonly MeetMessageRow[],
  messageId: string,
): MeetMessageRow[] {
  const at = before.findIndex((row) => row.messageId === messageId)
  const row = before[at]
  if (!row || rows.some((each) => each.messageId === messageId)) return [...rows]
  const placeOf = (neighbour: MeetMessageRow): number =>
    rows.findIndex((each) => each.messageId === neighbour.messageId)
  const isPresent = (place: number): boolean => place >= 0
  const follower = before
    .slice(at + 1)
    .map(placeOf)
    .find(isPresent)
  const leader = before.slice(0, at).reverse().map(placeOf).find(isPresent)
  const sorted = rows.findIndex((each) => compareMeetRows(each, row) > 0)
  const place = follower ?? (leader === undefined ? undefined : leader + 1) ?? sorted
  return place < 0 ? [...rows, row] : [...rows.slice(0, place), row, ...rows.slice(place)]
}

/** For a window that was just loaded. */
export function meetPageState(rows: readonly MeetMessageRow[], hasMoreOlder: boolean): MeetMessagePage {
  return {
    hasMoreOlder,
    oldestCursor: meetOldestCursor(rows),
    loadingOlder: false,
    initialLoaded: true,
    contiguousThroughMessageId:
      sortMeetRows(rows.filter((row) => isServerRow(row) && row.messageId)).at(-1)?.messageId ?? null,
  }
}
