/*
 * Fetches the generation report and decides from it, the store and the shared `track` whether the
 * app goes on waiting. A running report keeps it waiting; a finished one that was seen running
 * leads to a refresh of the messages before the waiting ends. The epoch in `track` tells one
 * generation from the next, and results that return under another session or epoch are dropped. A
 * failed refresh is tried again through `track.finalLinesRetry`.
 */
import { codedError } from '@/core/gateway/coded-error'
import { activeSessionId, type MeetContext } from './meet-context'
import type { MeetGenerationReport } from './meet-records'
import { isLanguageGatePending } from './meet-rows'
import type { PendingGenerations } from './pending-generation'
import type { WindowRefresh } from './window-refresh'

const RECHECKS_MS = [350, 1200]

/** Asks the server whether the answer is finished, and then for its last lines until they are all there. */
export function watchGenerationStatus(
  context: MeetContext,
  generations: PendingGenerations,
  { refreshCurrentSessionSilently }: WindowRefresh,
) {
  const { store, api } = context
  const { track } = generations
  // The request in flight, shared by callers for the same session.
  let underway: { sessionId: string; request: Promise<void> } | null = null
  let finalLines: { sessionId: string; epoch: number; request: Promise<void> } | null = null
  let requestRevision = 0
  let recheckSessionId: string | null = null
  const recheckTimers = new Set<ReturnType<typeof setTimeout>>()

  const isGatePending = (): boolean => store.getState().messages.some(isLanguageGatePending)
  // Asked again after each wait, because session and epoch can change in the meantime.
  const isCurrent = (sessionId: string, epoch: number): boolean =>
    activeSessionId(context) === sessionId && track.sessionId === sessionId && track.epoch === epoch

  function cancelGenerationRechecks(): void {
    for (const timer of recheckTimers) clearTimeout(timer)
    recheckTimers.clear()
    recheckSessionId = null
  }

  function scheduleGenerationRecheckAfterNpc(sessionId: string | null): void {
    // Rechecks already planned for this session stay as they are, so a row of messages doesn't
    // keep pushing them back.
    if (!sessionId || (recheckSessionId === sessionId && recheckTimers.size)) return
    cancelGenerationRechecks()
    recheckSessionId = sessionId
    for (const ms of RECHECKS_MS) {
      const timer = setTimeout(() => {
        recheckTimers.delete(timer)
        // The session may have changed since the timer was set.
        if (recheckSessionId !== sessionId || activeSessionId(context) !== sessionId) return
        refreshGenerationStatusSilently().catch(() => undefined) // the next recheck or poll asks again
      }, ms)
      recheckTimers.add(timer)
    }
  }

  async function refreshGenerationStatusSilently(): Promise<void> {
    const sessionId = activeSessionId(context)
    if (!sessionId) return
    // Joins the request that is already running instead of sending a second one.
    if (underway?.sessionId === sessionId) return underway.request
    // Rechecks planned for this very session are spared, even when `track` still belongs to
    // another.
    if (track.sessionId !== sessionId && recheckSessionId !== sessionId) cancelGenerationRechecks()
    const epoch = generations.ensureGenerationStatusSession(sessionId)
    // Both revisions are fixed before the request goes out, to be compared when the answer is
    // back.
    const request = refreshGenerationStatusForSession(
      sessionId,
      epoch,
      track.localRevision,
      ++requestRevision,
    )
    const own = (underway = { sessionId, request })
    try {
      await request
    } finally {
      // A request for another session may have taken the place by now and must not be cleared by
      // this one.
      if (underway === own) underway = null
    }
  }

  async function refreshGenerationStatusForSession(
    sessionId: string,
    epoch: number,
    localRevision: number,
    revision: number,
  ): Promise<void> {
    const report = await api.fetchGenerationStatus(sessionId)
    // Something was started locally or a newer request went out during the fetch. If
    // `localRevision` was 3 at the start and is 4 now, the report may describe the state before
    // that change.
    const isStale = track.localRevision !== localRevision || requestRevision !== revision
    if (!isCurrent(sessionId, epoch) || isStale) return
    generations.observePendingGenerationTicket(sessionId, epoch, report)

    const { currentGeneration } = report
    // Has to be read before the updates below overwrite the status.
    const wasRunning = store.getState().currentGeneration.status === 'running'
    if (currentGeneration.status === 'running') {
      // Something that the user hasn't started, such as a plot event.
      if (!wasRunning) generations.beginGenerationEpoch(sessionId)
      store.update({ currentGeneration, waitingForNpc: true })
      return
    }
    if (!generations.acceptsTerminalStatus(sessionId, epoch, report)) return

    // An entry from another epoch counts as none.
    const pending = track.pending?.epoch === epoch ? track.pending : null
    // The reply is there already, so the messages needn't be fetched again. A line whose language
    // gate is pending still keeps the app waiting.
    if (pending && generations.messageReplyLanded(pending, report)) {
      finish(sessionId, epoch)
      store.update({ currentGeneration, waitingForNpc: isGatePending() })
      return
    }
    const hasFailed = currentGeneration.status === 'failed'
    const isChange = pending?.kind === 'participants'
    // The new participants take effect when the change succeeded, or when it failed in the phase
    // that `isMixedJoinPhase` recognises.
    if (isChange && (!hasFailed || generations.isMixedJoinPhase(pending, currentGeneration.round))) {
      generations.applyPendingParticipantRoster(pending)
    }
    const lacksFinalLines = wasRunning && track.syncedEpoch !== epoch
    // After a running generation completes, waiting stays true until its last lines are in. A
    // failed change of participants also keeps it true; another failure ends it unless a gate is
    // pending.
    store.update({
      currentGeneration,
      waitingForNpc: (isChange && hasFailed) || (lacksFinalLines && !hasFailed) || isGatePending(),
    })
    // Leaves the pending entry in place and fetches no lines.
    if (isChange && hasFailed) return
    // The store no longer says 'running' by now, so the next finished report takes the first
    // branch. If the sync fails, the scheduled retry has to bring the lines.
    if (!wasRunning) generations.clearPendingLocalGeneration(sessionId, epoch)
    else if (lacksFinalLines) await syncTerminalMessages(sessionId, epoch, report)
  }

  // Marks the epoch as synced, which turns later syncs of it into no-ops, and drops a retry still
  // waiting.
  function finish(sessionId: string, epoch: number): void {
    track.syncedEpoch = epoch
    generations.clearPendingLocalGeneration(sessionId, epoch)
    track.finalLinesRetry.clear()
  }

  async function syncTerminalMessages(
    sessionId: string,
    epoch: number,
    report: MeetGenerationReport,
  ): Promise<void> {
    if (track.syncedEpoch === epoch) return
    // One fetch for each session and epoch; a second caller waits for the same one.
    if (finalLines?.sessionId === sessionId && finalLines.epoch === epoch) return finalLines.request
    const request = fetchFinalLines(sessionId, epoch)
    const own = (finalLines = { sessionId, epoch, request })
    try {
      await request
    } catch (error) {
      // The retry is planned before the error goes on, so callers may ignore the error without
      // losing the lines.
      scheduleTerminalMessageSyncRetry(sessionId, epoch, report)
      throw error
    } finally {
      if (finalLines === own) finalLines = null
    }
  }

  async function fetchFinalLines(sessionId: string, epoch: number): Promise<void> {
    const isRefreshed = await refreshCurrentSessionSilently()
    // Checked before the errors below: an outdated fetch ends quietly, since throwing would plan a
    // retry.
    if (!isCurrent(sessionId, epoch)) return
    if (!isRefreshed) throw codedError('jianmian_refresh_superseded')
    // A generation is running again, so the lines just fetched may not be the last ones. The error
    // leads to another try.
    if (store.getState().currentGeneration.status === 'running') {
      throw codedError('jianmian_terminal_not_stable')
    }
    finish(sessionId, epoch)
    store.update({ waitingForNpc: isGatePending() })
  }

  function scheduleTerminalMessageSyncRetry(
    sessionId: string,
    epoch: number,
    report: MeetGenerationReport,
  ): void {
    track.finalLinesRetry.schedule(() => {
      // By the time of the retry the session may have changed or another sync may have finished
      // the epoch.
      if (!isCurrent(sessionId, epoch) || track.syncedEpoch === epoch) return
      syncTerminalMessages(sessionId, epoch, report).catch(() => undefined) // has scheduled the next try
    })
  }

  function forgetGenerations(): void {
    cancelGenerationRechecks()
    generations.forgetPending()
  }

  return {
    cancelGenerationRechecks,
    forgetGenerations,
    scheduleGenerationRecheckAfterNpc,
    refreshGenerationStatusSilently,
    syncTerminalMessages,
  }
}

export type GenerationWatch = ReturnType<typeof watchGenerationStatus>
