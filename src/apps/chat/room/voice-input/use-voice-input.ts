/*
 * Joins hold-to-talk, cloud-file and system-activity speech input for one room behind two
 * handlers, touch start and pointer down. The mode is resolved anew whenever the button becomes
 * shown, and it decides which path a press takes. Both paths pass what was said to the same
 * `hear`. Touch start gives immediate feedback and prepares the engine, while pointer down begins
 * the capture.
 */
import { ref, watch } from 'vue'
import { playHaptic, preloadHaptics } from '@/platform/haptics'
import { prepareSpeechInput } from '@/ui/speech/speech-input'
import { resolveSpeechInputMode, supportsHoldToTalk } from '@/ui/speech/speech-input-mode'
import type { SpeechInputMode, SpeechInputResult } from '@/ui/speech/speech-types'
import type { RoomConversation } from '../contracts'
import type { SpokenTo } from '../sending/use-voice-message'
import { useEngineErrors } from './use-engine-errors'
import { useHeardSpeech } from './use-heard-speech'
import { useHoldToTalk } from './use-hold-to-talk'
import { useSystemSpeech } from './use-system-speech'

/** A touch and its pointer event are one press. */
const SAME_PRESS_MS = 180

export interface VoiceInputOptions {
  /** The composer's button can be pressed. */
  isShown: () => boolean
  sendSpokenMessage(spoken: SpeechInputResult, to: SpokenTo): void
}

/** What the user says is sent as a voice message. */
export function useVoiceInput(room: RoomConversation, options: VoiceInputOptions) {
  const speechInputMode = ref<SpeechInputMode>('hold')
  let lastHapticAt = 0

  // A failed lookup ends as 'hold' instead of a rejection, so callers may leave the promise
  // unawaited.
  async function refreshSpeechInputMode(): Promise<void> {
    speechInputMode.value = await resolveSpeechInputMode().then(
      ({ inputMode }) => inputMode,
      () => 'hold' as const,
    )
  }

  const takeEngineError = useEngineErrors(speechInputMode, refreshSpeechInputMode)
  const hear = useHeardSpeech(speechInputMode, takeEngineError, options.sendSpokenMessage)
  // `press` is held back from the returned object, so outside callers reach it through
  // onVoicePointerDown and its checks.
  const { press, ...capture } = useHoldToTalk(room, {
    isCloud: () => speechInputMode.value === 'cloud_file',
    takeEngineError,
    hear,
  })
  const system = useSystemSpeech(room, speechInputMode, hear)

  const canSpeak = () =>
    !room.isReadOnly.value &&
    !room.quoteTarget.value &&
    room.conversationId.value !== '' &&
    capture.voiceCapturePhase.value === 'idle'

  function feelStart(): void {
    const now = Date.now()
    // With a touch at 1000 and its pointer event at 1060, the gap is 60 ms and the second stays
    // silent. At 1180 the gap is 180, no longer below the limit, and it plays again.
    if (now - lastHapticAt < SAME_PRESS_MS) return
    lastHapticAt = now
    void playHaptic('voice-start')
  }

  function prepare(): void {
    preloadHaptics()
    void prepareSpeechInput()
  }

  watch(
    options.isShown,
    (isShown) => {
      if (!isShown) return
      prepare()
      void refreshSpeechInputMode()
    },
    { immediate: true },
  )

  return {
    ...capture,
    ...system,
    speechInputMode,

    /** On some phones it comes a moment before the pointer event: they answer at once. */
    onVoiceTouchStart(): void {
      if (!canSpeak() || !supportsHoldToTalk(speechInputMode.value)) return
      prepare()
      capture.voiceOverlayActive.value = true
      feelStart()
    },

    onVoicePointerDown(event: PointerEvent): void {
      feelStart()
      if (room.isReadOnly.value) return
      // Comes before canSpeak because the system path makes its own checks for a quote, an empty
      // conversation and a request in flight.
      if (speechInputMode.value === 'system_activity') {
        event.preventDefault()
        void system.onVoiceSystemActivityClick()
      } else if (canSpeak() && !capture.isVoiceListening.value) {
        event.preventDefault()
        press(event)
      }
    },
  }
}
