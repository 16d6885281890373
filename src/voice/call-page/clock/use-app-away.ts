/*
 * Decides what happens to a call when the app leaves the foreground and when it returns. Native
 * phase events go through follow(), where policies choose between ending the call and freezing its
 * duration; a return to the foreground undoes the freeze. Each freeze or resume is also sent to
 * the server under a rising number, and the answer may move the deadline. Lifecycle pauses take a
 * second path that can hang up. Calls with nativeOwned set are left out of both paths.
 */
import { onBeforeUnmount, onMounted, watchEffect } from 'vue'
import { voiceCallEventId } from '@/apps/chat/data/calls/voice-call-ids'
import { useAppLifecycle } from '@/platform/app-lifecycle'
import { listenRealtimeVoiceAppPhase, type VoiceAppPhase } from '../../call/bridge/app-phase'
import {
  resolveDurationDeadline,
  shouldEndCallOnAppPhase,
  shouldFreezeDurationInBackground,
  shouldHangUpOnLifecyclePause,
} from '../../call/bridge/call-policies'
import {
  isRealtimeVoiceBackgroundV1,
  prefetchRealtimeVoiceCapabilities,
} from '../../call/bridge/capabilities'
import { errorText } from '../../call/bridge/native-steps'
import { setRealtimeVoiceUplinkEnabled } from '../../call/bridge/voice-connection'
import { logCallStep } from '../../call/call-steps'
import { setVoiceCallEngagementHold } from '../../data/call-engagement'
import type { CallParts } from '../call-parts'

/** What becomes of the call while the user looks at something else. */
export function useAppAway(call: CallParts): void {
  const { state, chat, clock, ending } = call
  // True between goAway() and comeBack(). It keeps a repeated background event from freezing the
  // clock or telling the server twice.
  let isFrozen = false
  let signalSeq = 0
  let stopListening: (() => void) | undefined
  let isGone = false

  onMounted(async () => {
    await prefetchRealtimeVoiceCapabilities()
    // The watchEffect below first ran during setup, before this fetch had finished, so the hold is
    // worked out again with the capabilities now known.
    holdEngagement()
    if (isGone || !isRealtimeVoiceBackgroundV1()) return
    const stop = await listenRealtimeVoiceAppPhase({
      onPhase: (phase) => void (state.nativeOwned || follow(phase)),
      onMediaNeedsEnsure: call.triggers.onMediaNeedsEnsure,
    })
    // The component may unmount while the listener is being set up. The unmount hook then had
    // nothing to stop, so the listener is removed here.
    if (isGone) stop()
    else stopListening = stop
  })
  onBeforeUnmount(() => {
    isGone = true
    stopListening?.()
  })

  /** A live call counts as presence, whatever is on the screen. */
  function holdEngagement(): void {
    const isOn = state.phase === 'live' || state.togetherOn || state.togetherBusy
    setVoiceCallEngagementHold(isRealtimeVoiceBackgroundV1() && !state.hangingUp && isOn)
  }
  watchEffect(holdEngagement)

  function follow(appPhase: VoiceAppPhase): void {
    const { phase: callPhase, togetherOn: together, backgroundPlaybackOnly } = state
    const { incoming, incomingAccepted } = state
    const detail = { appPhase, phase: callPhase, togetherOn: together, backgroundPlaybackOnly }
    logCallStep('voiceAppPhase', detail)
    // The constant true holds because the listener that leads here is registered after the same
    // capability was checked.
    const context = { appPhase, callPhase, together, backgroundVoiceV1: true }
    // An incoming call that was accepted is passed as not incoming, so the policy treats it like
    // one the user placed.
    if (shouldEndCallOnAppPhase({ ...context, incoming: incoming && !incomingAccepted })) {
      void ending.hangUpByUserText('lifecycle:voice-background')
    } else if (shouldFreezeDurationInBackground(context)) {
      goAway()
    } else if (appPhase === 'foreground') {
      comeBack()
    }
  }

  function goAway(): void {
    state.backgroundPlaybackOnly = true
    if (isFrozen) return
    isFrozen = true
    clock.freeze()
    void tellServer(true, 'voice_background')
    state.session?.stopAsrListen().catch((error: unknown) => {
      logCallStep('asr.listen_stop.fail', { err: errorText(error) }, 'warn')
    })
  }

  function comeBack(): void {
    const { backgroundPlaybackOnly: wasAway, callOwnerToken } = state
    const wasFrozen = isFrozen
    // Both flags and the clock are restored before the return below, so a call that is hanging up
    // or in together mode doesn't keep a stale freeze.
    state.backgroundPlaybackOnly = isFrozen = false
    if (wasFrozen) clock.unfreeze()
    if (state.hangingUp || state.phase !== 'live' || state.togetherOn) return
    if (wasFrozen) {
      void tellServer(false, 'voice_foreground')
      // Who can't pay is not listened to again.
      if (!state.billingHalt)
        state.session?.startAsrListen().catch((error: unknown) => {
          logCallStep('asr.listen_start.fail', { err: errorText(error) }, 'warn')
        })
    }
    void setRealtimeVoiceUplinkEnabled({ enabled: true, callOwnerToken })
    // The uplink is enabled on every foreground event of a live call, but the idle count and the
    // media repair are touched only after a real absence.
    if (!wasAway) return
    call.idle.mark()
    if (state.mediaNeedsEnsure) void call.recovery.mend('foreground_resume')
  }

  async function tellServer(frozen: boolean, source: string): Promise<void> {
    const { conversationLocalId, voiceCallId } = state
    signalSeq += 1
    // Keeps this request's own number, as signalSeq may rise during the wait. Leaving sends f:1
    // and returning sends r:2; if the first answer arrives last, it is resolved with seq 1 against
    // latestSeq 2, which shows that it is outdated.
    const seq = signalSeq
    const eventId = voiceCallEventId('duration_background', voiceCallId, `${frozen ? 'f' : 'r'}:${seq}`)
    try {
      const ack = await chat.submitVoiceCallDurationBackground(
        conversationLocalId,
        voiceCallId,
        frozen,
        eventId,
      )
      const { deadlineAtMs, ignored } = resolveDurationDeadline({
        seq,
        latestSeq: signalSeq,
        frozen,
        currentDeadlineAtMs: clock.deadline(),
        ackDeadlineAt: ack.durationDeadlineAt,
      })
      // The deadline is left alone once the call is hanging up, even if the answer is the newest.
      if (!ignored && !state.hangingUp) clock.setDeadline(deadlineAtMs)
      logCallStep('duration.background.ok', { frozen, source, ignored, deadlineAt: deadlineAtMs })
    } catch (error) {
      logCallStep('duration.background.fail', { frozen, source, err: errorText(error) }, 'warn')
    }
  }

  useAppLifecycle({
    onPause: (pauseReason) =>
      logCallStep(
        'lifecycle.pause',
        { pauseReason, backgroundVoiceV1: isRealtimeVoiceBackgroundV1() },
        'warn',
      ),
    onResume: (resumeReason) => logCallStep('lifecycle.resume', { resumeReason }),
  })
  // Registered apart from the logging hooks above because the connectivity option differs.
  useAppLifecycle({
    // Who is offline already may still leave the app.
    trackConnectivity: false,
    onPause(pauseReason) {
      const backgroundVoiceV1 = isRealtimeVoiceBackgroundV1()
      if (state.nativeOwned || !shouldHangUpOnLifecyclePause({ pauseReason, backgroundVoiceV1 })) return
      // There is no call to hang up before ringing or after the end, so the pause is just logged.
      if (state.hangingUp || state.phase === 'ended' || state.phase === 'starting') {
        return logCallStep('lifecycle.pause.skip_hang', { pauseReason }, 'warn')
      }
      void ending.hangUpByUserText(`lifecycle:${pauseReason}`)
    },
  })
}
