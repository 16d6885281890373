/*
 * Runs one press-to-talk capture from `start` to `finish` or `abort` and hands over either a
 * transcript or an error text. The phase decides which calls are accepted, and `serial` marks the
 * capture that still counts. Every wait is followed by a comparison with it, so an aborted capture
 * reports nothing. Hiding or leaving the page aborts too.
 */
import { onBeforeUnmount, ref, type Ref } from 'vue'
import { detectPlatformRuntime } from '@/platform/bridge'
import { speechFailureText } from '@/ui/speech/speech-errors'
import {
  createSpeechInputSession,
  isSpeechInputAvailable,
  prepareSpeechInput,
} from '@/ui/speech/speech-input'
import { discardSpeechAudioFile, readSpeechRecordingAudio } from '@/ui/speech/speech-recording'
import type { SpeechInputResult, SpeechInputSession } from '@/ui/speech/speech-types'
import { speechTranscribeErrorText, transcribeSpeechFile } from '@/ui/speech/transcribe-speech-file'

export type VoicePhase = 'idle' | 'starting' | 'holding' | 'finishing' | 'transcribing'

const LANGUAGE = 'zh-CN'
const SHORTEST_MS = 400
const FAILED = '语音识别失败，请重试'
const NOTHING_HEARD = '没有识别到声音'
const UNSUPPORTED = '当前设备不支持语音输入'

const START_TEXTS: readonly [code: string, text: string][] = [
  ['speech_permission_denied', '需要麦克风权限才能发语音'],
  ['realtime_voice_mic_busy', '语音通话中，无法录音'],
  ['speech_stop_in_flight', '语音还在处理，请稍后再试'],
  ['speech_recording_active', '正在录音中'],
  ['speech_recognition_unavailable', '本机暂不支持语音识别'],
  ['speech_recognition_unsupported', UNSUPPORTED],
]

/**
 * Name and message are joined because the codes may stand in either; a thrown string has no
 * message and is used whole.
 */
const textOfError = (error: unknown): string => {
  const { name = '', message = String(error) } = Object(error) as { name?: string; message?: string }
  return `${name} ${message}`
}
const startErrorText = (error: unknown): string =>
  START_TEXTS.find(([code]) => textOfError(error).includes(code))?.[1] ?? '无法开始语音识别'

function finishErrorText(spoken: SpeechInputResult): string {
  const { errorCode = '', errorMessage = '' } = spoken
  const said = `${errorCode} ${errorMessage}`
  if (said.includes('speech_audio_too_short')) return '说话时间太短，请再说一次'
  if (said.includes('speech_audio_empty')) return NOTHING_HEARD
  return speechFailureText(spoken, FAILED)
}

export interface MeetVoiceInput {
  phase: Readonly<Ref<VoicePhase>>
  /** How loud the user speaks, from 0 to 1. */
  level: Readonly<Ref<number>>
  supported: boolean
  prepare(): void
  start(): Promise<void>
  finish(cancel: boolean): Promise<void>
  abort(): void
}

/** Turns what the user says while holding the button into a line. */
export function useMeetVoiceInput({
  onTranscript,
  onError,
}: {
  onTranscript(text: string): void
  onError(message: string): void
}): MeetVoiceInput {
  const phase = ref<VoicePhase>('idle')
  const level = ref(0)
  const supported = isSpeechInputAvailable()
  const isAndroid = detectPlatformRuntime().platform === 'android'
  let session: SpeechInputSession | null = null
  // Kept so that `finish` can wait for a start that is still under way.
  let starting: Promise<void> = Promise.resolve()
  let startedAt = 0
  /** What an earlier capture still answers comes too late. */
  let serial = 0
  let isDisposed = false

  function rest(): void {
    level.value = 0
    phase.value = 'idle'
  }

  async function start(): Promise<void> {
    if (isDisposed || phase.value !== 'idle') return
    if (!supported) return onError(UNSUPPORTED)
    // Taken before the first wait; an abort or a later start raises `serial` and makes this
    // capture stale.
    const own = ++serial
    startedAt = Date.now()
    phase.value = 'starting'
    const onLevel = (heard: number): void => {
      const isHeard = own === serial && phase.value !== 'idle' && Number.isFinite(heard)
      // Limited to the range 0 to 1, so a reading of 1.7 shows as 1. Readings that arrive after
      // the end are dropped, or the level would stay up at rest.
      if (isHeard) level.value = Math.min(1, Math.max(0, heard))
    }
    const inputMode = isAndroid ? ({ inputMode: 'cloud_file' } as const) : {}
    try {
      session = createSpeechInputSession(LANGUAGE, { onLevel, ...inputMode })
      starting = session.start()
      await starting
      // The button may have been let go during the start; the phase is then `finishing` and must
      // not go back.
      if (own === serial && phase.value === 'starting') phase.value = 'holding'
    } catch (error) {
      if (own !== serial) return
      session = null
      // In `finishing` the phase is left alone: `finish` is waiting for this start and puts it to
      // rest itself.
      if (phase.value === 'starting' || phase.value === 'holding') rest()
      onError(startErrorText(error))
    }
  }

  async function finish(cancel: boolean): Promise<void> {
    if (isDisposed || (phase.value !== 'starting' && phase.value !== 'holding')) return
    if (!session) return rest()
    // A press of 300 ms is dropped without a message; from 400 ms on it counts as speech.
    if (cancel || Date.now() - startedAt < SHORTEST_MS) return abort()
    const own = serial
    const ending = session
    phase.value = 'finishing'
    await starting.catch(() => undefined) // the start has told of it
    if (own !== serial) return
    // The start failed meanwhile and cleared the session. Its error has been shown, so only the
    // phase is reset.
    if (session !== ending) return rest()
    session = null
    const result = await ending.finish().catch(() => null)
    const isLate = own !== serial
    // The audio file has to be discarded on these paths too, because they return before the
    // discard further down.
    if (result && (isLate || result.cancelled || result.errorCode)) discardSpeechAudioFile(result)
    if (isLate) return
    if (!result || result.cancelled || result.errorCode) {
      rest()
      // A cancelled capture ends silently; a rejected one has no result and gets the general text.
      if (!result?.cancelled) onError(result ? finishErrorText(result) : FAILED)
      return
    }
    phase.value = 'transcribing'
    const heard = await hear(result, () => own === serial)
    // Comes after `hear`, which may still need the recording, and before the check, so that a late
    // capture leaves no file either.
    discardSpeechAudioFile(result)
    if (own !== serial) return
    rest()
    if ('text' in heard) onTranscript(heard.text)
    else onError(heard.error)
  }

  async function hear(
    result: SpeechInputResult,
    isCurrent: () => boolean,
  ): Promise<{ text: string } | { error: string }> {
    const text = result.transcript.trim()
    // The recording is read only on Android, where the session was created for `cloud_file`, and
    // only if the transcript is blank.
    if (text || !isAndroid) return text ? { text } : { error: NOTHING_HEARD }
    const recording = await readSpeechRecordingAudio(result).catch(() => null)
    // An abort while the file was being read spares the transcription. The error returned then is
    // never shown, since `finish` sees the changed serial.
    if (!recording || !isCurrent()) return { error: result.errorMessage || '录音失败，请重试' }
    try {
      const words = await transcribeSpeechFile(recording.blob, recording.filename ?? 'jianmian-voice.m4a')
      return words.trim() ? { text: words.trim() } : { error: NOTHING_HEARD }
    } catch (error) {
      const isEmpty = textOfError(error).includes('speech_audio_empty')
      return { error: isEmpty ? NOTHING_HEARD : speechTranscribeErrorText(textOfError(error)) }
    }
  }

  function abort(): void {
    // Raised first, so whatever still waits in `start`, `finish` or `hear` finds itself outdated.
    // Calling this at rest does no harm.
    serial += 1
    const ending = session
    session = null
    rest()
    ending?.abort().catch(() => undefined) // nobody waits for it any more
  }

  const abortWhenHidden = (): void => void (document.hidden && abort())
  document.addEventListener('visibilitychange', abortWhenHidden)
  window.addEventListener('pagehide', abort)
  onBeforeUnmount(() => {
    document.removeEventListener('visibilitychange', abortWhenHidden)
    window.removeEventListener('pagehide', abort)
    abort()
    // From now on `start` and `finish` do nothing, even if a caller still holds them.
    isDisposed = true
  })

  return {
    phase,
    level,
    supported,
    prepare: () => void (supported && prepareSpeechInput(LANGUAGE)),
    start,
    finish,
    abort,
  }
}
