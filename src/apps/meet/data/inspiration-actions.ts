/*
 * Asks for suggested lines and follows the request until it is ready or has failed. The
 * acknowledgement either brings cached lines, ends the request, or leaves it pending under a
 * watch. Ticket events can arrive before that acknowledgement, so they are stashed while the
 * submit is in flight and applied afterwards. The watch, the stash and the in-flight flag live in
 * the closure, while the status and lines that can be shown live in the store.
 */
import type { SignalAck } from '@/core/gateway/signal-types'
import { newClientId } from '@/platform/client-ids'
import { requireSession, submitMeetSignal, type MeetContext } from './meet-context'
import { latestMeetRound } from './meet-rows'
import type { MeetInspiration, MeetState } from './meet-state'

/** The request whose ticket the client waits for. */
interface MeetInspirationWatch {
  sessionId: string
  /**
   * Compared with the running epoch, so that a watch from an earlier request does not count as
   * live.
   */
  epoch: number
  /**
   * Null until an accepted ticket names it; from then on an error must carry the same id to fail
   * the request.
   */
  ticketId: string | null
}

type TicketEvent = Record<string, unknown>

export const INSPIRATION_LINES = 3

/** The lines still fit what was said last. */
function matchesLatestRound({ inspiration, messages }: MeetState): boolean {
  // Lines go stale when a new round begins: lines kept for round 2 no longer match once the latest
  // round is 3. A null round never matches.
  const { lines, round } = inspiration
  return lines.length === INSPIRATION_LINES && round !== null && round === latestMeetRound(messages)
}

/** Three lines that the user may say next; they cost something and can fail on the way. */
export function inspirationActions(context: MeetContext) {
  const { store } = context
  // While this is true, no second request is sent and ticket events go into the stash.
  let submitInFlight = false
  let epoch = 0
  let watch: MeetInspirationWatch | null = null
  // Events that overtook the answer to their request.
  let acceptedTicketId: string | null = null
  // Also used after the acknowledgement, for an error that comes before the accepted event of the
  // same ticket.
  let errorTicketId: string | null = null

  function update(change: Partial<MeetInspiration>): void {
    store.update({ inspiration: { ...store.getState().inspiration, ...change } })
  }
  const showGenerating = (lines: string[] = []): void =>
    update({ status: 'generating', lines, cached: false })

  function clearInspirationTicketStash(): void {
    acceptedTicketId = errorTicketId = null
  }

  function clearInspirationWatch(): void {
    watch = null
    clearInspirationTicketStash()
  }

  function settleInspirationAfterSubmit(): void {
    // Lines that still fit are worth keeping even if the request came to nothing; otherwise they
    // are emptied along with the failure.
    update(matchesLatestRound(store.getState()) ? { status: 'ready' } : { status: 'failed', lines: [] })
  }

  function failCurrentInspirationWatch(): void {
    settleInspirationAfterSubmit()
    clearInspirationWatch()
  }

  function liveWatch(): MeetInspirationWatch | null {
    const { sessionId, inspiration } = store.getState()
    // The status must still be 'generating': once the lines have come or the request has failed, a
    // late error changes nothing. With no watch, the epoch comparison fails on undefined.
    const isLive =
      !submitInFlight &&
      watch?.epoch === epoch &&
      watch.sessionId === sessionId &&
      inspiration.status === 'generating'
    return isLive ? watch : null
  }

  function applyInspirationTicketStash(): void {
    if (!watch) return
    // An id that is already known is kept. The error stash is not emptied here: if no accepted
    // event has come yet, the error must wait for one to show whose it is.
    watch.ticketId ??= acceptedTicketId
    acceptedTicketId = null
    if (errorTicketId && errorTicketId === watch.ticketId) failCurrentInspirationWatch()
  }

  // Tickets of another kind, and those without an id, give null and are ignored by both handlers.
  const ticketIdOf = ({ npcStimulusType, ticketId }: TicketEvent): string | null =>
    String(npcStimulusType ?? '').trim() === 'jianmian.inspiration'
      ? String(ticketId ?? '').trim() || null
      : null

  function onInspirationTicketAccepted(event: TicketEvent): void {
    const ticketId = ticketIdOf(event)
    if (!ticketId) return
    if (submitInFlight) {
      // The first accepted ticket wins here, whereas a later error replaces an earlier one.
      acceptedTicketId ??= ticketId
      return
    }
    const live = liveWatch()
    if (!live) return
    live.ticketId ??= ticketId
    // The error came first and was remembered; now that the ticket is known to be this one, the
    // request fails.
    if (errorTicketId === ticketId) failCurrentInspirationWatch()
  }

  function onInspirationTicketError(event: TicketEvent): void {
    const ticketId = ticketIdOf(event)
    if (!ticketId) return
    if (submitInFlight) {
      errorTicketId = ticketId
      return
    }
    const live = liveWatch()
    // With no id on the watch yet, the error may belong to another ticket, so it is only noted.
    // Without a live watch both tests fail, since undefined equals neither null nor a ticket id.
    if (live?.ticketId === null) errorTicketId = ticketId
    else if (live?.ticketId === ticketId) failCurrentInspirationWatch()
  }

  context.signal.on?.('evt.ticket.accepted', onInspirationTicketAccepted)
  context.signal.on?.('evt.ticket.error', onInspirationTicketError)

  function takeAck({ cached, suggestions = [], pending, factId }: SignalAck, sessionId: string): void {
    if (cached && suggestions.length === INSPIRATION_LINES) {
      clearInspirationWatch()
      // The round is noted with the lines, so that matchesLatestRound can later tell whether they
      // are out of date.
      const round = latestMeetRound(store.getState().messages)
      update({ status: 'ready', lines: suggestions, round, cached: true })
      return
    }
    // Nothing more will come for this request, so it is settled at once with the lines at hand.
    if (!pending) {
      clearInspirationWatch()
      settleInspirationAfterSubmit()
      return
    }
    const state = store.getState()
    showGenerating(matchesLatestRound(state) ? state.inspiration.lines : [])
    // The new watch begins without a ticket id; the next call may fill it from the stash and may
    // even fail it straight away.
    if (factId?.trim()) watch = { sessionId, epoch: (epoch += 1), ticketId: null }
    applyInspirationTicketStash()
  }

  async function requestInspiration(mode: 'open' | 'refresh' = 'open'): Promise<SignalAck> {
    const sessionId = requireSession(context)
    const fits = mode === 'open' && matchesLatestRound(store.getState())
    // A second request is answered as pending without being sent. It clears the lines if they no
    // longer fit; a refresh leaves the store as it is.
    if (submitInFlight) {
      if (mode === 'open' && !fits) showGenerating()
      return { ok: true, pending: true }
    }
    // Ids left from an earlier request must not be matched against this one.
    clearInspirationTicketStash()
    // A refresh never counts as fitting, so its old lines go at once. Lines that fit stay visible,
    // and a leftover 'generating' returns to 'ready'.
    if (!fits) showGenerating()
    else if (store.getState().inspiration.status === 'generating') update({ status: 'ready' })
    submitInFlight = true
    // The user may have moved to another meeting during the submit; its suggestions must not be
    // changed by this answer.
    const isShown = (): boolean => store.getState().sessionId === sessionId
    try {
      const ack = await submitMeetSignal(context, 'inspiration_request', { sessionId, mode }, newClientId())
      submitInFlight = false
      if (isShown()) takeAck(ack, sessionId)
      return ack
    } catch (error) {
      // The watch is dropped even if another meeting is shown by now; only the store update
      // depends on that.
      clearInspirationWatch()
      if (isShown()) settleInspirationAfterSubmit()
      throw error
    } finally {
      submitInFlight = false
    }
  }

  return { requestInspiration, onInspirationTicketAccepted, onInspirationTicketError }
}
