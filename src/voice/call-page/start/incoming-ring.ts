import { logCallStep } from '../../call/call-steps'
import { errorText } from '../../call/bridge/native-steps'
import { bindVoiceCallTelemetryIds } from '../../data/call-telemetry'
import {
  clearRingingCall,
  isRingingCall,
  markRingingCallOnPage,
  setRingingCall,
} from '../../data/incoming-ring'
import { startRingback, stopRingback } from '../../data/ringback'
import type { CallParts } from '../call-parts'
import type { StartRun } from './start-run'

/** Rings until the user answers, if the character is still there. */
export async function ringIncoming(call: CallParts, run: StartRun): Promise<void> {
  const { state, peer, talk } = call
  const { voiceCallId } = state
  if (!voiceCallId) {
    state.errorText = '来电缺少通话参数'
    return
  }
  if (!isRingingCall(voiceCallId) && !(await stillRings(call))) {
    if (run.isCurrent()) endStaleCall(call, 'not_ringing')
    return
  }
  run.check()
  state.phase = 'ringing'
  bindVoiceCallTelemetryIds({ voiceCallId })
  // A page that was loaded anew has to learn as well when the character gives up.
  const { conversationLocalId, peerCharacterId } = state
  setRingingCall({ voiceCallId, conversationLocalId, peerCharacterId })
  startRingback()
  markRingingCallOnPage(voiceCallId)
  talk.publishActiveCall()
  logCallStep('incoming.ringing', { voiceCallId })
  await peer.load(run.isCurrent)
}

/** Without an answer the call is believed. */
async function stillRings({ state: { voiceCallId }, chat }: CallParts): Promise<boolean> {
  try {
    return (await chat.fetchVoiceCallIncomingStatus(voiceCallId)).ringing
  } catch (error) {
    logCallStep('incoming.status_fail', { voiceCallId, err: errorText(error) }, 'warn')
    return true
  }
}

/** The character gave up before the user answered. The server knows. */
export function endStaleCall(call: CallParts, status: 'not_ringing' | 'host_stale'): void {
  const { state, freezeDock, leave } = call
  const { voiceCallId } = state
  freezeDock()
  state.endedMainChain = state.hangingUp = true
  stopRingback()
  clearRingingCall(voiceCallId)
  state.phase = 'ended'
  logCallStep('incoming.stale', { voiceCallId, status }, 'warn')
  leave()
}
