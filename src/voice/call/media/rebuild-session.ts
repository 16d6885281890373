/*
 * Replaces a call's voice session in a fixed order: park the old one, create and connect the new
 * one, check that the microphone gets through, then publish it. `isWanted` is asked again after
 * the slow steps, and a no is thrown as `Abandoned`, so that giving up and failing share one
 * cleanup in the catch block. The new session enters the call's state in `publish`, after the
 * checks have passed; until then a failed attempt has just its own session to drop.
 */
import {
  detachActiveVoiceCallSession,
  replaceActiveVoiceCallSession,
} from '@/apps/chat/data/active-voice-call'
import { bindVoiceCallTelemetryIds } from '../../data/call-telemetry'
import { errorText } from '../bridge/native-steps'
import { connectRealtimeVoiceSession, setRealtimeVoiceMicMuted } from '../bridge/voice-connection'
import { phoneVoiceAdapter } from '../session/phone-adapter'
import { VoiceCallSession } from '../session/voice-call-session'
import { dropCallSession, parkCallSession } from './call-sessions'
import type { RecoverableCall } from './recoverable-call'
import type { UplinkProbe } from './uplink-probe'

export type RebuildResult = 'ok' | 'fail' | 'aborted' | 'busy'

/** Names when it was that the call no longer wanted its new session. */
class Abandoned extends Error {}

const ignore = () => undefined

/** Silences the old session and puts a new one in its place, under the same owner of the same call. */
export async function rebuildSession(
  call: RecoverableCall,
  probe: UplinkProbe,
  isWanted: () => boolean,
  reason: string,
): Promise<RebuildResult> {
  const { state, logTogether } = call
  const { callOwnerToken, voiceCallId, ttsVoiceId, peerName: displayName } = state
  // Leaves `mediaNeedsEnsure` set, so that a later trigger knows the sound still has to be
  // rebuilt. The `aborted` results don't pass through here.
  const fail = (detail: object): RebuildResult => {
    state.mediaNeedsEnsure = true
    logTogether('together.exit.ensure.fail', { reason, path: 'rebuild', ...detail }, 'error')
    return 'fail'
  }
  const goOn = (stage: string) => {
    if (!isWanted()) throw new Abandoned(`aborted_${stage}`)
  }

  logTogether('together.exit.ensure.begin', { reason, path: 'rebuild' })
  if (state.session) {
    const old = state.session
    try {
      await parkCallSession(old, callOwnerToken)
    } catch (error) {
      // The old session stays in `state` when it could not be parked, and no second one is opened
      // beside it.
      return fail({ err: errorText(error), phase: 'park_old' })
    }
    // The state may have changed during the await, so a session that is no longer the parked one
    // is left alone.
    if (state.session === old) state.session = null
    detachActiveVoiceCallSession(voiceCallId)
  }
  if (!isWanted()) return 'aborted'

  let session: VoiceCallSession | null = null
  try {
    session = new VoiceCallSession(call.sessionHandlers(voiceCallId, callOwnerToken), state.voiceBase)
    session.bindNativeAdapter(phoneVoiceAdapter(callOwnerToken))
    const { media } = await session.create({ voiceCallId, ttsVoiceId, displayName })
    goOn('after_create')
    const { sampleRate } = media
    // Taken before connecting, so an acknowledgement that arrives while the connection is still
    // being made counts, and one from the old session's time doesn't.
    const connectedSince = Date.now()
    await connectRealtimeVoiceSession({ sampleRate, callOwnerToken, voiceCallId, ttsVoiceId, displayName })
    goOn('after_connect')
    await session.markNativeReady()
    // Neither a failed mute nor a failed route stops the rebuild; the call goes on with the new
    // session.
    await setRealtimeVoiceMicMuted(!state.micOn).catch(ignore)
    await call.applyMicAndRoute().catch(ignore)
    goOn('after_bind')
    // With the microphone off there is no sound to wait for. 'skipped' is truthy, so it passes the
    // check below and shows up as such in the log.
    const uplinkProbed = state.micOn ? await probe.wait(connectedSince) : 'skipped'
    goOn('during_probe')
    if (!uplinkProbed) {
      const { sessionId } = session
      await dropCallSession(state, session, `${reason}:uplink_probe_timeout`)
      return fail({ err: 'media_uplink_probe_timeout', sessionId })
    }
    publish(call, session, sampleRate)
    logTogether('together.exit.ensure.ok', {
      reason,
      path: 'rebuild',
      sessionId: session.sessionId,
      sampleRate,
      uplinkProbed,
    })
    return 'ok'
  } catch (error) {
    probe.settle(false)
    const isAbandoned = error instanceof Abandoned
    // True if something threw after `publish` had set the session; the state and the app-wide
    // entry must let go of it before it is dropped.
    if (session && state.session === session) {
      state.session = null
      detachActiveVoiceCallSession(voiceCallId)
    }
    // An abandoned attempt names its stage: with reason 'tip_retry', stopping after the connect
    // gives 'tip_retry:aborted_after_connect'.
    const stage = isAbandoned ? error.message : 'ensure_catch'
    if (session) await dropCallSession(state, session, `${reason}:${stage}`)
    // An error that comes when the call no longer wants the session counts as aborted too, so it
    // isn't logged as a failure.
    return isAbandoned || !isWanted() ? 'aborted' : fail({ err: errorText(error) })
  }
}

function publish(call: RecoverableCall, session: VoiceCallSession, sampleRate: number): void {
  const { state } = call
  state.session = session
  state.sampleRate = sampleRate
  // What the old session told last no longer holds: the new one began with listening.
  state.sessionState = 'listening'
  // `publishActiveCall` works with the state's session, so `state.session` has to be set before
  // this line.
  if (!replaceActiveVoiceCallSession(session)) call.publishActiveCall()
  bindVoiceCallTelemetryIds({ sessionId: session.sessionId })
  state.mediaNeedsEnsure = false
}
