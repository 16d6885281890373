/*
 * Tells the server that the call is answered and returns the start time and deadline it gives.
 * connectCall() makes up to two attempts, and race() sets each one against a timeout. On final
 * failure it sets the error text, begins the hang-up and returns null; an outdated run leaves by
 * an exception instead. An answer that arrives after the run has been replaced is undone on the
 * server.
 */
import { voiceCallEventId } from '@/apps/chat/data/calls/voice-call-ids'
import { VOICE_CALL_CONNECT_RACE_TIMEOUT_MS } from '@/apps/chat/data/voice-call-settings'
import { codedError } from '@/core/gateway/coded-error'
import type { SignalAck } from '@/core/gateway/signal-types'
import { errorText } from '../../call/bridge/native-steps'
import { callContext, logCallStep } from '../../call/call-steps'
import type { CallParts } from '../call-parts'
import { callErrorText } from '../call-error-text'
import { compensate } from './compensate'
import type { StartRun } from './start-run'

export interface ConnectedCall {
  fromMs: number
  durationDeadlineAt: string
}

const ATTEMPTS = 2
const TIMEOUT = 'connect_timeout'
const HEARTBEAT_MS = 1000

/** Tells the server that the call is answered. Null when it didn't agree, and the call has ended. */
export async function connectCall(call: CallParts, run: StartRun): Promise<ConnectedCall | null> {
  const { state, clock } = call
  const log: typeof logCallStep = (step, detail, severity) =>
    logCallStep(`connect.${step}`, { ...callContext(state), ...detail }, severity)

  // The loop has no limit of its own; it ends because the catch block continues only while attempt
  // is below ATTEMPTS.
  for (let attempt = 1; ; attempt += 1) {
    log('attempt', { attempt, wantSpecialOpening: state.specialOpeningEnabled })
    run.check()
    try {
      const ack = await race(call, run, log)
      run.check()
      state.connectInFlight = false
      // A missing time parses to NaN, and the current time is used instead.
      const connectedAt = Date.parse(ack.connectedAt ?? '')
      const { durationDeadlineAt = '' } = ack
      clock.readDeadline(ack)
      log('ok', { durationDeadlineAt })
      return { fromMs: Number.isNaN(connectedAt) ? Date.now() : connectedAt, durationDeadlineAt }
    } catch (error) {
      // Repeated here because the check inside the try also lands in this block. An outdated run
      // throws again and is not counted as a failed attempt.
      run.check()
      const isLate = errorText(error).includes(TIMEOUT)
      log(isLate ? 'timeout' : 'fail', { attempt, err: errorText(error) }, 'error')
      // A timeout is not tried again, as the request may still be answered. Another error on
      // attempt 1 leads to attempt 2, and an error there ends the call.
      if (!isLate && attempt < ATTEMPTS) continue
      state.errorText = isLate ? '接通超时' : callErrorText(error)
      void call.ending.hangUp('cancelled', isLate ? TIMEOUT : 'connect_fail')
      return null
    }
  }
}

/** The answer, unless it comes too late; then the call is undone when it does come. */
async function race(call: CallParts, run: StartRun, log: typeof logCallStep): Promise<SignalAck> {
  const { state, chat, peer } = call
  const { conversationLocalId, voiceCallId, specialOpeningEnabled } = state
  const context = peer.context()
  if (!context) throw codedError('dm_context_missing')
  const began = Date.now()
  const elapsed = () => ({ elapsedMs: Date.now() - began })
  state.connectInFlight = true
  log('race_enter')
  // Built from the call id without a counter, so a second attempt for the same call passes the
  // same inputs.
  const eventId = voiceCallEventId('connect', voiceCallId)
  const answer = chat.connectVoiceCall(conversationLocalId, voiceCallId, context, eventId, {
    specialOpeningEnabled,
  })
  // Attached to the request itself and not to the race, so these still run when the timeout has
  // won.
  answer.then(
    () => {
      log('race_submit_ok', elapsed())
      if (!run.isCurrent()) void compensate(call, voiceCallId, 'late_connect_ack', false)
    },
    (error: unknown) => log('race_submit_fail', { ...elapsed(), err: errorText(error) }, 'warn'),
  )
  let hbN = 0
  // Logs once a second while waiting, which shows in the log how long an unanswered request has
  // been pending.
  const heartbeat = setInterval(() => log('race_hb', { hbN: ++hbN, ...elapsed() }, 'warn'), HEARTBEAT_MS)
  let timer: ReturnType<typeof setTimeout> | undefined
  const tooLate = new Promise<never>((_resolve, reject) => {
    timer = setTimeout(() => {
      log('race_timer_fire', elapsed(), 'warn')
      reject(codedError(TIMEOUT))
    }, VOICE_CALL_CONNECT_RACE_TIMEOUT_MS)
  })
  log('race_armed')
  try {
    const ack = await Promise.race([answer, tooLate])
    log('race_won_ack', elapsed())
    return ack
  } catch (error) {
    log('race_won_err', { ...elapsed(), err: errorText(error) }, 'warn')
    throw error
  } finally {
    // Both timers are cleared whichever side wins; otherwise the heartbeat would go on logging and
    // the timeout would still fire after an answer.
    clearInterval(heartbeat)
    clearTimeout(timer)
    log('race_leave', elapsed())
  }
}
