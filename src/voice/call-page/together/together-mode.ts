/*
 * Takes a live call into quiet company and back. Entering tells the native side or the server,
 * then stops billing, playback and recording and parks the voice session; leaving tells them again
 * and has the recovery bring the sound back. `state.togetherBusy` keeps entering and leaving from
 * overlapping. The mode itself is kept outside, and whoever listens to it calls `show`, which runs
 * the one-second tick; that is why a successful entry doesn't call `show` itself.
 */
import { shallowReactive } from 'vue'
import { detachActiveVoiceCallSession } from '@/apps/chat/data/active-voice-call'
import { clearGenerationForTogether } from '@/apps/chat/data/calls/generations'
import {
  clearTogetherMode,
  enterTogetherMode,
  exitTogetherMode,
  getTogetherModeStartedAt,
} from '@/apps/chat/data/calls/together-mode'
import { voiceCallEventId } from '@/apps/chat/data/calls/voice-call-ids'
import { codedError } from '@/core/gateway/coded-error'
import type { SignalAck } from '@/core/gateway/signal-types'
import type { Dictionary } from '@/platform/read-values'
import { showTogetherTipOnce } from '@/ui/chat/voice-call-tips'
import { useDialog } from '@/ui/dialog/use-dialog'
import { setRealtimeVoiceTogetherActive } from '../../call/bridge/app-phase'
import {
  enterNativeVoiceCallTogether,
  exitNativeVoiceCallTogether,
} from '../../call/bridge/native-owned-call'
import { errorText } from '../../call/bridge/native-steps'
import { setRealtimeVoiceMicMuted } from '../../call/bridge/voice-connection'
import { parkCallSession } from '../../call/media/call-sessions'
import { callErrorText } from '../call-error-text'
import type { CallParts } from '../call-parts'
import { createAmbientBeats, type AmbientBeats } from './ambient-beats'

const TICK_MS = 1000

/**
 * Matched by finding the code inside the error's text; an error with neither code gets its words
 * from callErrorText.
 */
const ENTER_FAILURES: [code: string, text: string][] = [
  ['voice_park_timeout', '进入一起失败，请重试'],
  ['voice_park_unsupported', '请更新 App 后再使用一起'],
]

/** "05:07"; whoever stays long reads minutes beyond sixty. */
const minutesAndSeconds = (ms: number) =>
  [ms / 60_000, (ms / 1000) % 60].map((part) => String(Math.floor(part)).padStart(2, '0')).join(':')

/** Quiet company: both stay, nobody talks, and no minute is paid for. */
export function createTogetherMode(call: CallParts) {
  const { state, chat, peer, logTogether } = call
  const { alert } = useDialog()
  const shown = shallowReactive({ duration: '00:00' })
  let timer: ReturnType<typeof setInterval> | undefined
  // Counts the entries begun in this call. An exit for "slide" has the id part "slide" in the
  // first round and "slide:2" in the second, so the server doesn't take the second for a repeat of
  // the first.
  let entries = 0

  /** The server takes a step under an id that it knows for the same one, so later rounds are numbered. */
  const eventIdOf = (kind: string, reason = '') =>
    voiceCallEventId(kind, state.voiceCallId, [reason, entries > 1 && entries].filter(Boolean).join(':'))
  const beats: AmbientBeats = createAmbientBeats(call, (minute) =>
    eventIdOf('together_audio_beat', String(minute)),
  )

  function tick(): void {
    const since = getTogetherModeStartedAt(state.voiceCallId)
    // Without a known start the display stays at 00:00.
    shown.duration = minutesAndSeconds(since === null ? 0 : Date.now() - since)
    beats.tick()
  }

  function stopTick(): void {
    clearInterval(timer)
    beats.stop()
  }

  /** Follows whoever begins or ends it. */
  function show(isOn: boolean): void {
    state.togetherOn = isOn
    state.togetherImmersed = false
    setRealtimeVoiceTogetherActive(isOn)
    // The old interval goes before a new one begins, so showing it twice in a row leaves a single
    // timer.
    stopTick()
    if (!isOn) return
    // Run once by hand, as the interval's first tick comes only after a second.
    tick()
    timer = setInterval(tick, TICK_MS)
  }

  const isLive = () => state.phase === 'live' && !state.hangingUp

  async function enter(): Promise<void> {
    const { voiceCallId, phase, togetherBusy, togetherOn } = state
    // The first reason that holds is the one logged: a page without a call reports "no_call" even
    // if it isn't live either.
    const skipped =
      (!voiceCallId && 'no_call') ||
      (phase !== 'live' && 'not_live') ||
      (togetherBusy && 'busy') ||
      (togetherOn && 'already_on')
    if (skipped) return logTogether('together.enter.skip', { reason: skipped }, 'warn')
    if (!peer.context()) {
      state.errorText = '无法进入一起模式'
      return logTogether('together.enter.no_ctx', {}, 'warn')
    }
    // Raised before the first wait, so a second tap while the tip is open is turned away as busy.
    state.togetherBusy = true
    state.errorText = ''
    setRealtimeVoiceTogetherActive(true)
    try {
      call.idle.mark()
      await showTogetherTipOnce(alert, chat.fetchVoiceCallClientTips, isLive)
      // While the tip was open the call may have ended or quiet company may have begun from
      // elsewhere, so both are looked at again.
      if (isLive() && !state.togetherOn) await begin()
      else logTogether('together.enter.abort_after_tip', {}, 'warn')
    } finally {
      state.togetherBusy = false
      // The phone was told of quiet company ahead of the outcome; this sets it to what came true,
      // so a failed or abandoned entry is taken back.
      setRealtimeVoiceTogetherActive(state.togetherOn)
    }
  }

  async function begin(): Promise<void> {
    const { voiceCallId } = state
    let hasPhoneEntered = false
    // Raised before anything is told, so that the start, the beats and the end of this round share
    // one number.
    entries += 1
    try {
      const ack = await tellStart()
      // From here on a natively owned call has really entered, and undo has to lead it out again.
      // If the start itself throws, this stays false.
      hasPhoneEntered = state.nativeOwned
      // Whoever has hung up meanwhile keeps nobody company.
      if (!isLive()) return
      // The deadline of the talk is dropped before the answer is read for a new one; left
      // standing, it would go on limiting a company that isn't paid by the minute.
      call.clock.setDeadline(null)
      call.clock.readDeadline(ack)
      call.clock.closeBillable()
      // The beats are cleared before the mode is entered, because the mode's listener calls show,
      // which ticks them at once.
      beats.reset()
      enterTogetherMode(voiceCallId, 'ui')
      state.togetherEnteredAt = Date.now()
      clearGenerationForTogether(voiceCallId, 'together_enter')
      call.recovery.unheard.disarm()
      state.specialTicketPending = false
      await state.session?.discardActivePlayback('together_enter')
      // In a natively owned call the page neither mutes nor parks; both steps are for a session
      // that the page holds itself.
      if (!state.nativeOwned) await setRealtimeVoiceMicMuted(true)
      await call.recording.pauseForTogether()
      if (!state.nativeOwned) await park()
      // Stays up through the quiet company: there is no usable sound until a recovery has rebuilt
      // it.
      state.mediaNeedsEnsure = true
      call.idle.mark()
      const { togetherAudioMode, togetherAudioNMinutes } = ack
      const told = { togetherAudioMode, togetherAudioNMinutes }
      logTogether('together.enter.ok', { voiceCallId, ...told, mediaParked: true })
    } catch (error) {
      // Once the call is ending nothing is restored, since reopening billing and sound would work
      // against the hang-up.
      if (isLive()) await undo(error, hasPhoneEntered)
    }
  }

  // Natively owned calls start through the phone alone; otherwise the server is told directly,
  // under this round's event id.
  async function tellStart(): Promise<Partial<SignalAck>> {
    if (state.nativeOwned) return enterNativeVoiceCallTogether()
    const { conversationLocalId, voiceCallId } = state
    const eventId = eventIdOf('together_start')
    return chat.startVoiceCallTogether(conversationLocalId, voiceCallId, peer.context(), eventId)
  }

  async function park(): Promise<void> {
    const { session, callOwnerToken, voiceCallId } = state
    if (!session || !callOwnerToken) throw codedError('voice_session_missing_for_park')
    await parkCallSession(session, callOwnerToken)
    // Another session may have been set during the wait, and that one must stay.
    if (state.session === session) state.session = null
    detachActiveVoiceCallSession(voiceCallId)
  }

  async function undo(error: unknown, hasPhoneEntered: boolean): Promise<void> {
    const { voiceCallId, nativeOwned } = state
    // Where the page tells the server itself, the end is sent even if the start failed, since a
    // request can arrive although its answer is lost. A failure here is swallowed so that the
    // steps below still run.
    if (!nativeOwned || hasPhoneEntered) await tellEnd('enter_fail').catch(() => undefined)
    exitTogetherMode(voiceCallId, 'enter_fail')
    show(false)
    state.togetherEnteredAt = 0
    const err = errorText(error)
    const known = ENTER_FAILURES.find(([code]) => err.includes(code))
    state.errorText = known?.[1] ?? callErrorText(error)
    logTogether('together.enter.fail', { err }, 'error')
    call.clock.openBillable()
    // A natively owned call that didn't enter still has its sound, because begin touches the media
    // only after the phone has entered.
    if (nativeOwned && !hasPhoneEntered) return
    state.mediaNeedsEnsure = true
    // The wait for the end signal leaves time to hang up, so the call is checked again before its
    // sound is rebuilt.
    if (isLive()) await call.recovery.mend('enter_fail')
  }

  /** True when both sides know that they talk again. */
  async function tellEnd(reason: string): Promise<boolean> {
    if (state.nativeOwned) {
      const { ok, ack } = await exitNativeVoiceCallTogether(reason)
      call.clock.readDeadline(ack as Partial<SignalAck>)
      return ok
    }
    const context = peer.context()
    if (!context) {
      // Without a context the server can't be told; exit only logs the false result and still
      // leaves on this side.
      logTogether('together.exit.no_ctx', { reason }, 'warn')
      return false
    }
    const { conversationLocalId, voiceCallId } = state
    const eventId = eventIdOf('together_end', reason)
    const ack = await chat.endVoiceCallTogether(conversationLocalId, voiceCallId, context, eventId)
    call.clock.readDeadline(ack)
    return true
  }

  async function exit(reason: string): Promise<void> {
    const { voiceCallId, togetherOn, togetherBusy, hangingUp } = state
    const skip =
      (!voiceCallId && 'no_call') ||
      (!togetherOn && 'not_on') ||
      (togetherBusy && 'busy') ||
      (hangingUp && 'hanging_up')
    if (skip) return logTogether('together.exit.skip', { reason, skip }, 'warn')
    state.togetherBusy = true
    // An answer that fails doesn't hold the user in quiet company: it becomes false for the
    // report, and the local exit goes on.
    const endedOk = await tellEnd(reason).catch((error: unknown) => {
      logTogether('together.exit.ack.fail', { reason, err: errorText(error) }, 'warn')
      return false
    })
    exitTogetherMode(voiceCallId, reason)
    show(false)
    // With a halted bill or a call that is ending, neither billing nor sound is started again.
    if (isLive() && !state.billingHalt) {
      call.clock.openBillable()
      await call.recovery.mend(reason)
    } else {
      call.tip.clear()
    }
    call.idle.mark()
    // Held until the recovery is through, so that a new entry can't begin on a half-built session.
    state.togetherBusy = false
    state.togetherEnteredAt = 0
    const { mediaNeedsEnsure, session } = state
    const mediaUsable = session?.isMediaUsable() ?? false
    logTogether('together.exit.ok', { voiceCallId, reason, endedOk, mediaNeedsEnsure, mediaUsable })
  }

  return {
    shown,
    /** How far the user has moved the open view, for the reports. */
    touched: null as (() => Dictionary) | null,
    beats,
    enter,
    exit,
    show,
    stopTick,
    stop(reason: 'hangup' | 'unmount'): void {
      show(false)
      clearTogetherMode(reason)
    },
  }
}

export type TogetherMode = ReturnType<typeof createTogetherMode>
