/*
 * Tracks submitted signals until each is acknowledged, refused or given up. `submitSignal` records
 * a signal and tries to send it; answers come in by `takeAnswer`, or by `finishPendingSignal` when
 * they took another way. A lost connection is told by `handleRecoverableDisconnect`, a new one by
 * `schedulePendingSignalResubmit`. Every ending goes through `removePending`, which clears the
 * timers and both maps before the waiters hear of it.
 */
import type { GatewayFrame, GatewayState } from './gateway-transport'
import {
  createPending,
  errorForWaiter,
  LONGEST_WAIT_MS,
  shouldHoldPendingOnDisconnect,
  signalIdentity,
  type PendingSignal,
} from './pending-signal'
import { buildAckFromMessage, refusalOf } from './signal-answer'
import type {
  SignalAck,
  SignalEnvelope,
  SignalError,
  SignalInterrupt,
  SignalSubmitOptions,
} from './signal-types'

const STILL_WAITING_MS = 25_000
const RESUBMIT_PAUSE_MS = 120

/** What the table needs of the connection under it. */
export interface SignalLink {
  readonly state: GatewayState
  readonly reconnectAttempt: number
  /**
   * False means that the frame didn't go out; the signal is then held or rejected.
   */
  sendJsonFrame(frame: GatewayFrame): boolean
  wake(): void
}

/** The signals that wait for their answer, in the order in which they were submitted. */
export class PendingSignals {
  private readonly pendingAcks = new Map<string, PendingSignal>()
  /**
   * From the trimmed client event id to the frame id. Signals with a blank id are not entered, so
   * two of them are never taken for the same one.
   */
  private readonly clientEventIdToWsId = new Map<string, string>()
  private resubmitTimer: ReturnType<typeof setTimeout> | undefined

  constructor(private readonly link: SignalLink) {}

  submitSignal(envelope: SignalEnvelope, options: SignalSubmitOptions = {}): Promise<SignalAck> {
    return new Promise((resolve, reject) => {
      const waiter = { resolve, reject }
      const earlier = this.byClientEventId(envelope.clientEventId)
      if (earlier) {
        // A repeat only adds its waiter; its own options are not used, and no second frame is
        // sent.
        if (signalIdentity(earlier.envelope) === signalIdentity(envelope)) earlier.waiters.push(waiter)
        else reject(new Error('signal_submit_client_event_id_conflict'))
        return
      }
      const pending = createPending(envelope, options, waiter)
      const clientEventId = envelope.clientEventId.trim()
      if (clientEventId) this.clientEventIdToWsId.set(clientEventId, pending.frameId)
      // Recording and arming come before sending, because the send may reject at once. Removal
      // then finds the entry and its timers; in the other order they would be left behind.
      this.pendingAcks.set(pending.frameId, pending)
      if (pending.holdUntilAck) this.armStillWaiting(pending)
      else this.startMaxWaitTimeout(pending)
      this.trySendPendingSignal(pending)
    })
  }

  /** Settles a signal whose answer came by another way. */
  finishPendingSignal(clientEventId: string, result: SignalAck): void {
    const pending = this.byClientEventId(clientEventId)
    if (pending) this.settlePending(pending, result)
  }

  resendHeldSignal(clientEventId: string): boolean {
    const pending = this.byClientEventId(clientEventId)
    // False for an unknown signal as well as for one that isn't held.
    if (!pending?.holdUntilAck) return false
    this.armStillWaiting(pending)
    this.trySendPendingSignal(pending)
    return true
  }

  /** Takes the frame when it answers one of the signals. */
  takeAnswer(frame: GatewayFrame): boolean {
    const pending = typeof frame.id === 'string' ? this.pendingAcks.get(frame.id) : undefined
    if (!pending) return false
    if (frame.type === 'ack') this.settlePending(pending, buildAckFromMessage(frame))
    else this.rejectPending(pending, refusalOf(frame))
    return true
  }

  /**
   * Signals not yet sent fail here unless they are resilient; the others wait for the resubmit.
   * Rejecting deletes from the map during the loop, which a Map's iteration allows.
   */
  handleRecoverableDisconnect(reason: SignalInterrupt | null): void {
    for (const pending of this.pendingAcks.values()) {
      clearTimeout(pending.ackTimeout)
      // The first reason stays, even when further disconnects follow.
      if (pending.holdUntilAck) pending.interruptReason ??= reason
      if (!shouldHoldPendingOnDisconnect(pending)) {
        this.rejectPending(pending, new Error('ws_connection_closed'))
      }
    }
  }

  /** Sends what survived once more, spread out so that a fresh connection isn't flooded. */
  schedulePendingSignalResubmit(): void {
    this.cancelResubmit()
    // A snapshot: signals submitted later are sent by `submitSignal` itself and must not go out
    // twice.
    const waiting = [...this.pendingAcks.values()]
    const sendNext = () => {
      // Skips those that ended since the snapshot. With c, d and e left and c answered, `next` is
      // 1, so c and d leave the list and d is sent.
      const next = waiting.findIndex(({ frameId }) => this.pendingAcks.has(frameId))
      const pending = waiting[next]
      if (!pending || this.link.state !== 'connected') return
      waiting.splice(0, next + 1)
      // Armed before the send, so that a cancel set off by the send still reaches this timer.
      this.resubmitTimer = setTimeout(sendNext, RESUBMIT_PAUSE_MS)
      this.trySendPendingSignal(pending)
    }
    sendNext()
  }

  cancelResubmit(): void {
    clearTimeout(this.resubmitTimer)
  }

  rejectAllPending(error: SignalError): void {
    for (const pending of this.pendingAcks.values()) this.rejectPending(pending, error)
  }

  private byClientEventId(clientEventId: string): PendingSignal | undefined {
    const frameId = this.clientEventIdToWsId.get(clientEventId.trim())
    return frameId === undefined ? undefined : this.pendingAcks.get(frameId)
  }

  private trySendPendingSignal(pending: PendingSignal): void {
    if (this.link.state !== 'connected') return this.holdOrReject(pending, 'ws_not_connected')
    const { frameId, envelope } = pending
    const sent = this.link.sendJsonFrame({ type: 'signal.submit', id: frameId, envelope })
    if (!sent) return this.holdOrReject(pending, 'ws_send_failed')
    // Never set back: from now on the signal outlives a disconnect in any mode.
    pending.frameSent = true
    this.startAckTimeout(pending)
  }

  private holdOrReject(pending: PendingSignal, code: string): void {
    // A signal that went out once is held even when this sending fails, since the server may know
    // of it. Its ack timeout starts anew with the next successful send.
    if (!shouldHoldPendingOnDisconnect(pending)) return this.rejectPending(pending, new Error(code))
    clearTimeout(pending.ackTimeout)
    this.link.wake()
  }

  /**
   * Starts anew with each sending, so it measures from the latest frame.
   */
  private startAckTimeout(pending: PendingSignal): void {
    clearTimeout(pending.ackTimeout)
    if (pending.holdUntilAck) return
    pending.ackTimeout = setTimeout(
      () => this.rejectPending(pending, new Error('signal_submit_timeout')),
      pending.ackTimeoutMs,
    )
  }

  /**
   * Runs from the submission and is restarted by nothing, so disconnects and resends don't
   * lengthen it.
   */
  private startMaxWaitTimeout(pending: PendingSignal): void {
    pending.maxWaitTimeout = setTimeout(
      () => this.rejectPending(pending, new Error('signal_submit_max_wait')),
      LONGEST_WAIT_MS,
    )
  }

  /**
   * One report for each arming: the timer doesn't repeat itself, and only `resendHeldSignal` arms
   * it again. A callback that throws is logged and leaves the signal waiting.
   */
  private armStillWaiting(pending: PendingSignal): void {
    clearTimeout(pending.stillWaitingTimeout)
    pending.stillWaitingTimeout = setTimeout(() => {
      try {
        pending.onStillWaiting?.({
          clientEventId: pending.envelope.clientEventId,
          wsState: this.link.state,
          frameSent: pending.frameSent,
          reconnectAttempt: this.link.reconnectAttempt,
          interrupt: pending.interruptReason,
        })
      } catch (error) {
        console.error('[cw-gateway] A still-waiting callback failed', error)
      }
    }, STILL_WAITING_MS)
  }

  /** False when the signal had already ended. */
  private removePending(pending: PendingSignal): boolean {
    clearTimeout(pending.ackTimeout)
    clearTimeout(pending.maxWaitTimeout)
    clearTimeout(pending.stillWaitingTimeout)
    const clientEventId = pending.envelope.clientEventId.trim()
    // Clears the id only while it still points to this signal.
    if (this.clientEventIdToWsId.get(clientEventId) === pending.frameId) {
      this.clientEventIdToWsId.delete(clientEventId)
    }
    return this.pendingAcks.delete(pending.frameId)
  }

  private settlePending(pending: PendingSignal, ack: SignalAck): void {
    // Only the first ending finds the entry, so a late answer or timeout does nothing.
    if (this.removePending(pending)) pending.waiters.forEach((waiter) => waiter.resolve(ack))
  }

  private rejectPending(pending: PendingSignal, error: SignalError): void {
    if (!this.removePending(pending)) return
    pending.waiters.forEach((waiter) => waiter.reject(errorForWaiter(pending, error)))
  }
}
