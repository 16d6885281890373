/*
 * Runs the start of a call from checks and ringing to the server's hold on it and the handover to
 * bringUp(). An incoming call not yet accepted branches off to ringIncoming(). Each start gets a
 * run, and after waits the code asks whether that run is still current; if not, what was begun is
 * undone. Failures of the steps here leave a text in the state or end the call, and helpers return
 * false to stop the sequence.
 */
import { codedError } from '@/core/gateway/coded-error'
import type { SignalError } from '@/core/gateway/signal-types'
import { newClientId } from '@/platform/client-ids'
import { trimmedText } from '@/platform/read-values'
import { showCwGlobalToast } from '@/ui/toast/global-toast'
import { assertRealtimeVoiceNativeV2, isRealtimeVoiceSystemCallUiV1 } from '../../call/bridge/capabilities'
import { errorText } from '../../call/bridge/native-steps'
import { isRealtimeVoiceNativeAvailable } from '../../call/bridge/native-voice'
import { startRealtimeVoiceRingback, stopRealtimeVoiceRingback } from '../../call/bridge/outgoing-ringback'
import { resolveProductRealtimeVoiceBase } from '../../call/bridge/voice-address'
import { disconnectRealtimeVoiceSession } from '../../call/bridge/voice-connection'
import { logCallStep } from '../../call/call-steps'
import {
  bindVoiceCallTelemetryIds,
  installVoiceCallTelemetrySink,
  resetVoiceCallTelemetryBind,
} from '../../data/call-telemetry'
import { callErrorText } from '../call-error-text'
import type { CallParts } from '../call-parts'
import { bringUp } from './bring-up'
import { compensate } from './compensate'
import { ringIncoming } from './incoming-ring'
import { beginRun, CallAborted, type StartRun } from './start-run'

const ignore = () => undefined

const isMicrophoneDenied = (error: unknown) => errorText(error).includes('microphone_permission_denied')

/** From the opened page to a live call, or to the reason why there is none. `askForVoice` leads to the voices. */
export function createCallStart(call: CallParts, askForVoice: (characterId: string) => Promise<void>) {
  const { state, chat, peer, ending } = call

  // Returns false so that a step can set its text and report failure in one return.
  const fail = (text: string): false => {
    state.errorText = text
    return false
  }

  async function stopRingback(preserveCapture = false): Promise<void> {
    const { ringbackToken } = state
    // Cleared before the wait, so a second call meanwhile doesn't pass the same token again.
    state.ringbackToken = ''
    await stopRealtimeVoiceRingback(ringbackToken, { preserveCapture }).catch(ignore)
  }

  async function start(): Promise<void> {
    try {
      await proceed(beginRun(state))
    } catch (error) {
      // An aborted run is an expected end and stays quiet; other errors go on to the caller.
      if (!(error instanceof CallAborted)) throw error
    }
  }

  async function proceed(run: StartRun): Promise<void> {
    const { conversationLocalId, peerCharacterId, voiceCallId } = state
    prepare()
    logCallStep('bootstrap', {
      conv: conversationLocalId,
      peerId: peerCharacterId,
      resumeId: voiceCallId || null,
      native: isRealtimeVoiceNativeAvailable(),
      voiceBase: resolveProductRealtimeVoiceBase(),
    })
    if (!conversationLocalId || !peerCharacterId) return void fail('缺少会话参数')
    // The text is written only if this run is still current, so it can't appear over a newer
    // start.
    if (!(await canHoldCalls())) return void (run.isCurrent() && fail('当前客户端不支持原生实时通话 V2'))
    run.check()
    state.nativeOwned = isRealtimeVoiceSystemCallUiV1()
    if (!peer.context()) return void fail('请先配置当前身份')
    // An accepted incoming call passes this line and takes the same road as an outgoing one.
    if (state.incoming && !state.incomingAccepted) return ringIncoming(call, run)

    state.phase = 'ringing'
    state.ringStartedAtMs = 0
    // Loading starts here and is awaited further down, so it overlaps with the ringing and the
    // request to the server.
    const loaded = peer.load(run.isCurrent)
    if (!(await ring(run))) return
    // place() has already dealt with its failure; what remains is the ringing that ring() began.
    if (!(await place(run))) return stopRingback()
    await unlessLate(run, 'late_after_start')
    await loaded
    await unlessLate(run, 'late_character_fetch')
    // Looked at after the load has finished, and before connecting, so a call without a voice is
    // not answered.
    if (!state.ttsVoiceId) return endWithoutVoice()
    await bringUp(call, run, { stopRingback, endForMicrophone, isMicrophoneDenied })
  }

  function prepare(): void {
    call.output.resetHint()
    call.clock.resetDeadline()
    call.tip.clear()
    state.specialTicketPending = false
    state.errorText = ''
    installVoiceCallTelemetrySink()
    // The old binding is dropped before place() binds the id of this call.
    resetVoiceCallTelemetryBind()
    call.sounds.prepare()
  }

  const canHoldCalls = () =>
    assertRealtimeVoiceNativeV2().then(
      () => true,
      () => false,
    )

  /** A call that the server holds although its page has gone on is ended. */
  async function unlessLate(run: StartRun, source: string): Promise<void> {
    // A current run passes straight through. For an outdated one the call is ended on the server
    // first, because check() then leaves by throwing.
    if (run.isCurrent()) return
    await compensate(call, state.voiceCallId, source)
    run.check()
  }

  /** The phone takes the microphone, and the user hears it ring. */
  async function ring(run: StartRun): Promise<boolean> {
    try {
      const { ringbackToken, callOwnerToken, route } = await startRealtimeVoiceRingback()
      if (!run.isCurrent()) {
        // Uses the tokens just received and not those in the state, which may belong to a newer
        // run by now.
        await stopRealtimeVoiceRingback(ringbackToken).catch(ignore)
        await disconnectRealtimeVoiceSession(callOwnerToken).catch(ignore)
        return false
      }
      // The ring time is taken after the ringback has started, so it doesn't include the time
      // needed to start it.
      Object.assign(state, { ringbackToken, callOwnerToken, route, ringStartedAtMs: Date.now() })
      logCallStep('ringback.start', { mode: route.mode, hasDevice: route.hasDevice })
      logCallStep('ringback.audible_anchor', { ringStartedAtMs: state.ringStartedAtMs })
      return true
    } catch (error) {
      if (!run.isCurrent()) return false
      logCallStep('ringback.start_fail', { err: errorText(error) }, 'error')
      if (isMicrophoneDenied(error)) {
        endForMicrophone('ringback_mic_denied')
      } else {
        fail(callErrorText(error))
        void ending.hangUp('cancelled', 'ringback_start_fail')
      }
      return false
    }
  }

  /** Has the server hold the call, unless it does already. */
  async function place(run: StartRun): Promise<boolean> {
    const { conversationLocalId } = state
    // An id is already there for an accepted incoming call or a resumed one, so no second call is
    // requested.
    if (state.voiceCallId) {
      bindVoiceCallTelemetryIds({ voiceCallId: state.voiceCallId })
      return true
    }
    // Stores the trimmed id and reports whether anything is left, so a blank id counts as failure.
    const takeId = (id: unknown): boolean => {
      state.voiceCallId = trimmedText(id)
      bindVoiceCallTelemetryIds({ voiceCallId: state.voiceCallId })
      return state.voiceCallId !== ''
    }
    try {
      const context = peer.context()
      if (!context) throw codedError('dm_context_missing')
      const { voiceCallId } = await chat.startVoiceCall(conversationLocalId, context, newClientId())
      if (!run.isCurrent()) {
        // The server began the call after this run was replaced, so it is ended by the id in the
        // answer, without storing that id.
        await compensate(call, voiceCallId, 'late_start_ack')
        return false
      }
      if (takeId(voiceCallId)) {
        logCallStep('startVoiceCall.ok', { voiceCallId })
        return true
      }
      logCallStep('startVoiceCall.emptyId', {}, 'error')
      return fail('发起通话失败')
    } catch (thrown) {
      const error = thrown as SignalError
      // An error that names no conversation counts as belonging to this one.
      const isElsewhere = error.conversationLocalId && error.conversationLocalId !== conversationLocalId
      if (!run.isCurrent()) {
        // Even an error can name a call that the server holds. It is ended if it belongs here; a
        // call in another conversation is left running.
        if (!isElsewhere) await compensate(call, error.voiceCallId, 'late_start_error')
        return false
      }
      if (error.code !== 'voice_call_already_active' || !error.voiceCallId) {
        logCallStep('startVoiceCall.fail', { err: errorText(error), code: error.code }, 'error')
        return fail(callErrorText(error))
      }
      logCallStep(`startVoiceCall.${isElsewhere ? 'busyOtherConv' : 'resume'}`, { ...error }, 'warn')
      // A call already active in this conversation is taken over by its id, and the start goes on
      // as if newly placed. One in another conversation stops the start with a message.
      return isElsewhere ? fail('你已有进行中的通话，请先挂断后再拨') : takeId(error.voiceCallId)
    }
  }

  async function endWithoutVoice(): Promise<void> {
    fail('对方未配置声音，无法播报')
    await stopRingback()
    await ending.endMainChain('cancelled')
    // Asked again after both waits: if a hang-up has begun meanwhile, the user is not led to the
    // voices.
    if (!state.hangingUp) await askForVoice(state.peerCharacterId)
  }

  function endForMicrophone(source: string): void {
    // The toast carries the reason, so no error text is left on the page as well.
    state.errorText = ''
    void ending.hangUp('cancelled', source)
    showCwGlobalToast('需要麦克风权限才能通话，请在系统设置中开启')
  }

  return start
}
