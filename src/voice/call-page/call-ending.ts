/*
 * Ends a call in one sequence that hang-up and page unmount share: what the user sees and hears
 * stops first, then phone, session and bridge are released, and the server is told last. A hang-up
 * may also be refused, when its source looks like a drop that a media rebuild can mend; the call
 * then stays up and is marked for one. Hang-up and unmount can overlap, so a flag in the state, a
 * shared teardown promise and the mark that the server was told keep the work from being done
 * twice.
 */
import { clearActiveVoiceCall } from '@/apps/chat/data/active-voice-call'
import { isTogetherModeActive } from '@/apps/chat/data/calls/together-mode'
import { voiceCallEventId } from '@/apps/chat/data/calls/voice-call-ids'
import { showCallDurationExhaustedBanner } from '@/core/notices/global-action-banner'
import type { Dictionary } from '@/platform/read-values'
import { dismissAllDialogs } from '@/ui/dialog/use-dialog'
import { isDropRebuildContext, isRecoverableSessionEndReason } from '../call/bridge/call-policies'
import { isRealtimeVoiceBackgroundV1 } from '../call/bridge/capabilities'
import { hangUpNativeVoiceCall } from '../call/bridge/native-owned-call'
import { errorText } from '../call/bridge/native-steps'
import { stopRealtimeVoiceRingback } from '../call/bridge/outgoing-ringback'
import { disconnectRealtimeVoiceSession } from '../call/bridge/voice-connection'
import type { ListenerHandle } from '../call/bridge/voice-session-events'
import { logCallStep, sinceTogetherEnterMs } from '../call/call-steps'
import { settleWithin } from '@/platform/within'
import { setVoiceCallEngagementHold } from '../data/call-engagement'
import { flushVoiceCallTelemetryNow } from '../data/call-telemetry'
import { stopRingback } from '../data/ringback'
import type { CallParts } from './call-parts'

export type EndReason = 'completed' | 'cancelled' | 'rejected'

const END_SIGNAL_MS = 7000
const NATIVE_HANG_UP_MS = 1500
const SESSION_END_MS = 2000
const SOUND_MS = 2000
const REBUILD_MS = 8000
const REBUILD_CHECK_MS = 40

/**
 * Sources that bring up the banner about used-up talk time before the page stops.
 */
const DEADLINES = new Set(['duration_deadline', 'duration_deadline_fc'])
const EXHAUSTED = {
  title: '通话时长已用完',
  body: '快去补充电量，和Ta更多互动',
  primaryText: '去补充',
  secondaryText: '稍等一会儿',
}

/** The one way in which a call ends, whoever ends it. */
export function createCallEnding(call: CallParts) {
  const { state } = call
  /** What the phone said of a call that it held and ended itself. */
  const phone = { ended: false, submitted: false }
  // Holds the first teardown's promise for good, so a later caller waits for that one instead of
  // releasing the media again.
  let tearingDown: Promise<void> | null = null

  /** Only what was said makes a call one that was completed. */
  const reasonByWords = (): EndReason => (state.userText ? 'completed' : 'cancelled')
  const isTogether = () => state.togetherOn || state.togetherBusy || isTogetherModeActive(state.voiceCallId)

  // True means that the call must survive this source. A hang-up by the user, the idle limit, a
  // lifecycle source or a phone that has already ended the call always gets through. Otherwise a
  // running rebuild or together mode blocks any source, while a call in a drop-rebuild context
  // blocks only recoverable session ends.
  function isSuppressedSource(source: string): boolean {
    const isFinal = source === 'hang_up' || source === 'idle_no_asr_tts' || source.startsWith('lifecycle:')
    if (isFinal || phone.ended) return false
    if (state.mediaEnsureInFlight || isTogether()) return true
    const { backgroundPlaybackOnly } = state
    const backgroundVoiceV1 = isRealtimeVoiceBackgroundV1()
    // Together mode has already returned above, so false is the true value here.
    const isAway = isDropRebuildContext({ together: false, backgroundVoiceV1, backgroundPlaybackOnly })
    return isAway && isRecoverableSessionEndReason(source)
  }

  function ignoreDrop(source: string, detail: Dictionary): void {
    // The drop is not forgotten: the flag records that the media must be brought up again.
    state.mediaNeedsEnsure = true
    const since = { sinceTogetherEnterMs: sinceTogetherEnterMs(state) }
    call.logTogether('together.ws_drop.ignored', { source, ...since, ...detail }, 'warn')
    flushVoiceCallTelemetryNow()
  }

  function showExhausted(): void {
    // Fetched words override the built-in ones, but an empty button label falls back to them, so
    // neither button is left without text.
    const { title, body, primaryText, secondaryText } = { ...EXHAUSTED, ...call.clock.exhaustedDialog() }
    showCallDurationExhaustedBanner({
      title,
      body,
      primaryLabel: primaryText || EXHAUSTED.primaryText,
      secondaryLabel: secondaryText || EXHAUSTED.secondaryText,
    })
  }

  // Runs once per call: stopPage sets hangingUp before the first wait, so a second request returns
  // at the guard. A refused request leaves that flag unset, and a later one can still end the
  // call.
  async function hangUp(reason: EndReason, source: string): Promise<void> {
    if (state.hangingUp) return
    // Without this, endMainChain would report connectAccepted as false; after a failed connect it
    // leaves the value undefined.
    if (source === 'connect_fail') state.connectInFlight = false
    const since = { sinceTogetherEnterMs: sinceTogetherEnterMs(state) }
    if (isSuppressedSource(source)) {
      ignoreDrop(source, { blockedForceHangUp: true, reason })
      logCallStep('forceHangUp.blocked_together', { reason, source, ...since }, 'warn')
      return flushVoiceCallTelemetryNow()
    }
    // Must come before stopPage, which resets the clock's deadline and with it the fetched dialog
    // that the banner reads.
    if (DEADLINES.has(source)) showExhausted()
    stopPage('hangup')
    await stopOutgoingRing()
    const { mediaEnsureInFlight } = state
    logCallStep('forceHangUp', { reason, source, ...since, mediaEnsureInFlight }, 'error')
    // Sent before the release, which may wait several seconds for phone, session and server.
    flushVoiceCallTelemetryNow()
    try {
      await release(reason, source)
    } catch (error) {
      const err = errorText(error)
      logCallStep('forceHangUp.fail', { err, source }, 'error')
      // A failed release doesn't keep the user here: the text is set, then the sound plays and the
      // page is left as usual.
      state.errorText = err || '挂断失败'
    }
    await settleWithin(call.sounds.play('hangup'), SOUND_MS)
    call.leave()
  }

  /** Everything that the user sees or hears of the call stops at once. */
  function stopPage(togetherReason: 'hangup' | 'unmount'): void {
    state.bootstrapEpoch += 1
    // Before the phase changes, which decides what becomes of a recording and which buttons stay.
    call.recording.finalise(call.clock.hasStarted() || state.phase === 'live')
    call.freezeDock()
    // Another character may have begun to call meanwhile.
    if (state.incoming && !state.hangingUp) stopRingback()
    // Set after the ringback check above, which needs the old value: on a second pass, from
    // unmount, the ringback is left alone because it may belong to another call.
    state.hangingUp = true
    state.backgroundPlaybackOnly = false
    call.recovery.unheard.disarm()
    setVoiceCallEngagementHold(false)
    dismissAllDialogs()
    state.phase = 'ended'
    call.tip.clear()
    state.specialTicketPending = false
    call.clock.resetDeadline()
    call.clock.stop()
    call.halt.stop()
    call.together.stop(togetherReason)
  }

  async function stopOutgoingRing(): Promise<void> {
    const { ringbackToken } = state
    // Taken out of the state before the wait, so an overlapping unmount doesn't hand over the same
    // token again.
    state.ringbackToken = ''
    await settleWithin(stopRealtimeVoiceRingback(ringbackToken), NATIVE_HANG_UP_MS)
  }

  // The order matters: the phone goes first because its answer decides whether endMainChain still
  // has to tell the server, and the teardown waits for a running rebuild so that it finds the
  // session which that leaves behind.
  async function release(reason: EndReason, source: string): Promise<void> {
    call.recovery.failUplinkProbe()
    if (state.nativeOwned) await hangUpPhone(reason, source)
    if (state.mediaEnsureInFlight && state.session) {
      // Ends the session under the rebuild but keeps the native side; the session stays in the
      // state, and tearDown ends whichever one is there afterwards.
      await settleWithin(state.session.end({ releaseNative: false }), NATIVE_HANG_UP_MS)
    }
    await waitForRebuild()
    await tearDown()
    await endMainChain(reason)
  }

  /** A rebuild that ends later would bring up a session that nobody ends. */
  async function waitForRebuild(): Promise<void> {
    const began = Date.now()
    // Looks every 40 ms and gives up once 8000 ms have passed, so a rebuild that hangs can delay
    // the hang-up but not block it.
    while (state.mediaEnsureInFlight) {
      const waitedMs = Date.now() - began
      if (waitedMs >= REBUILD_MS) {
        return logCallStep('forceHangUp.ensure_wait_timeout', { waitedMs, maxMs: REBUILD_MS }, 'warn')
      }
      await new Promise((resolve) => setTimeout(resolve, REBUILD_CHECK_MS))
    }
  }

  async function hangUpPhone(reason: EndReason, source: string): Promise<void> {
    // The phone is told only 'completed' or 'cancelled', so 'rejected' goes out as 'cancelled'.
    // The result is merged with ||=, so a submission that phoneEnded reported earlier isn't lost.
    const asked = hangUpNativeVoiceCall(reason === 'completed' ? reason : 'cancelled', source).then(
      (submitted) => (phone.submitted ||= submitted),
    )
    await settleWithin(asked, NATIVE_HANG_UP_MS)
    // The phone has told the server itself, so endMainChain must not do so again.
    if (phone.submitted) state.endedMainChain = true
  }

  /** Tells the server, once. */
  async function endMainChain(reason: EndReason): Promise<void> {
    const { voiceCallId, connectInFlight } = state
    if (state.endedMainChain || !voiceCallId) return
    state.connectInFlight = false
    // Set before the request, not after its answer, so an overlapping caller sends no second end.
    // A failed request is logged and not repeated.
    state.endedMainChain = true
    // False tells the server that the call ended while connecting was still under way; in other
    // cases nothing is said. The flag was read above, before it was cleared.
    const connectAccepted = connectInFlight ? false : undefined
    logCallStep('endMainChain', { voiceCallId, reason, connectAccepted: connectAccepted ?? null })
    const ended = call.chat
      .endVoiceCall(
        state.conversationLocalId,
        voiceCallId,
        reason,
        call.peer.context(),
        voiceCallEventId('end', voiceCallId),
        connectAccepted,
      )
      .catch((error: unknown) =>
        logCallStep('endMainChain.fail', { voiceCallId, err: errorText(error) }, 'error'),
      )
    await settleWithin(ended, END_SIGNAL_MS)
  }

  const tearDown = () => (tearingDown ??= releaseMedia())

  async function releaseMedia(): Promise<void> {
    const { voiceCallId, session, callOwnerToken } = state
    logCallStep('teardown', { voiceCallId })
    call.recovery.unheard.disarm()
    if (session) {
      await settleWithin(session.end(), SESSION_END_MS)
      // Another session may have been put in place during the wait; that one must not be dropped
      // from the state.
      if (state.session === session) state.session = null
    }
    await settleWithin(disconnectRealtimeVoiceSession(callOwnerToken), NATIVE_HANG_UP_MS)
    await settleWithin(ending.listenerHandle?.remove() ?? Promise.resolve(), NATIVE_HANG_UP_MS)
    ending.listenerHandle = null
    state.callOwnerToken = ''
    // Uses the id read at the start, so the call that is cleared is the one this teardown began
    // with, whatever the state holds by now.
    clearActiveVoiceCall(voiceCallId)
  }

  const ending = {
    /** Removes whatever listens to the phone for this call. */
    listenerHandle: null as ListenerHandle | null,
    hangUp,
    hangUpByUserText: (source: string): Promise<void> => hangUp(reasonByWords(), source),
    isSuppressedSource,
    ignoreDrop,
    endMainChain,
    // Once this is called, isSuppressedSource lets every source through, since a call that the
    // phone has ended can't be rebuilt. A submission once reported stays reported.
    phoneEnded(submitted: boolean): void {
      phone.ended = true
      phone.submitted ||= submitted
    },
    /** The page goes, whoever closed it. What the hang-up has done already stays done. */
    async unmounted(): Promise<void> {
      // An incoming call that goes unanswered counts as rejected; any other is judged by whether
      // the user said something.
      const reason = state.incoming && !state.incomingAccepted ? 'rejected' : reasonByWords()
      stopPage('unmount')
      logCallStep('unmount.begin', {}, 'warn')
      flushVoiceCallTelemetryNow()
      await stopOutgoingRing()
      if (state.nativeOwned && !state.endedMainChain) await hangUpPhone(reason, 'unmount')
      // During a hang-up this joins the teardown already running, and endMainChain then returns at
      // once if the server has been told.
      await tearDown()
      await endMainChain(reason)
      logCallStep('unmount.ok')
    },
  }
  return ending
}

export type CallEnding = ReturnType<typeof createCallEnding>
