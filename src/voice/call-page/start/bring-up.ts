/*
 * Takes a placed call from ringing to live. It prepares the native or the relayed path, has the
 * server connect the call, stops the ringback, opens the voice path, applies microphone and route,
 * and then goes live. The run is checked between these steps, so a start that has been replaced
 * stops and lands in the catch block.
 */
import { errorText } from '../../call/bridge/native-steps'
import { callContext, logCallStep } from '../../call/call-steps'
import type { CallParts } from '../call-parts'
import { callErrorText } from '../call-error-text'
import { connectCall } from './connect-call'
import { bringUpPhoneCall } from './phone-call'
import { bringUpRelayedCall } from './relayed-call'
import type { StartRun } from './start-run'

interface Ringing {
  stopRingback(preserveCapture: boolean): Promise<void>
  endForMicrophone(source: string): void
  isMicrophoneDenied(error: unknown): boolean
}

export async function bringUp(call: CallParts, run: StartRun, ringing: Ringing): Promise<void> {
  const { state, output, ending } = call
  const path = state.nativeOwned ? bringUpPhoneCall(call, run) : bringUpRelayedCall(call, run)
  try {
    await path.prepare()
    const { ringStartedAtMs: ringAnchorMs, specialOpeningEnabled: wantSpecialOpening } = state
    // Without an anchor the age stays 0 instead of counting from the epoch.
    const ring = { ringAnchorMs, ringAgeMs: ringAnchorMs && Date.now() - ringAnchorMs }
    const sessionStarted = state.session !== null
    logCallStep('connect.section_enter', {
      ...callContext(state),
      ...ring,
      wantSpecialOpening,
      sessionStarted,
    })
    const connected = await connectCall(call, run)
    // connectCall() has already set the error text and begun the hang-up.
    if (!connected) return
    run.check()
    // Passes true to preserve the capture, as the microphone is still needed by the call that
    // opens next.
    await ringing.stopRingback(true)
    run.check()
    await path.open(connected)
    run.check()
    await output.applyMicAndRoute()
    run.check()
    goLive(call, connected.fromMs)
  } catch (error) {
    const err = errorText(error)
    // Tested before the other cases: an outdated run abandons its own path but must not write an
    // error or hang up, since the state may serve a newer run.
    if (!run.isCurrent()) {
      logCallStep('sessionConnect.aborted', { err }, 'warn')
      await path.abandon()
    } else if (ringing.isMicrophoneDenied(error)) {
      ringing.endForMicrophone('session_connect_mic_denied')
    } else {
      logCallStep('sessionConnect.fail', { err }, 'error')
      state.errorText = callErrorText(error)
      void ending.hangUp('cancelled', 'session_connect_fail')
    }
  }
}

function goLive({ state, sounds, recording, talk, clock }: CallParts, fromMs: number): void {
  void sounds.play('connected')
  state.phase = 'live'
  recording.wentLive()
  talk.shareSubtitles()
  // Counts from the connect time that the server reported, if it could be read, so the time spent
  // opening the voice path is included.
  clock.start(fromMs)
  const { nativeOwned, session, micOn, route, zhSubtitleOn } = state
  const speakerOn = route.mode === 'speaker'
  logCallStep('live', { nativeOwned, sessionId: session?.sessionId, micOn, speakerOn, zhSubtitleOn })
}
