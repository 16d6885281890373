/*
 * Brings up a call whose session lives in the page, while the phone plays and records. `prepare`
 * creates the session, stores it in `state`, lets the call ring and then subscribes to the phone's
 * voice events; `open` connects the sound and tells the session that the phone is ready. The
 * `session` variable ties the three steps together, so `abandon` can end exactly the one that this
 * attempt made. The run is checked after waits, because a newer start or a hang-up may have come
 * in between.
 */
import { clearActiveVoiceCall } from '@/apps/chat/data/active-voice-call'
import { armVoiceCallOpeningHold } from '@/apps/chat/data/calls/opening-hold'
import type { Dictionary } from '@/platform/read-values'
import { resolveProductRealtimeVoiceBase } from '../../call/bridge/voice-address'
import { connectRealtimeVoiceSession } from '../../call/bridge/voice-connection'
import { listenRealtimeVoiceSession } from '../../call/bridge/voice-session-events'
import { logCallStep } from '../../call/call-steps'
import { phoneVoiceAdapter } from '../../call/session/phone-adapter'
import { VoiceCallSession } from '../../call/session/voice-call-session'
import { settleWithin } from '@/platform/within'
import { bindVoiceCallTelemetryIds } from '../../data/call-telemetry'
import type { CallParts } from '../call-parts'
import { letItRing, type MediaPath } from './media-path'
import { compensate } from './compensate'
import type { StartRun } from './start-run'

const END_MS = 2000
const REMOVE_MS = 1500

/** The page runs the call, and carries sound between the phone and the server. */
export function bringUpRelayedCall(call: CallParts, run: StartRun): MediaPath {
  const { state, talk, ending } = call
  const { voiceCallId, callOwnerToken, ttsVoiceId, peerName: displayName } = state
  let session: VoiceCallSession | null = null

  return {
    async prepare() {
      state.voiceBase = resolveProductRealtimeVoiceBase()
      session = new VoiceCallSession(talk.sessionHandlers(voiceCallId, callOwnerToken), state.voiceBase)
      session.bindNativeAdapter(phoneVoiceAdapter(callOwnerToken))
      const { media, sessionId, wsPath } = await session.create({ voiceCallId, ttsVoiceId, displayName })
      // The session arrived too late. It is dealt with before the check ends the start, and never
      // gets into `state`.
      if (!run.isCurrent()) {
        await compensate(call, voiceCallId, 'late_session_create')
        run.check()
      }
      state.session = session
      state.sampleRate = media.sampleRate
      bindVoiceCallTelemetryIds({ sessionId })
      logCallStep('session.create.ok', { sessionId, hasWsPath: Boolean(wsPath) })
      talk.publishActiveCall()
      await letItRing(call, run)
      const handle = await listenRealtimeVoiceSession(listeners(call, run))
      if (!run.isCurrent()) {
        await settleWithin(handle.remove(), REMOVE_MS)
        run.check()
      }
      ending.listenerHandle = handle
    },
    async open() {
      if (state.specialOpeningEnabled) armVoiceCallOpeningHold(voiceCallId, 'connect_ok')
      // Read here and not with the other details above, because `prepare` has replaced it with the
      // rate that the session was given.
      const { sampleRate } = state
      await connectRealtimeVoiceSession({ sampleRate, callOwnerToken, voiceCallId, ttsVoiceId, displayName })
      run.check()
      await session?.markNativeReady()
    },
    async abandon() {
      // A newer attempt may have put its own session into `state`; that one and its published call
      // must stay. This attempt's session is ended in either case.
      if (session && state.session === session) {
        state.session = null
        clearActiveVoiceCall(voiceCallId)
      }
      if (session) await settleWithin(session.end(), END_MS)
    },
  }
}

function listeners({ state, talk, recovery, triggers }: CallParts, run: StartRun) {
  const { voiceCallId, callOwnerToken } = state
  // Wider than `run.isCurrent`: it still holds while the same call is hanging up, so the end of a
  // playback reaches the session even then.
  const isOwn = () => state.voiceCallId === voiceCallId && state.callOwnerToken === callOwnerToken
  return {
    ...triggers.listeners(run.isCurrent),
    onVoiceJson(message: Dictionary) {
      // The acknowledgement is noted even when the run is over; the session gets the message just
      // while it is current.
      if (message.type === 'pcm_uplink_ack') recovery.noteUplinkAck()
      if (run.isCurrent()) state.session?.handleVoiceJson(message)
    },
    onPlaybackStarted(event: Dictionary) {
      if (!run.isCurrent()) return
      state.session?.handleNativePlaybackStarted(event)
      recovery.unheard.disarm()
    },
    onPlaybackEnded(event: Dictionary) {
      if (isOwn()) state.session?.handleNativePlaybackEnded(event)
    },
    onNativeDiag: (event: Dictionary) => recovery.unheard.nativeDiag(event),
    onPcmStats(stats: Dictionary) {
      recovery.notePcmStats(stats)
      if (run.isCurrent()) talk.logPcmStats(stats)
    },
  }
}
