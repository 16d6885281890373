/*
 * Tracks silence in a live call through one timestamp, which mark() moves forward. A check every 5
 * seconds resets it while the watch is paused or the session is speaking or thinking; otherwise a
 * minute of silence asks the server for a word from the character, and two minutes hang up.
 * Nothing is checked until start() sets the timer, and stop() clears it.
 */
import { voiceCallEventId } from '@/apps/chat/data/calls/voice-call-ids'
import { shouldRunIdleWatchdog } from '../../call/bridge/call-policies'
import { errorText } from '../../call/bridge/native-steps'
import { logCallStep } from '../../call/call-steps'
import type { CallParts } from '../call-parts'

const CHECK_MS = 5000
const ENDORSE_AFTER_MS = 60_000
const HANG_UP_AFTER_MS = 120_000

/** Has the character break a silence, and ends a call that stays silent. */
export function createIdleWatch(call: CallParts) {
  const { state, chat, tip } = call
  let lastActivityAt = 0
  let isEndorsing = false
  let endorseSeq = 0
  let timer: ReturnType<typeof setInterval> | undefined

  const mark = (): void => void (lastActivityAt = Date.now())

  const isPaused = () =>
    state.hangingUp ||
    state.phase !== 'live' ||
    state.billingHalt ||
    !shouldRunIdleWatchdog({
      together: state.togetherOn,
      backgroundPlaybackOnly: state.backgroundPlaybackOnly,
    }) ||
    state.mediaEnsureInFlight ||
    state.mediaNeedsEnsure ||
    tip.shown.isAction

  function check(): void {
    // A call whose sound has just been mended is not ended for the silence before.
    if (isPaused()) return mark()
    if (state.sessionState === 'speaking' || state.sessionState === 'thinking') return mark()
    const idleMs = Date.now() - lastActivityAt
    // The longer limit is tested first, since 120 seconds would also pass the shorter test. With
    // the microphone off, endorse() returns without marking, so silence runs on from 60 seconds to
    // this limit.
    if (idleMs >= HANG_UP_AFTER_MS) void call.ending.hangUp('completed', 'idle_no_asr_tts')
    else if (idleMs >= ENDORSE_AFTER_MS) void endorse()
  }

  async function endorse(): Promise<void> {
    const { conversationLocalId, voiceCallId, micOn } = state
    if (isEndorsing || !micOn) return
    isEndorsing = true
    // Makes the event id of this request differ from earlier ones since start().
    endorseSeq += 1
    state.specialTicketPending = true
    // Restarts the count at once, so that time spent waiting for the request is not measured from
    // the old silence.
    mark()
    logCallStep('idle.endorse.trigger', { voiceCallId, endorseSeq })
    const clientEventId = voiceCallEventId('endorse', voiceCallId, String(endorseSeq))
    try {
      await chat.endorseVoiceCall(conversationLocalId, voiceCallId, { clientEventId })
      mark()
      logCallStep('idle.endorse.ok', { voiceCallId })
    } catch (error) {
      call.talk.clearPendingTicket('endorse_fail')
      logCallStep('idle.endorse.fail', { voiceCallId, err: errorText(error) }, 'warn')
    } finally {
      isEndorsing = false
    }
  }

  return {
    /** Somebody does something in the call. */
    mark,
    start(): void {
      isEndorsing = false
      endorseSeq = 0
      mark()
      // A second start() replaces the timer instead of leaving two running.
      clearInterval(timer)
      timer = setInterval(check, CHECK_MS)
    },
    stop: (): void => clearInterval(timer),
  }
}

export type IdleWatch = ReturnType<typeof createIdleWatch>
