/*
 * Switches the user's microphone and takes the switch back if that fails. The button changes
 * first; then the phone is muted or opened, and last the session's speech recognition follows, if
 * its media is usable. Taps are ignored while the call ends or together mode is on.
 */
import { setNativeVoiceCallMuted } from '../../call/bridge/native-owned-call'
import { errorText } from '../../call/bridge/native-steps'
import { setRealtimeVoiceMicMuted } from '../../call/bridge/voice-connection'
import { logCallStep } from '../../call/call-steps'
import type { CallParts } from '../call-parts'

/** The user's own switch for being heard. */
export function createMicrophone(call: CallParts) {
  const { state } = call
  let taps = 0

  async function apply(micOn: boolean): Promise<void> {
    await (state.nativeOwned ? setNativeVoiceCallMuted(!micOn) : setRealtimeVoiceMicMuted(!micOn))
    const { session } = state
    // While it still rings nobody could answer; the phone's own switch is enough then.
    if (!session?.isMediaUsable()) return
    if (micOn) call.idle.mark()
    await (micOn ? session.resumeAsr() : session.suspendAsr())
  }

  return async function toggleMicrophone(): Promise<void> {
    if (state.hangingUp || state.phase === 'ended' || state.togetherOn) return
    // During a billing halt listening is stopped once more, and `micOn` stays as it was.
    if (state.billingHalt) {
      call.halt.stopListening('mic_toggle_blocked')
      return logCallStep('mic.toggle.blocked_billing_halt', {}, 'warn')
    }
    taps += 1
    // Say off and then on are tapped quickly. If off fails late, `tap` is 1 and `taps` 2, so the
    // newer choice stands.
    const tap = taps
    const micOn = !state.micOn
    state.micOn = micOn
    try {
      await apply(micOn)
      logCallStep('mic.toggle', { micOn, asr: micOn ? 'resume' : 'suspend' })
    } catch (error) {
      // A later tap has superseded this one.
      if (tap === taps) state.micOn = !micOn
      logCallStep('mic.toggle.fail', { micOn, err: errorText(error) }, 'error')
    }
  }
}
