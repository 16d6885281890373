/*
 * Turns commands pushed by the server into changes of the meeting's state. The handlers check the
 * payload first and drop what belongs to another session or holds nothing usable, then write the
 * store. Lines of an answer also pass the hooks, which decide whether they are accepted and
 * whether they end the wait, and the delete tracker, which holds back lines being removed. A
 * counter in the closure numbers the batches in order of arrival.
 */
import type { MiniAppStore } from '@/core/app-store'
import type { FrontendCommand } from '@/core/gateway/command-router'
import { trimmedText } from '@/platform/read-values'
import { INSPIRATION_LINES } from './inspiration-actions'
import { atRest } from './meet-context'
import type { MeetDeleteTracker } from './meet-delete-tracker'
import { logMeetCommand } from './meet-log'
import { filledTextsOf, readMeetMessage, readMeetMessages } from './meet-records'
import {
  buildMeetCommandRow,
  compareMeetRows,
  isLanguageGatePending,
  isServerRow,
  sortMeetRows,
  type MeetMessageRow,
} from './meet-rows'
import type { MeetState } from './meet-state'
import { settleSceneImageDescribe } from './scene-describe-waiters'

/** What the arrival of lines means for the answer that is awaited. A missing one accepts and settles. */
export interface MeetCommandHooks {
  /**
   * Asked before anything is written: false leaves the rows, the loading flag and the wait as they
   * were.
   */
  shouldAcceptSceneResponse?(sessionId: string | null, round: number | null, ticketId: string | null): boolean
  /**
   * Asked only after a rejection; false suppresses the call of the next hook.
   */
  shouldRecheckIgnoredSceneResponse?(sessionId: string | null, round: number | null): boolean
  onIgnoredSceneResponse?(sessionId: string | null): void
  /** False keeps the user waiting. */
  onAfterSceneResponse?(
    sessionId: string | null,
    round: number | null,
    lines: { hasCharacter: boolean },
  ): boolean
  /**
   * Runs once the row is out of the store, and also when no row had that id.
   */
  onAfterMessageDeleted?(sessionId: string | null): void
}

type Payload = Record<string, unknown>

export function handleMeetCommand(
  store: MiniAppStore<MeetState>,
  deletes: MeetDeleteTracker,
  hooks: MeetCommandHooks = {},
): (command: FrontendCommand) => void {
  // Grows with each answer that has readable lines, even one that is then ignored, and with an
  // updated line that has no batch number yet. Numbers can therefore have gaps, but a later batch
  // has the higher one.
  let batch = 0

  /** Undefined when the command is for a session that isn't shown. */
  function sessionOf({ sessionId }: Payload): string | null | undefined {
    const shown = store.getState().sessionId
    const named = typeof sessionId === 'string' ? sessionId : shown
    // A payload that names no session counts as meant for the shown one. With 's' shown, 't' gives
    // undefined; with nothing shown, 't' comes back as it is and a nameless payload gives null.
    // Callers must test for undefined, because null is let through.
    return shown && named !== shown ? undefined : named
  }

  // An edit or a deletion doesn't finish a running generation, so the wait is worked out anew from
  // the status and the given rows.
  const isStillWaiting = (messages: readonly MeetMessageRow[]): boolean =>
    store.getState().currentGeneration.status === 'running' || messages.some(isLanguageGatePending)

  function takeSceneResponse(command: FrontendCommand, payload: Payload): void {
    const lines = readMeetMessages(payload.messages)
    // Without a readable line no hook is called and the wait goes on.
    if (!lines.length) return
    const batchIdx = (batch += 1)
    const sessionId = sessionOf(payload)
    if (sessionId === undefined) return
    // Anything but a whole number, such as '3' or 2.5, counts as no round.
    const round = Number.isInteger(payload.round) ? (payload.round as number) : null
    const ticketId = String(command.ticketId ?? '') || null
    if (hooks.shouldAcceptSceneResponse?.(sessionId, round, ticketId) === false) {
      logMeetCommand('scene_response_ignored_unconfirmed_retry_ticket', { ticketId, round, sessionId })
      const asksAgain = hooks.shouldRecheckIgnoredSceneResponse?.(sessionId, round) !== false
      if (asksAgain) hooks.onIgnoredSceneResponse?.(sessionId)
      return
    }

    const before = store.getState().messages
    const rows = lines.flatMap((line, index) => {
      if (deletes.has(line.messageId, sessionId)) return []
      // A line that comes a second time keeps its render key and whether it was revealed; a new
      // one starts hidden.
      const existing = before.find((row) => row.messageId === line.messageId)
      const place = { sessionId: sessionId ?? '', round: round ?? 0, index, batchIdx }
      const { renderKey, revealed = false } = existing ?? {}
      return buildMeetCommandRow(line, { ...place, renderKey, revealed, existing })
    })
    const hasCharacter = rows.some(({ side }) => side === 'character')
    const settles = hooks.onAfterSceneResponse?.(sessionId, round, { hasCharacter }) !== false
    // Read again because the hook before may have changed the state, and merging into the earlier
    // rows would undo that.
    const { messages: held } = store.getState()
    // All lines may have been dropped as deleted. Then the update carries no messages, yet it
    // still clears the loading flag and can end the wait.
    const messages = rows.length ? withBatch(held, rows) : held
    store.update({
      ...(rows.length && { messages }),
      loading: false,
      ...(settles && atRest(messages)),
    })
    const { clientInferenceId, commandIndex } = command
    const window = { rows, before, after: messages }
    logMeetCommand('scene_response_merge', { ticketId, clientInferenceId, commandIndex, round, ...window })
  }

  function takeUpdatedMessage(payload: Payload): void {
    const line = readMeetMessage(payload.message)
    const messageId = line?.messageId.trim()
    const sessionId = sessionOf(payload)
    if (!line || !messageId || sessionId === undefined || deletes.has(messageId, sessionId)) return
    const { messages } = store.getState()
    // A held row hands on its round, order, batch and key. A line that isn't held is added with
    // round 0 and order 0, and counts as revealed, unlike a new line of an answer.
    const existing = messages.find((row) => row.messageId === messageId)
    const row = buildMeetCommandRow(
      { ...line, messageId },
      {
        sessionId: sessionId ?? '',
        round: existing?.round ?? 0,
        index: existing?.displayOrder ?? 0,
        batchIdx: existing?.batchIdx ?? (batch += 1),
        renderKey: existing?.renderKey,
        revealed: existing?.revealed ?? true,
        existing,
      },
    )
    const rows = [...messages.filter((each) => each !== existing), row]
    // Rows that aren't the server's keep their order and stay at the end; only the server's are
    // sorted.
    const local = rows.filter((each) => !isServerRow(each))
    const ordered = [...sortMeetRows(rows.filter(isServerRow)), ...local]
    store.update({ messages: ordered, waitingForNpc: isStillWaiting(ordered) })
  }

  function takeDeletedMessage(payload: Payload): void {
    const messageId = trimmedText(payload.messageId)
    const sessionId = sessionOf(payload)
    if (!messageId || sessionId === undefined) return
    const messages = store.getState().messages.filter((row) => row.messageId !== messageId)
    store.update({ messages, waitingForNpc: isStillWaiting(messages) })
    hooks.onAfterMessageDeleted?.(sessionId)
    const toast = trimmedText(payload.toast)
    if (toast) window.__cw_toast?.(toast)
  }

  function takeInspiration(payload: Payload): void {
    const lines = filledTextsOf(payload.lines)
      .map((line) => line.trim())
      .slice(0, INSPIRATION_LINES)
    // All or nothing: with too few filled lines the former suggestions stay. Surplus ones were cut
    // off before this count.
    if (sessionOf(payload) === undefined || lines.length !== INSPIRATION_LINES) return
    const round = Number.isInteger(payload.round) ? (payload.round as number) : null
    store.update({ inspiration: { status: 'ready', lines, round, cached: false } })
  }

  // An unknown command type matches no case and has no effect; the two stream commands leave
  // nothing but a log entry.
  return (command) => {
    const { commandType, payload = {}, ticketId, clientInferenceId, commandIndex } = command
    switch (commandType) {
      case 'jianmian.scene_response':
        return takeSceneResponse(command, payload)
      case 'jianmian.message_updated':
        return takeUpdatedMessage(payload)
      case 'jianmian.message_deleted':
        return takeDeletedMessage(payload)
      case 'jianmian.inspiration_suggestions':
        return takeInspiration(payload)
      case 'jianmian.scene_image_describe':
        return void settleSceneImageDescribe(payload)
      case 'jianmian.scene_stream_preview':
      case 'jianmian.scene_stream_clear':
        return logMeetCommand('stream_command_ignored', {
          ticketId,
          clientInferenceId,
          commandIndex,
          commandType,
        })
    }
  }
}

/** The batch in its place; a line of the user's that isn't confirmed yet stands before the answer to it. */
function withBatch(held: readonly MeetMessageRow[], rows: readonly MeetMessageRow[]): MeetMessageRow[] {
  const replaced = new Set(rows.map(({ messageId }) => messageId))
  const rest = held.filter(({ messageId }) => !replaced.has(messageId))
  const server = rest.filter(isServerRow)
  const local = rest.filter((row) => !isServerRow(row))
  const sorted = [...server, ...rows].sort(compareMeetRows)
  // The batch must not be empty, since the minimum of nothing is Infinity; the caller checks that.
  const round = Math.min(...rows.map((row) => row.round))
  // With rounds 1 and 2 held, a batch of round 3 opens a new round, and unconfirmed lines go
  // before its first row. If another row of round 3 is already held, they go to the end.
  const isNewRound = server.every((row) => row.round < round)
  const answer = isNewRound ? sorted.findIndex((row) => row.round >= round) : -1
  const place = answer < 0 ? sorted.length : answer
  const messages = [...sorted.slice(0, place), ...local, ...sorted.slice(place)]
  // While an older row is still hidden, the batch waits behind it. Otherwise the first hidden row
  // is revealed here, so of new rows a and b only a shows at once.
  if (rest.some(({ revealed }) => !revealed)) return messages
  const first = messages.find(({ revealed }) => !revealed)
  return messages.map((row) => (row === first ? { ...row, revealed: true } : row))
}
