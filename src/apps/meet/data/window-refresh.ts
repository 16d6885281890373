/*
 * Fetches the newest page of the active session again and merges it into the rows already in the
 * store. Control runs from the fetch through the merge to the question of whether the awaited
 * reply is among the rows; that answer then shapes the generation status and the waiting flag, and
 * a single store update ends the run. The pending entry and its epoch come from the generation
 * track, and the state is read anew after the fetch because it may have changed meanwhile. Two
 * helpers outside the closure reveal rows without any request.
 */
import { activeSessionId, emptyGeneration, MEET_PAGE_SIZE, type MeetContext } from './meet-context'
import type { MeetGenerationStatus } from './meet-records'
import {
  compareMeetRows,
  hasOptimisticMeetUserRow,
  isLanguageGatePending,
  isLocallyMade,
  isServerRow,
  latestMeetUserRound,
  meetOldestCursor,
  meetPageState,
  type MeetMessageRow,
} from './meet-rows'
import type { MeetMessagePage, MeetState } from './meet-state'
import { mergeMeetWindow, type MergedWindow } from './merge-meet-window'
import type { PendingGenerations } from './pending-generation'
import type { WindowPaging } from './window-paging'

/** Reads the newest lines again without anything on the screen moving. */
export function refreshWindow(context: MeetContext, generations: PendingGenerations, paging: WindowPaging) {
  const { store, api, deletes } = context
  const { track } = generations
  // Number of the latest refresh. An answer carrying a lower number is dropped, so two overlapping
  // refreshes can't write an older page over a newer one.
  let newest = 0

  const isBusy = ({ waitingForNpc, currentGeneration }: MeetState): boolean =>
    waitingForNpc || currentGeneration.status === 'running'

  /** Whether the answer to what the user did last is among the rows. */
  function refreshReplyVisible(rows: readonly MeetMessageRow[], sessionId: string): boolean {
    const { pending } = track
    // What is pending in another session can't be answered by these rows.
    if (pending && pending.sessionId !== sessionId) return false
    if (pending?.kind === 'participants') {
      const { round } = pending
      // Any character row from the pending round onward counts here: with round 4 pending, a row
      // of round 5 is enough. A null round is never met.
      return round !== null && rows.some((row) => row.side === 'character' && row.round >= round)
    }
    if (hasOptimisticMeetUserRow(rows)) return false
    // A pending message without a usable round falls back to the latest user round in the rows.
    // The match is exact, unlike that for participants: round 3 needs a row of round 3 that isn't
    // the user's, and one of round 4 doesn't do.
    const isMessage = pending?.kind === 'message' && pending.round !== null && pending.round >= 0
    const round = isMessage ? pending.round : latestMeetUserRound(rows)
    return round !== null && rows.some((row) => row.side !== 'user' && row.round === round)
  }

  function waitingAfterMessageRefresh(
    rows: readonly MeetMessageRow[],
    status: MeetGenerationStatus['status'],
    revealAll: boolean,
    previousWaiting: boolean,
    replyVisible: boolean,
  ): boolean {
    // Comes first on purpose: a gated row or a running generation keeps the wait going even when a
    // reply is already visible.
    if (rows.some(isLanguageGatePending) || status === 'running') return true
    if (track.pending?.kind === 'participants') return !replyVisible || status === 'failed'
    // Checked before the failed status, so a user row that is still optimistic keeps the wait
    // going even then.
    if (hasOptimisticMeetUserRow(rows)) return true
    // Rows without any user round end the wait when everything is being revealed. Otherwise the
    // previous flag stands, since the user's line may just not be there yet.
    const hasNothingToAnswer = latestMeetUserRound(rows) === null && revealAll
    return replyVisible || status === 'failed' || hasNothingToAnswer ? false : previousWaiting
  }

  /** An answer that isn't to be seen yet keeps being written, whatever the page says. */
  function generationAfter(
    rows: readonly MeetMessageRow[],
    fetched: MeetGenerationStatus,
    sessionId: string,
    replyVisible: boolean,
  ): MeetGenerationStatus {
    const { waitingForNpc, currentGeneration } = store.getState()
    const { pending, epoch } = track
    // The epoch must match as well, so an entry left from an earlier epoch doesn't hold back the
    // fetched status.
    const awaitsOwn = pending?.sessionId === sessionId && pending.epoch === epoch && !replyVisible
    // Covers a wait without a matching pending entry. If the store says running, the latest user
    // round is 5 and nobody else has a row in round 5, a fetched status other than running is
    // ignored and the stored generation stays.
    const awaitsAnswer =
      !replyVisible &&
      !hasOptimisticMeetUserRow(rows) &&
      latestMeetUserRound(rows) !== null &&
      waitingForNpc &&
      currentGeneration.status === 'running'
    return fetched.status !== 'running' && (awaitsOwn || awaitsAnswer) ? currentGeneration : fetched
  }

  function pageAfter(merged: MergedWindow, hasMoreOlder: boolean): MeetMessagePage {
    const { messagePage } = store.getState()
    const { messages, contiguousThroughMessageId: marker } = merged
    // After a reset the earlier paging no longer fits the rows, so it is built afresh from the
    // merged ones.
    if (merged.windowReset) {
      return { ...meetPageState(messages, hasMoreOlder), contiguousThroughMessageId: marker }
    }
    // The fetched page covers just the newest rows. Once older ones have been loaded, its word on
    // whether more exist says nothing about what precedes them, so the stored flag wins. The
    // loading flag is carried over because a load of older rows may be under way.
    return {
      hasMoreOlder: messagePage.initialLoaded ? messagePage.hasMoreOlder : hasMoreOlder,
      oldestCursor: meetOldestCursor(messages) ?? messagePage.oldestCursor,
      loadingOlder: messagePage.loadingOlder,
      initialLoaded: true,
      contiguousThroughMessageId: marker ?? messagePage.contiguousThroughMessageId,
    }
  }

  /** Lines that a refresh brought before one that still waits to be shown don't speak by themselves. */
  function markCaughtUpCharacterRowsHandled(
    rows: readonly MeetMessageRow[],
    before: readonly MeetMessageRow[],
    handled: Record<string, true>,
  ): Record<string, true> | null {
    // The frontier is the earliest server row that was still hidden before the merge. If it stands
    // at 8 and the refresh brings revealed character rows at 6 and 9, just the one at 6 is marked.
    // Without a hidden row there is no frontier, and null tells the caller to leave the record
    // alone.
    const hidden = before.filter((row) => !row.revealed && isServerRow(row) && !isLocallyMade(row))
    const frontier = [...hidden].sort(compareMeetRows)[0]
    if (!frontier) return null
    const known = new Set(before.map(({ messageId }) => messageId))
    const caughtUp = rows.filter(
      (row) =>
        row.side === 'character' &&
        row.revealed &&
        !known.has(row.messageId) &&
        !handled[row.messageId] &&
        compareMeetRows(row, frontier) < 0,
    )
    if (!caughtUp.length) return null
    return { ...handled, ...Object.fromEntries(caughtUp.map(({ messageId }) => [messageId, true as const])) }
  }

  /** False when there was nothing to refresh, or something newer came in between. */
  async function refreshCurrentSessionSilently({ revealAll = false } = {}): Promise<boolean> {
    const sessionId = activeSessionId(context)
    if (!sessionId) return false
    // Happens before the request, so the rows are revealed even if the fetch fails or is
    // overtaken.
    if (revealAll) revealAllMessages(context)
    const refresh = ++newest
    const atStart = store.getState()
    // Remembered so that rows which reach the store during the fetch can be told from those that
    // were there before.
    const idsAtStart = new Set(atStart.messages.map(({ messageId }) => messageId))
    const page = await api.fetchMessages(sessionId, { limit: MEET_PAGE_SIZE })
    if (refresh !== newest || activeSessionId(context) !== sessionId) return false

    const state = store.getState()
    // The page may have been put together before these rows existed, so their absence from it
    // doesn't mean they are gone. Their ids go to the merge as ones to preserve.
    const arrived = state.messages.filter((row) => isServerRow(row) && !idsAtStart.has(row.messageId))
    // Being busy at either end of the fetch protects local rows; an action that finished in the
    // meantime still counts.
    const merged = mergeMeetWindow(state.messages, deletes.filterRows(page.messages, sessionId), {
      protectLocalOnlyRows: isBusy(atStart) || isBusy(state),
      revealAll,
      preserveLocalIds: new Set(arrived.map(({ messageId }) => messageId)),
      contiguousThroughMessageId: state.messagePage.contiguousThroughMessageId,
    })
    const rows = merged.messages
    const replyVisible = refreshReplyVisible(rows, sessionId)
    const currentGeneration = generationAfter(rows, page.currentGeneration, sessionId, replyVisible)
    // A run that the store didn't know of yet opens a new epoch, before the running status is
    // written.
    if (currentGeneration.status === 'running' && state.currentGeneration.status !== 'running') {
      generations.beginGenerationEpoch(sessionId)
    }
    const messagePage = pageAfter(merged, page.hasMoreOlder)
    const handled = markCaughtUpCharacterRowsHandled(rows, state.messages, state.autoVoiceHandledMessageIds)
    // The rows are written just when the merge reports a change, so an uneventful refresh leaves
    // the array's identity as it was.
    store.update({
      waitingForNpc: waitingAfterMessageRefresh(
        rows,
        currentGeneration.status,
        revealAll,
        state.waitingForNpc,
        replyVisible,
      ),
      currentGeneration,
      currentBackgroundUrl: page.backgroundUrl,
      currentSceneNameSnapshot: page.sceneNameSnapshot,
      currentSceneDescriptionSnapshot: page.sceneDescriptionSnapshot,
      currentSceneImageUrl: page.sceneImageUrl,
      messagePage,
      ...(merged.messagesChanged && { messages: rows }),
      ...(handled && { autoVoiceHandledMessageIds: handled }),
    })
    // A moved cursor changes where older rows continue, and the raised revision records that.
    if (messagePage.oldestCursor !== state.messagePage.oldestCursor) paging.windowRevision += 1
    return true
  }

  return {
    refreshCurrentSessionSilently,
    refreshReplyVisible,
    waitingAfterMessageRefresh,
    markCaughtUpCharacterRowsHandled,
  }
}

export type WindowRefresh = ReturnType<typeof refreshWindow>

export function revealAllMessages({ store }: MeetContext): void {
  const { messages } = store.getState()
  // Also true for an empty list, so neither case causes a store update.
  if (messages.every(({ revealed }) => revealed)) return
  // Rows already revealed keep their identity; just the hidden ones are copied.
  store.update({ messages: messages.map((row) => (row.revealed ? row : { ...row, revealed: true })) })
}

/** The session is over, here and on the server. */
export function endedLocally({ messages }: MeetState): Partial<MeetState> {
  // A patch for the caller to apply; nothing is written to the store here.
  return {
    messages: messages.map((row) => (row.revealed ? row : { ...row, revealed: true })),
    status: 'ended',
    loading: false,
    waitingForNpc: false,
    currentGeneration: emptyGeneration(),
  }
}
