/*
 * Joins the parts of one call, ties them to the life of its page and hands the page what it needs.
 * Setup builds the shared `call` object, mounting sets the listeners and starts the call, and
 * unmounting removes them and tells the ending. A page whose key was used before is marked as over
 * during setup and merely leaves. The parts hold `call` and find one another through it when they
 * are used, which is what lets them refer to each other.
 */
import { computed, onBeforeUnmount, onMounted, shallowRef, watch } from 'vue'
import { setVoiceCallOpeningHoldListener } from '@/apps/chat/data/calls/opening-hold'
import { setTogetherModeListener } from '@/apps/chat/data/calls/together-mode'
import { isVoiceCallSpecialOpeningEnabled } from '@/apps/chat/data/voice-call-settings'
import { useWechat } from '@/core/root/use-wechat'
import { chatPageStack } from '@/shell/navigation/chat-page-stack'
import { useShellNavigation } from '@/shell/navigation/use-shell-navigation'
import { useVoiceSetup } from '@/ui/chat/use-voice-setup'
import { prefetchVoiceCallTips } from '@/ui/chat/voice-call-tips'
import { listenRealtimeVoiceAudioRouteChanged } from '../call/bridge/audio-route'
import { prefetchRealtimeVoiceCapabilities } from '../call/bridge/capabilities'
import { createTogetherLog, logCallStep } from '../call/call-steps'
import { createMediaRecovery } from '../call/media/media-recovery'
import { createRecoveryTriggers } from '../call/media/recovery-triggers'
import { createRecordingControl } from '../call/recording-control'
import { createVoiceCallState, type VoiceCallOpening } from '../call/voice-call-state'
import {
  clearRingingCall,
  markRingingCallAccepted,
  setIncomingCallDismissHandler,
} from '../data/incoming-ring'
import { deferCallRecordingNotices } from '../data/recording-notice'
import { stopRingback } from '../data/ringback'
import { createCallEnding } from './call-ending'
import type { CallParts } from './call-parts'
import { createCallPeer } from './call-peer'
import { createBillingHalt } from './clock/billing-halt'
import { createCallClock } from './clock/call-clock'
import { createIdleWatch } from './clock/idle-watch'
import { useAppAway } from './clock/use-app-away'
import { freezeDock, type FrozenDock } from './screen/dock-view'
import { createCallStart } from './start/call-start'
import { endStaleCall } from './start/incoming-ring'
import { createStatusTip } from './status-tip'
import { createAudioOutput } from './talk/audio-output'
import { createCallTalk } from './talk/call-talk'
import { createMicrophone } from './talk/microphone'
import { createSubtitles } from './talk/subtitles'
import { createCallSounds } from './together/call-sounds'
import { knownCallTier } from './together/device-tier'
import { createTogetherMode } from './together/together-mode'

/** Pages whose call was begun. The history brings them back, but never their call. */
const usedPages = new Set<string>()

/** One call from the opening of its page to its end, joined from its parts. */
export function useVoiceCall(opening: VoiceCallOpening) {
  void prefetchRealtimeVoiceCapabilities()
  const frozenDock = shallowRef<FrozenDock | null>(null)
  const pageKey = chatPageStack.value.findLast(({ pageName }) => pageName === 'VoiceCall')?.innerKey ?? ''
  const isOver = usedPages.has(pageKey)
  // An empty key isn't remembered; otherwise every later page that is missing from the stack would
  // count as used.
  if (pageKey) usedPages.add(pageKey)
  const call = joinParts(opening, {
    // The first snapshot stays: freezing again returns it instead of taking one of the later
    // state.
    freezeDock: () => (frozenDock.value ??= freezeDock(call.state)),
    leave: useLeave(pageKey),
  })
  const { state, chat, ending, together } = call
  // Set before mounting, so that whatever looks at the state finds a finished call; accept, for
  // one, returns because of hangingUp.
  if (isOver) Object.assign(state, { phase: 'ended', hangingUp: true, endedMainChain: true })
  const start = createCallStart(call, useVoiceSetup())
  const isRingingHere = computed(() => state.incoming && !state.incomingAccepted)

  useAppAway(call)
  watch(
    () => state.phase,
    (phase) => phase === 'live' && prefetchVoiceCallTips(chat.fetchVoiceCallClientTips),
  )

  // A notice without an id, or one that comes before this call has its own, is taken as meant for
  // this call. Only two different ids tell calls apart.
  const isThisCall = (voiceCallId: string) =>
    !voiceCallId || !state.voiceCallId || voiceCallId === state.voiceCallId
  const logVisibility = () => logCallStep('visibility', { visibility: document.visibilityState }, 'warn')
  // Kept as a promise because the page can go before the phone has answered; unmounting then waits
  // for the answer and stops the listening.
  let routeListening: Promise<(() => void) | void>

  onMounted(() => {
    deferCallRecordingNotices(true)
    setVoiceCallOpeningHoldListener((armed, { voiceCallId }) => {
      if (isThisCall(voiceCallId)) state.openingHoldActive = armed
    })
    setTogetherModeListener((active, { voiceCallId }) => {
      if (isThisCall(voiceCallId)) together.show(active)
    })
    document.addEventListener('visibilitychange', logVisibility)
    routeListening = listenRealtimeVoiceAudioRouteChanged(call.output.routeChanged).catch(() => undefined)
    if (state.incoming) {
      setIncomingCallDismissHandler((voiceCallId) => {
        // A dismissal counts only while this very call still rings here. One that arrives after
        // accepting or hanging up is ignored.
        if (voiceCallId === state.voiceCallId && isRingingHere.value && !state.hangingUp) {
          endStaleCall(call, 'host_stale')
        }
      })
    }
    // An incoming call is started on mounting too, while it still rings; accept runs the same
    // start a second time.
    if (isOver) call.leave()
    else void start()
  })

  onBeforeUnmount(() => {
    setIncomingCallDismissHandler(null)
    document.removeEventListener('visibilitychange', logVisibility)
    // If listening failed, the promise gives undefined and there is nothing to stop.
    void routeListening.then((stop) => stop?.())
    call.output.closeSheet()
    // A call that never got an id has no ring of its own, and the ring that is stored may belong
    // to another call.
    if (state.voiceCallId) clearRingingCall(state.voiceCallId)
    void ending.unmounted()
    setVoiceCallOpeningHoldListener(null)
    setTogetherModeListener(null)
    state.openingHoldActive = false
    deferCallRecordingNotices(false)
  })

  return {
    call,
    frozenDock,
    toggleMicrophone: createMicrophone(call),
    accept(): void {
      // A second tap on accept, or one after hanging up, must not run the start again.
      if (state.hangingUp || state.incomingAccepted) return
      // Set before start is called, so that start can see that the user has answered.
      state.incomingAccepted = true
      markRingingCallAccepted(state.voiceCallId)
      stopRingback()
      void start()
    },
    hangUp(): void {
      // One button with two meanings: an incoming call not yet accepted is rejected, any other is
      // ended as the user's own hang-up.
      if (!isRingingHere.value) return void ending.hangUpByUserText('hang_up')
      stopRingback()
      void ending.hangUp('rejected', 'incoming_reject')
    },
  }
}

export type VoiceCallPageModel = ReturnType<typeof useVoiceCall>

/** Closes the call's page, or waits until the user comes back to it. */
function useLeave(pageKey: string): () => void {
  // Leaving is only a wish at first. The watcher goes back once the wish is there and the call's
  // page is on top, so a page lying over the call isn't closed in its place.
  const { currentRoute, goBack } = useShellNavigation()
  const isOnTop = computed(
    () => currentRoute.value.pageName === 'Layout' && chatPageStack.value.at(-1)?.innerKey === pageKey,
  )
  const isLeaving = shallowRef(false)
  watch([isLeaving, isOnTop], ([leaving, onTop]) => leaving && onTop && goBack())
  return () => (isLeaving.value = true)
}

/**
 * The order matters. The cast hides that parts are still absent, so a creator may read at once
 * only what is already set: createTogetherMode takes peer and logTogether out of `call` on
 * creation, whereas createSubtitles reaches `call.talk` only when toggled.
 */
function joinParts(opening: VoiceCallOpening, page: Pick<CallParts, 'freezeDock' | 'leave'>): CallParts {
  const state = createVoiceCallState({
    ...opening,
    specialOpeningEnabled: isVoiceCallSpecialOpeningEnabled(),
  })
  const call = { state, chat: useWechat(), tip: createStatusTip(), ...page } as CallParts
  // The context is passed as a function because `call.together` is set last; run while the parts
  // are still being joined, it would fail on the absent one.
  call.logTogether = createTogetherLog(state, () => togetherContext(call))
  call.peer = createCallPeer(call)
  call.clock = createCallClock(call)
  call.idle = createIdleWatch(call)
  call.halt = createBillingHalt(call)
  call.output = createAudioOutput(call)
  call.subtitles = createSubtitles(call)
  call.talk = createCallTalk(call)
  call.sounds = createCallSounds(call)
  call.ending = createCallEnding(call)
  call.recording = createRecordingControl({
    state,
    // A sticky tip stays: the hint is dropped rather than shown over it.
    hint: (text) => call.tip.shown.isSticky || call.tip.showBriefly(text),
  })
  // The spreads copy the methods of ending and talk as they are now, so both must exist by this
  // point, and a method replaced on them later wouldn't be seen here. Where both have the same
  // name, the one from talk wins.
  const recoverable = {
    state,
    tip: call.tip,
    logTogether: call.logTogether,
    ...call.ending,
    ...call.talk,
    applyMicAndRoute: call.output.applyMicAndRoute,
    resumeRecording: call.recording.resumeAfterRebuild,
  }
  call.recovery = createMediaRecovery(recoverable)
  // The triggers are handed the recovery itself, so it has to be created before them.
  call.triggers = createRecoveryTriggers(recoverable, call.recovery)
  call.together = createTogetherMode(call)
  return call
}

function togetherContext({ state, together }: CallParts) {
  // Until the phone has answered, this reports the full tier.
  const { name, immerseEnabled, callSfxEnabled } = knownCallTier()
  return {
    ...together.touched?.(),
    togetherAudioEnabled: together.beats.shown.isOn,
    togetherAmbient: together.beats.isPlaying(),
    togetherEnteredAt: state.togetherEnteredAt,
    togetherTier: name,
    immerseEnabled,
    callSfxEnabled,
  }
}
