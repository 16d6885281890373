/*
 * Runs one recording from press to release and passes what was heard to options.hear. press makes
 * a session and start opens it; record then runs the clock until stop is called by the release or
 * the time limit. `current` is the capture under the finger and becomes null as soon as it is
 * released, while `resets` tells waiting code that everything was abandoned. The refs drive the
 * overlay, and rest puts them back.
 */
import { onScopeDispose, ref } from 'vue'
import { playHaptic } from '@/platform/haptics'
import { speechPluginErrorCode } from '@/ui/speech/speech-errors'
import { createSpeechInputSession } from '@/ui/speech/speech-input'
import type { SpeechInputResult, SpeechInputSession } from '@/ui/speech/speech-types'
import { showCwGlobalToast } from '@/ui/toast/global-toast'
import { sendContextOf, type RoomConversation } from '../contracts'
import type { SpokenTo } from '../sending/use-voice-message'
import { HOLD_TO_TALK_MAX_MS } from './hold-to-talk-texts'

/**
 * The usual way is from left to right and back to idle; 'transcribing' is left out unless cloud
 * recognition is at work.
 */
export type VoiceCapturePhase = 'idle' | 'starting' | 'recording' | 'finishing' | 'transcribing'

const CANCEL_PX = 56
const TICK_MS = 200

/**
 * Looked up by substring, the first match winning; other errors get a general text.
 */
const START_ERRORS: readonly [code: string, text: string][] = [
  ['speech_recognition_unavailable', '本机暂不支持语音识别'],
  ['speech_stop_in_flight', '语音还在处理，请稍后再试'],
  ['speech_recording_active', '正在录音中'],
]

export interface HoldToTalkOptions {
  isCloud: () => boolean
  takeEngineError: (error: string) => Promise<boolean>
  hear: (spoken: SpeechInputResult, to: SpokenTo) => Promise<void>
}

/** One press of the button. Whoever waits goes on only while its capture is the current one. */
interface Capture {
  session: SpeechInputSession
  pointerId: number
  startY: number
  hasStarted: Promise<boolean>
}

/** Press, speak, let go. Sliding up takes it back. */
export function useHoldToTalk(room: RoomConversation, options: HoldToTalkOptions) {
  const isVoiceListening = ref(false)
  const voiceOverlayActive = ref(false)
  const voiceCapturePhase = ref<VoiceCapturePhase>('idle')
  const voiceInCancelZone = ref(false)
  const voiceElapsedMs = ref(0)
  const voiceLevel = ref(0)
  let current: Capture | null = null
  /** Rises when a capture is given up: what still runs of it must not touch the next one. */
  let resets = 0
  let ticker: ReturnType<typeof setInterval> | undefined
  let limit: ReturnType<typeof setTimeout> | undefined

  function stopTimers(): void {
    clearInterval(ticker)
    clearTimeout(limit)
    voiceElapsedMs.value = 0
    voiceLevel.value = 0
  }

  function unfollowFinger(): void {
    window.removeEventListener('pointermove', onVoicePointerMove)
    window.removeEventListener('pointerup', onVoicePointerUp)
    // A cancelled pointer ends the capture through the same handler as a release.
    window.removeEventListener('pointercancel', onVoicePointerUp)
    voiceInCancelZone.value = false
  }

  function rest(): void {
    stopTimers()
    unfollowFinger()
    isVoiceListening.value = false
    voiceOverlayActive.value = false
    voiceCapturePhase.value = 'idle'
  }

  function abandon(): void {
    // Raised before anything else, so that a start or stop still waiting sees it has been given up
    // and leaves the refs alone.
    resets += 1
    const session = current?.session
    current = null
    rest()
    session?.abort().catch(() => undefined)
  }
  onScopeDispose(abandon)

  async function start(session: SpeechInputSession): Promise<boolean> {
    const begun = resets
    // The press is drawn before the microphone takes its time.
    await new Promise(requestAnimationFrame)
    // The finger may already be up after one frame. Then the microphone is never opened, and stop
    // learns this from the false result.
    if (current?.session !== session) return false
    try {
      await session.start()
    } catch (error) {
      session.abort().catch(() => undefined)
      // An abandoned capture fails without a message.
      if (begun !== resets) return false
      current = null
      rest()
      await tellStartError(error)
      return false
    }
    // If the finger was lifted while the microphone opened, nothing is recorded, but true is still
    // returned so that stop knows there is a session to abort.
    if (current?.session === session) record()
    return true
  }

  function record(): void {
    voiceCapturePhase.value = 'recording'
    const startedAt = Date.now()
    ticker = setInterval(() => {
      // Taken from the clock and not from counted ticks, which may come late; capped at the limit.
      voiceElapsedMs.value = Math.min(HOLD_TO_TALK_MAX_MS, Date.now() - startedAt)
    }, TICK_MS)
    // Reaching the limit acts as a release: it sends, or cancels if the finger is in the cancel
    // zone.
    limit = setTimeout(() => void stop(voiceInCancelZone.value), HOLD_TO_TALK_MAX_MS)
  }

  async function tellStartError(error: unknown): Promise<void> {
    // The code and the error's own text are joined, so the tests below find a known code in
    // either.
    const text = `${speechPluginErrorCode(error)} ${String(error)}`
    if (text.includes('speech_recognition_unsupported')) return
    if (text.includes('speech_permission_denied')) return showCwGlobalToast('需要麦克风权限才能发语音')
    // Asked before the table, so a problem it has dealt with gets no second message.
    if (await options.takeEngineError(text)) return
    showCwGlobalToast(START_ERRORS.find(([code]) => text.includes(code))?.[1] ?? '无法开始语音识别')
  }

  async function stop(isCancelled: boolean): Promise<void> {
    const capture = current
    if (!capture) return
    // Cleared before the first wait: a second release, or the limit firing late, finds nothing to
    // stop.
    current = null
    const begun = resets
    // Read now, because the phase is overwritten a few lines below.
    const wasStarting = voiceCapturePhase.value === 'starting'
    // Fixed at release, since the user may open another conversation while the speech is being
    // recognised.
    const to = { conversationId: room.conversationId.value, context: sendContextOf(room) }
    const isKept = !isCancelled && options.isCloud()
    unfollowFinger()
    stopTimers()
    isVoiceListening.value = false
    // With cloud recognition the overlay stays up, as the words are yet to come.
    voiceOverlayActive.value = isKept
    voiceCapturePhase.value = 'finishing'
    void playHaptic(isCancelled || wasStarting ? 'voice-cancel' : 'voice-send')

    const { session } = capture
    // While the user is told of a failure, the button can be pressed again.
    const settle = () => {
      // A newer press owns the refs by now, and rest would remove its listeners and overlay.
      if (begun === resets && !current) rest()
    }
    try {
      const hasStarted = await capture.hasStarted
      // Let go before recording began: there is nothing to send, and a session that did open is
      // aborted.
      if (!hasStarted || wasStarting) {
        if (hasStarted) await session.abort()
        return
      }
      const spoken = await (isCancelled ? session.abort() : session.finish())
      if (begun === resets) {
        // The result can turn out to be a cloud recording though isCloud said no; the overlay then
        // comes back for it.
        const isTranscribed = !isCancelled && (isKept || spoken.inputMode === 'cloud_file')
        voiceOverlayActive.value = isTranscribed
        voiceCapturePhase.value = isTranscribed ? 'transcribing' : 'idle'
      }
      await options.hear(spoken, to)
    } catch (error) {
      console.debug('[cw-speech] capture lost', error)
      if (!isCancelled && !wasStarting) showCwGlobalToast('语音识别失败')
    } finally {
      settle()
    }
  }

  function isInCancelZone({ clientY }: PointerEvent): boolean {
    // Up means a smaller clientY: pressed at 700, the zone begins at 644, where the difference is
    // exactly 56. At 645 it isn't reached.
    return current !== null && current.startY - clientY >= CANCEL_PX
  }

  function onVoicePointerMove(event: PointerEvent): void {
    // Other fingers are ignored, and so is every move once `current` is null.
    if (event.pointerId !== current?.pointerId || !isVoiceListening.value) return
    const isIn = isInCancelZone(event)
    // Stopping here when nothing changed gives one haptic per crossing, not one per move.
    if (isIn === voiceInCancelZone.value) return
    voiceInCancelZone.value = isIn
    void playHaptic(isIn ? 'voice-cancel-enter' : 'voice-cancel-exit')
  }

  function onVoicePointerUp(event: PointerEvent): void {
    // Either the place of release or the last known zone is enough to cancel.
    if (event.pointerId === current?.pointerId) void stop(isInCancelZone(event) || voiceInCancelZone.value)
  }

  return {
    isVoiceListening,
    voiceOverlayActive,
    voiceCapturePhase,
    voiceInCancelZone,
    voiceElapsedMs,
    voiceLevel,
    onVoicePointerMove,
    onVoicePointerUp,
    abandon,
    isCapturing: (): boolean => isVoiceListening.value,
    press(event: PointerEvent): void {
      const session = createSpeechInputSession('zh-CN', {
        onLevel(level) {
          // A level that arrives after stopTimers would otherwise undo its zero.
          if (voiceCapturePhase.value === 'recording') voiceLevel.value = level
        },
      })
      // Listening on the window keeps hold of the finger when it slides off the button.
      window.addEventListener('pointermove', onVoicePointerMove)
      window.addEventListener('pointerup', onVoicePointerUp)
      window.addEventListener('pointercancel', onVoicePointerUp)
      voiceInCancelZone.value = false
      isVoiceListening.value = true
      voiceOverlayActive.value = true
      voiceCapturePhase.value = 'starting'
      const { pointerId, clientY: startY } = event
      // Set before start is called, because start compares `current` with its session after the
      // first frame.
      current = { session, pointerId, startY, hasStarted: Promise.resolve(false) }
      current.hasStarted = start(session)
    },
  }
}
