/*
 * Keeps the one answer that the client awaits and decides which news belongs to it. An action
 * begins a pending entry under a new epoch, the answer to its command confirms it with the
 * server's ids, and then a status report or arriving lines may end the wait. Session and epoch
 * together name an entry, so late callers for an earlier answer change nothing. The track object
 * is shared with callers and is altered in place, never replaced.
 */
import { atRest, activeSessionId, type MeetContext } from './meet-context'
import type { MeetGenerationReport } from './meet-records'

/** An answer that this phone has asked for and still waits for. */
export interface PendingLocalGeneration {
  kind: 'message' | 'participants' | 'retry'
  sessionId: string
  /**
   * Counts the answers of one session from 1, and starts over when the session changes.
   */
  epoch: number
  /**
   * Stays at submitting until the command is answered; a message then goes to
   * awaiting_observation, a participant change or a retry to acknowledged.
   */
  phase: 'submitting' | 'awaiting_observation' | 'acknowledged'
  clientEventId: string
  serverFactId: string | null
  /**
   * Comes from a status report and not from the command's answer, so it can still be null after
   * the confirmation.
   */
  generationTicketId: string | null
  /** The round of the answer, once it is known. */
  round: number | null
  serverMessageId: string | null
  /** Some come and some leave: who is there changes only when it's done. */
  mixed: boolean
  nextCharacterIds: string[]
  nextParticipantNames: string[]
  optimisticRenderKey: string | null
}

type Extra = Partial<
  Pick<PendingLocalGeneration, 'mixed' | 'nextCharacterIds' | 'nextParticipantNames' | 'optimisticRenderKey'>
>

/** A wait that grows from a second to ten and ends with success. */
function createBackOff() {
  let timer: ReturnType<typeof setTimeout> | undefined
  let attempt = 0
  return {
    schedule(retry: () => void): void {
      // While a timer runs, the right-hand side isn't evaluated, so a repeated call neither adds a
      // timer nor raises the attempt. Successive waits are 1000, 2000, 4000, 8000 and then 10000
      // ms.
      timer ??= setTimeout(
        () => {
          // Emptied before the retry runs, so that the retry can schedule the next one itself.
          timer = undefined
          retry()
        },
        Math.min(1000 * 2 ** attempt++, 10_000),
      )
    },
    clear(): void {
      clearTimeout(timer)
      timer = undefined
      attempt = 0
    },
  }
}

/**
 * Which answer is awaited. News of it come by command, by status report and by page, in any order, twice or
 * not at all; here they are told apart from news of earlier answers.
 */
export function trackPendingGeneration(context: MeetContext) {
  const { store } = context
  const track = {
    sessionId: null as string | null,
    /** The number of the current answer in the session. */
    epoch: 0,
    /** The answer whose last lines are all here. */
    syncedEpoch: -1,
    pending: null as PendingLocalGeneration | null,
    /** What was asked before this moved says nothing about what the user has begun since. */
    localRevision: 0,
    finalLinesRetry: createBackOff(),
  }
  // Remembers the ticket of a round's latest observed retry after the pending entry is gone, so
  // that late lines with another ticket are still refused. The keys hold the session id, and a
  // change of session leaves the map alone.
  const retryTickets = new Map<string, string>()
  const retryKey = (sessionId: string, round: number) => `${sessionId}:${round}`

  function setPending(pending: PendingLocalGeneration | null): void {
    track.pending = pending
    // Rises on clearing as well as on setting. A caller can compare the number from before a
    // request with the one after it to see that its answer is outdated.
    track.localRevision += 1
  }

  function ensureGenerationStatusSession(sessionId: string): number {
    // Calling again for the same session is harmless. Another session drops the pending entry and
    // the planned retry, because epochs are counted per session.
    if (track.sessionId === sessionId) return track.epoch
    track.finalLinesRetry.clear()
    setPending(null)
    Object.assign(track, { sessionId, epoch: 0, syncedEpoch: -1 })
    return 0
  }

  function beginGenerationEpoch(sessionId: string): number {
    ensureGenerationStatusSession(sessionId)
    track.finalLinesRetry.clear()
    // The first answer of a session gets epoch 1, which leaves 0 for a session in which none has
    // begun.
    return (track.epoch += 1)
  }

  function beginPendingLocalGeneration(
    sessionId: string,
    kind: PendingLocalGeneration['kind'],
    clientEventId: string,
    extra: Extra = {},
  ): number {
    const epoch = beginGenerationEpoch(sessionId)
    setPending({
      kind,
      sessionId,
      epoch,
      phase: 'submitting',
      clientEventId,
      serverFactId: null,
      generationTicketId: null,
      round: null,
      serverMessageId: null,
      mixed: extra.mixed === true,
      nextCharacterIds: extra.nextCharacterIds ?? [],
      nextParticipantNames: extra.nextParticipantNames ?? [],
      optimisticRenderKey: extra.optimisticRenderKey ?? null,
    })
    return epoch
  }

  function pendingOf(sessionId: string, epoch: number): PendingLocalGeneration | null {
    const { pending } = track
    // The epoch alone wouldn't do: the first answer in either of two sessions has epoch 1.
    return pending?.sessionId === sessionId && pending.epoch === epoch ? pending : null
  }

  function clearPendingLocalGeneration(sessionId: string, epoch: number): void {
    if (pendingOf(sessionId, epoch)) setPending(null)
  }

  function confirm(
    kind: PendingLocalGeneration['kind'],
    [sessionId, epoch]: [string, number],
    confirmed: Partial<PendingLocalGeneration>,
  ): boolean {
    const pending = pendingOf(sessionId, epoch)
    // False tells the caller that the wait is already over, was replaced by a newer one or is of
    // another kind; the state is then unchanged.
    if (pending?.kind !== kind) return false
    setPending({ ...pending, ...confirmed })
    return true
  }

  function confirmPendingMessage(
    sessionId: string,
    epoch: number,
    serverMessageId: string,
    serverFactId: string | null,
    round: number | null,
  ): void {
    const phase = 'awaiting_observation'
    const confirmed = { phase, serverMessageId, serverFactId, round } as const
    if (!confirm('message', [sessionId, epoch], confirmed) || round === null) return
    const { messages } = store.getState()
    // The reply can arrive before the answer to the command. While the round was unknown,
    // settlePendingGenerationFromWs had to refuse it, so a row of this round that isn't the user's
    // ends the wait here.
    if (!messages.some((row) => row.side !== 'user' && row.round === round)) return
    setPending(null)
    store.update(atRest(messages))
  }

  const confirmAcknowledged =
    (kind: 'participants' | 'retry') =>
    (sessionId: string, epoch: number, serverFactId: string | null, round: number | null): void =>
      void confirm(kind, [sessionId, epoch], { phase: 'acknowledged', serverFactId, round })

  function applyPendingParticipantRoster({
    kind,
    nextCharacterIds,
    nextParticipantNames,
  }: PendingLocalGeneration): void {
    // An empty list leaves the shown roster as it is; a meeting is never emptied by this step.
    if (kind !== 'participants' || !nextCharacterIds.length) return
    store.update({ characterIds: nextCharacterIds, currentParticipantNames: nextParticipantNames })
  }

  function pendingMatchesStatus(pending: PendingLocalGeneration, report: MeetGenerationReport): boolean {
    // Either id is enough. The client's id is known from the start, the fact id only after the
    // confirmation, and without the null check an unknown one would equal a null in the report.
    const { serverFactId, clientEventId } = pending
    return (
      (serverFactId !== null && report.observedGenerationFactId === serverFactId) ||
      report.observedGenerationClientEventId === clientEventId
    )
  }

  function messageReplyLanded(pending: PendingLocalGeneration, report: MeetGenerationReport): boolean {
    return (
      pending.kind === 'message' &&
      report.currentGeneration.status !== 'running' &&
      report.observedGenerationClientEventId === pending.clientEventId &&
      store
        .getState()
        .messages.some((row) => row.side === 'character' && row.messageId === report.observedNpcMessageId)
    )
  }

  /** Whoever is there now has begun to speak after the change. */
  function isMixedJoinPhase(pending: PendingLocalGeneration, round: number | null | undefined): boolean {
    // The change's own round still belongs to those who leave. If it is 4, round 4 gives false and
    // round 5 gives true; an unknown round on either side gives false.
    const { kind, mixed, round: changedIn } = pending
    return (
      kind === 'participants' && mixed && changedIn !== null && typeof round === 'number' && round > changedIn
    )
  }

  /** Whether a report that nothing runs any more speaks of the awaited answer. */
  function acceptsTerminalStatus(sessionId: string, epoch: number, report: MeetGenerationReport): boolean {
    const pending = pendingOf(sessionId, epoch)
    // With no entry under this epoch there is nothing to mistake the report for. A reply whose row
    // is already in the store counts even during submitting, because it is matched by the client's
    // own id.
    if (!pending || messageReplyLanded(pending, report)) return true
    // Until the command is answered, a report of rest may well describe the answer before this
    // one.
    if (pending.phase === 'submitting') return false
    const { status, round } = report.currentGeneration
    const matches = pendingMatchesStatus(pending, report)
    // A failure counts by id or by a later round. Success needs an observed character message, and
    // in a mixed change a matching id isn't enough, since the newcomers' round must have come.
    if (pending.kind === 'participants') {
      if (status === 'failed') return matches || isMixedJoinPhase(pending, round)
      if (!report.observedNpcMessageId) return false
      return pending.mixed ? isMixedJoinPhase(pending, report.observedNpcRound) : matches
    }
    // A retry needs nothing beyond the match. A message must also be the user message observed,
    // with a failure, a reply or a ticket to show that something came of it.
    if (pending.kind === 'retry' || !matches) return matches
    return (
      pending.serverMessageId !== null &&
      pending.serverMessageId === report.observedUserMessageId &&
      (status === 'failed' || !!report.observedNpcMessageId || !!report.observedGenerationTicketId)
    )
  }

  function observePendingGenerationTicket(
    sessionId: string,
    epoch: number,
    report: MeetGenerationReport,
  ): void {
    const pending = pendingOf(sessionId, epoch)
    const ticket = report.observedGenerationTicketId
    if (!pending || !ticket || !pendingMatchesStatus(pending, report)) return
    // Written into the entry directly, not through setPending, so localRevision stays put: the
    // user has begun nothing new.
    pending.generationTicketId = ticket
    if (pending.kind === 'retry' && pending.round !== null) {
      retryTickets.set(retryKey(sessionId, pending.round), ticket)
    }
  }

  function pendingRetryOf(sessionId: string, round: number | null): PendingLocalGeneration | null {
    const { pending } = track
    const isIt = pending?.kind === 'retry' && pending.sessionId === sessionId && pending.round === round
    // Two unknown rounds would compare as equal above, hence the separate check for null.
    return isIt && round !== null ? pending : null
  }

  /** Of a round that is written anew, only the new lines count. */
  function shouldAcceptSceneResponse(
    sessionId: string | null,
    round: number | null,
    ticketId: string | null,
  ): boolean {
    if (!sessionId) return false
    const retry = pendingRetryOf(sessionId, round)
    // Until the retry's ticket is known, its round accepts no lines at all, as they could be those
    // being replaced.
    if (retry) return retry.generationTicketId !== null && retry.generationTicketId === ticketId
    const known = round === null ? undefined : retryTickets.get(retryKey(sessionId, round))
    // A round without a remembered retry takes any ticket, even null. Once t2 is remembered, lines
    // with t1 are refused and lines with t2 pass.
    return known === undefined || known === ticketId
  }

  function shouldRecheckRejectedSceneResponse(sessionId: string | null, round: number | null): boolean {
    // Without a matching retry the chain gives undefined, which isn't null. So this is true just
    // while the retry's ticket is missing and the refused lines may prove to be the right ones.
    return !!sessionId && pendingRetryOf(sessionId, round)?.generationTicketId === null
  }

  /** True when the lines that have just come end the wait. */
  function settlePendingGenerationFromWs(
    sessionId: string | null,
    round: number | null,
    hasCharacter: boolean,
  ): boolean {
    const { pending } = track
    if (!sessionId) return false
    // Nothing is awaited, so the lines can't end the wait for something else.
    if (!pending) return true
    if (pending.sessionId !== sessionId || pending.round === null || round === null) return false
    if (pending.kind === 'participants' && !hasCharacter) return false
    if (pending.kind === 'retry' && !pending.generationTicketId) return false
    // A mixed change waits for a round after its own; the other kinds need exactly the round that
    // was confirmed.
    const isItsRound = pending.mixed ? isMixedJoinPhase(pending, round) : round === pending.round
    if (!isItsRound) return false
    // In a change with leavers the action left the roster alone, so this is where the new one
    // reaches the store.
    applyPendingParticipantRoster(pending)
    setPending(null)
    return true
  }

  function settleWaitingAfterServerMessageDeleted(sessionId: string | null): void {
    const { messages, currentGeneration } = store.getState()
    if (!sessionId || sessionId !== activeSessionId(context) || currentGeneration.status === 'running') return
    track.finalLinesRetry.clear()
    if (track.pending?.sessionId === sessionId) {
      // The epoch is marked as synced along with the clearing, so the given-up answer doesn't
      // count as one whose last lines are still to come.
      track.syncedEpoch = track.pending.epoch
      setPending(null)
    }
    store.update(atRest(messages))
  }

  /** Nothing is awaited or asked for any longer. */
  function forgetPending(): void {
    track.finalLinesRetry.clear()
    setPending(null)
    // Unlike a change of session, this drops the remembered tickets too. Only localRevision
    // survives and goes on rising, so older requests remain recognisable.
    retryTickets.clear()
    Object.assign(track, { sessionId: null, epoch: 0, syncedEpoch: -1 })
  }

  return {
    track,
    forgetPending,
    ensureGenerationStatusSession,
    beginGenerationEpoch,
    beginPendingLocalGeneration,
    clearPendingLocalGeneration,
    confirmPendingMessage,
    confirmPendingParticipants: confirmAcknowledged('participants'),
    confirmPendingRetry: confirmAcknowledged('retry'),
    applyPendingParticipantRoster,
    messageReplyLanded,
    isMixedJoinPhase,
    acceptsTerminalStatus,
    observePendingGenerationTicket,
    shouldAcceptSceneResponse,
    shouldRecheckRejectedSceneResponse,
    settlePendingGenerationFromWs,
    settleWaitingAfterServerMessageDeleted,
  }
}

export type PendingGenerations = ReturnType<typeof trackPendingGeneration>
