/*
 * Creates the record of one submitted signal and answers questions about it: whether it outlives a
 * disconnect, whether another envelope asks for the same, and which error its waiters get. The
 * record is changed in place while the signal is under way; its timers, `frameSent` and `waiters`
 * are shared state, not a snapshot.
 */
import { newClientId } from '@/platform/client-ids'
import type {
  SignalAck,
  SignalEnvelope,
  SignalError,
  SignalInterrupt,
  SignalMode,
  SignalSubmitOptions,
  StillWaitingInfo,
} from './signal-types'

const DEFAULT_ACK_TIMEOUT_MS = 25_000
export const LONGEST_WAIT_MS = 120_000

type Timer = ReturnType<typeof setTimeout>

export interface Waiter {
  resolve(ack: SignalAck): void
  reject(error: SignalError): void
}

/** One signal between its submission and its answer. */
export interface PendingSignal {
  /**
   * Made once and used for each sending, so an answer to an earlier sending still finds the
   * signal.
   */
  frameId: string
  envelope: SignalEnvelope
  mode: SignalMode
  frameSent: boolean
  ackTimeoutMs: number
  holdUntilAck: boolean
  onStillWaiting?: (info: StillWaitingInfo) => void
  interruptReason: SignalInterrupt | null
  ackTimeout?: Timer
  maxWaitTimeout?: Timer
  stillWaitingTimeout?: Timer
  waiters: Waiter[]
}

/**
 * An ack timeout that is not finite or not above 0 becomes 25,000 ms; others are rounded down and
 * capped, so 1500.7 gives 1500 and 500,000 gives 120,000. `onStillWaiting` is dropped unless the
 * signal is held.
 */
export function createPending(
  envelope: SignalEnvelope,
  options: SignalSubmitOptions,
  waiter: Waiter,
): PendingSignal {
  const { mode = 'interactive', ackTimeoutMs = 0, onStillWaiting } = options
  const holdUntilAck = options.holdUntilAck === true
  return {
    frameId: newClientId(),
    envelope,
    mode,
    frameSent: false,
    ackTimeoutMs:
      Number.isFinite(ackTimeoutMs) && ackTimeoutMs > 0
        ? Math.min(Math.floor(ackTimeoutMs), LONGEST_WAIT_MS)
        : DEFAULT_ACK_TIMEOUT_MS,
    holdUntilAck,
    onStillWaiting: holdUntilAck ? onStillWaiting : undefined,
    interruptReason: null,
    waiters: [waiter],
  }
}

/** Once sent, the server may have acted on it, so only its answer can end it. */
export function shouldHoldPendingOnDisconnect(pending: PendingSignal): boolean {
  return pending.mode === 'resilient' || pending.frameSent
}

/** Two envelopes with the same identity ask for the same thing. */
export function signalIdentity(envelope: SignalEnvelope): string {
  // `clientEventId`, `emittedAt` and `clientSurface` are left out, so a repeat with a later time
  // still matches. A blank id counts as a missing one. The payload is compared as JSON text, so
  // the order of its keys matters.
  const { appId, kind, payload, actingCharacterId, virtualAccountId, userId, deviceId } = envelope
  const id = (value: string | undefined) => value?.trim() || null
  return JSON.stringify([
    appId,
    kind,
    payload ?? {},
    id(actingCharacterId),
    id(virtualAccountId),
    userId,
    deviceId,
  ])
}

/**
 * Waiters of a held signal each get an error of their own that also says whether the frame went
 * out. The message is passed separately because spreading an Error copies only its enumerable
 * fields, such as `code`.
 */
export function errorForWaiter(pending: PendingSignal, error: SignalError): SignalError {
  if (!pending.holdUntilAck) return error
  return Object.assign(new Error(error.message), { ...error, frameSent: pending.frameSent })
}
