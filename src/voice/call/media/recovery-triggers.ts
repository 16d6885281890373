/*
 * Decides, for each sign of trouble with a live call's sound, whether to mend it now, note it for
 * later or end the call. Stream events come in through `listeners`, audio interruptions and taps
 * through the other two methods, and they share the flags in `call.state`. `mediaNeedsEnsure` is
 * the memory between them: it is set when mending has to wait or resuming failed, and a later
 * reconnect then asks for a full `mend` instead of just resuming listening.
 */
import { isTogetherModeActive } from '@/apps/chat/data/calls/together-mode'
import { trimmedText, type Dictionary } from '@/platform/read-values'
import { flushVoiceCallTelemetryNow } from '../../data/call-telemetry'
import { isRealtimeVoiceStreamAutoReopenAllowed } from '../bridge/app-phase'
import { errorText } from '../bridge/native-steps'
import type { RealtimeVoiceListeners } from '../bridge/voice-session-events'
import { logCallStep, sinceTogetherEnterMs } from '../call-steps'
import type { MediaRecovery } from './media-recovery'
import type { RecoverableCall } from './recoverable-call'

/** The phone recovers from these by itself. */
const PASSING_ERRORS = new Set(['capture_resume_timeout', 'capture_restart_failed'])

type RecoveryListeners = Pick<
  RealtimeVoiceListeners,
  'onWsReconnected' | 'onWsRebuildRequired' | 'onError' | 'onSessionEnded'
>

/** What makes a call mend its sound, and what makes it give up. */
export function createRecoveryTriggers(call: RecoverableCall, { mend }: Pick<MediaRecovery, 'mend'>) {
  const { state } = call
  // `mediaEnsureInFlight` keeps a second mend from starting beside one that is running.
  const canMend = () => !state.hangingUp && state.phase === 'live' && !state.mediaEnsureInFlight
  /** The sound is rebuilt when the call comes back to it. */
  const mustWait = () =>
    state.togetherOn ||
    state.togetherBusy ||
    state.backgroundPlaybackOnly ||
    !isRealtimeVoiceStreamAutoReopenAllowed()
  const situation = () => ({
    hasSession: state.session !== null,
    mediaEnsureInFlight: state.mediaEnsureInFlight,
  })

  async function resumeListening(): Promise<void> {
    try {
      await state.session?.resumeAsr()
    } catch (error) {
      // The stream is back but listening is not, so the next reconnect takes the route of a full
      // mend.
      state.mediaNeedsEnsure = true
      logCallStep('ws_reconnected.resume_fail', { err: errorText(error) }, 'warn')
    }
  }

  function endUnlessSuppressed(source: string, detail: Dictionary): void {
    if (call.isSuppressedSource(source)) call.ignoreDrop(source, detail)
    else void call.hangUpByUserText(source)
  }

  return {
    /** For the listeners of a session that this page has started; `isCurrent` ends with that start. */
    listeners: (isCurrent: () => boolean): RecoveryListeners => ({
      onWsReconnected() {
        // In together mode the reconnect is just noted; neither listening nor a rebuild may start
        // here.
        if (state.togetherOn) {
          state.mediaNeedsEnsure = true
          return
        }
        // Read before the lines below can set the flag, since its earlier value chooses between
        // mending and resuming.
        const { mediaNeedsEnsure } = state
        logCallStep('ws_reconnected', { ...situation(), mediaNeedsEnsure })
        if (!canMend()) return
        if (mustWait()) state.mediaNeedsEnsure = true
        else if (mediaNeedsEnsure) void mend('ws_reconnected')
        else void resumeListening()
      },
      onWsRebuildRequired(event) {
        if (!isCurrent()) return
        const reason = trimmedText(event.reason) || 'voice_ws_drop'
        // Set before anything is decided: if the call can neither wait nor mend at this moment,
        // the need is still on record.
        state.mediaNeedsEnsure = true
        const { togetherOn } = state
        logCallStep('ws_rebuild_required', { ...situation(), reason, togetherOn }, 'warn')
        // A drop during a wait is handed to `ignoreDrop` and doesn't end the call.
        if (mustWait()) call.ignoreDrop('voice_ws_rebuild_required', { reason })
        else if (canMend()) void mend('ws_rebuild_required')
      },
      onError(message, code) {
        if (!isCurrent()) return
        const { togetherOn, togetherBusy, sessionState, micOn, phase } = state
        const detail = { message, code, togetherOn, togetherBusy, sessionState, micOn, phase }
        const since = { sinceTogetherEnterMs: sinceTogetherEnterMs(state) }
        logCallStep('nativeError', { ...situation(), ...detail, ...since }, 'error')
        // Comes before the possible hang-up below, so the error is sent off while the call is
        // still there.
        flushVoiceCallTelemetryNow()
        // The two passing errors are logged and nothing more. Any other code becomes the source of
        // the hang-up, and an empty one counts as 'voice_ws_drop'; `isSuppressedSource` can still
        // hold it back.
        if (!PASSING_ERRORS.has(code)) endUnlessSuppressed(code || 'voice_ws_drop', { message })
      },
      onSessionEnded({ reason }) {
        if (!isCurrent()) return
        const { togetherOn, mediaEnsureInFlight } = state
        logCallStep('nativeSessionEnded', { reason, togetherOn, mediaEnsureInFlight })
        endUnlessSuppressed('voice_session_ended', { nativeReason: reason })
      },
    }),

    /** Something took the phone's sound away. */
    onMediaNeedsEnsure(reason: string): void {
      state.mediaNeedsEnsure = true
      logCallStep('voiceMediaNeedsEnsure', { reason }, 'warn')
      // Asks about together mode by call id as well, in addition to the flags that `mustWait`
      // reads.
      if (canMend() && !mustWait() && !isTogetherModeActive(state.voiceCallId))
        void mend('audio_interruption')
    },

    /** A tap on the line that offers it. */
    retryFromTip(): void {
      // Looser than `mustWait`: the user asked for it, so background playback and the rule for
      // automatic reopening don't hold it back.
      if (canMend() && !state.togetherOn && !state.togetherBusy) void mend('tip_retry')
    },
  }
}
