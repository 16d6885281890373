/*
 * Keeps the times of a call: the duration on show, the paid minutes and the deadline set by the
 * server. A tick each second, begun when the call goes live, checks the deadline, updates the
 * duration and submits a minute once it is full. Two stopwatches hold billable time and time away,
 * and other parts open, close or freeze them as the call changes. A deadline that is reached goes
 * to the hang-up, and an answer that reports a billing halt goes to the halt.
 */
import { shallowReactive } from 'vue'
import { voiceCallEventId } from '@/apps/chat/data/calls/voice-call-ids'
import { formatCallDuration } from '@/apps/chat/data/rules/call-duration'
import type { SignalAck } from '@/core/gateway/signal-types'
import { getClientDialog, type ClientDialog } from '@/store/data/client-dialogs'
import { isDurationDeadlineReached } from '../../call/bridge/call-policies'
import { errorText } from '../../call/bridge/native-steps'
import { logCallStep } from '../../call/call-steps'
import type { CallParts } from '../call-parts'
import { Stopwatch } from './stopwatch'

const TICK_MS = 1000
const MINUTE_MS = 60_000

/** How long the call lasts, what of it is paid for, and when it must end. */
export function createCallClock(call: CallParts) {
  const { state, chat } = call
  const shown = shallowReactive({
    duration: '',
    /** The call runs on bought talk time. */
    hasDeadline: false,
  })
  const billable = new Stopwatch()
  /** With the app in the background time is neither shown nor paid. */
  const away = new Stopwatch()
  // Stays null until start, and is not cleared when the clock stops, so hasStarted still holds
  // true during the hang-up.
  let liveSince: number | null = null
  let deadlineAtMs: number | null = null
  let exhausted: ClientDialog | null = null
  let dialogFetches = 0
  let paidMinute = 0
  let timer: ReturnType<typeof setInterval> | undefined

  const isOver = () => state.hangingUp || state.phase === 'ended'
  const isBillable = () =>
    !state.hangingUp && state.phase === 'live' && !state.billingHalt && !state.togetherOn

  function tick(): void {
    // A halt leaves the last duration standing.
    if (liveSince === null || state.billingHalt) return
    if (isOver()) return stop()
    const { togetherOn: together, backgroundPlaybackOnly } = state
    const context = { deadlineAtMs, together, backgroundPlaybackOnly }
    if (!state.nativeOwned && isDurationDeadlineReached(context)) {
      return void call.ending.hangUp('completed', 'duration_deadline')
    }
    // Live for 90 s with 30 s away, the formatter gets 60,000 ms.
    shown.duration = formatCallDuration(Date.now() - liveSince - away.elapsed)
    // Only full minutes count: 125,000 ms of billable time gives boundary 2.
    if (!state.nativeOwned && isBillable()) payMinute(Math.floor(billable.elapsed / MINUTE_MS))
  }

  function payMinute(boundary: number): void {
    if (boundary <= paidMinute) return
    // Raised before the answer, or each tick would submit the same minute again while the request
    // is under way.
    paidMinute = boundary
    const { conversationLocalId, voiceCallId } = state
    const eventId = voiceCallEventId('keepalive_minute', voiceCallId, String(boundary))
    chat.submitVoiceCallKeepaliveMinute(conversationLocalId, voiceCallId, boundary, eventId).then(
      ({ billingHalt }) => billingHalt === true && call.halt.begin('ack'),
      (error: unknown) => {
        logCallStep('keepalive.submit.fail', { err: errorText(error), boundary }, 'warn')
        // The next tick tries again.
        if (paidMinute === boundary) paidMinute -= 1
      },
    )
  }

  function stop(): void {
    clearInterval(timer)
    call.idle.stop()
  }

  function setDeadline(at: number | null): void {
    deadlineAtMs = at
    // The dialog is fetched for the first deadline only; later ones just move the time. Null
    // clears the time but leaves hasDeadline as it is.
    if (at === null || shown.hasDeadline) return
    shown.hasDeadline = true
    dialogFetches += 1
    const fetched = dialogFetches
    getClientDialog('voice_call.duration_exhausted').then(
      (dialog) => {
        // Drops an answer that a reset or a newer fetch has overtaken.
        if (fetched === dialogFetches) exhausted = dialog
      },
      // The usual words will do.
      () => undefined,
    )
  }

  return {
    shown,
    hasStarted: (): boolean => liveSince !== null,
    start(fromMs: number): void {
      // A connection that arrives late must not set a finished call going again.
      if (isOver() || state.endedMainChain) return
      liveSince = fromMs
      billable.reset()
      billable.start()
      away.reset()
      paidMinute = 0
      state.billingHalt = false
      clearInterval(timer)
      timer = setInterval(tick, TICK_MS)
      if (!state.nativeOwned) call.idle.start()
      // Shows the duration at once instead of after the first second.
      tick()
    },
    stop,

    /** Talk is paid for again, where it may be. */
    openBillable(): void {
      if (isBillable()) billable.start()
    },
    closeBillable: (): void => billable.stop(),
    freeze(): void {
      away.start()
      billable.stop()
      // The old deadline doesn't count during or after the time away; setDeadline or a new answer
      // has to supply one.
      deadlineAtMs = null
    },
    unfreeze(): void {
      away.stop()
      if (isBillable()) billable.start()
      deadlineAtMs = null
    },

    deadline: (): number | null => deadlineAtMs,
    setDeadline,
    /** Any answer may say when the talk time will be over; '' says that it won't. */
    readDeadline({ durationDeadlineAt }: Pick<SignalAck, 'durationDeadlineAt'>): void {
      if (typeof durationDeadlineAt !== 'string') return
      const at = Date.parse(durationDeadlineAt)
      // Text that can't be read as a date clears the deadline, whereas a missing field returns
      // above and keeps it.
      setDeadline(Number.isNaN(at) ? null : at)
    },
    resetDeadline(): void {
      // Makes a fetch still under way stale, so it can't bring a dialog back after the reset.
      dialogFetches += 1
      exhausted = null
      deadlineAtMs = null
      shown.hasDeadline = false
    },
    exhaustedDialog: (): ClientDialog | null => exhausted,
  }
}

export type CallClock = ReturnType<typeof createCallClock>
