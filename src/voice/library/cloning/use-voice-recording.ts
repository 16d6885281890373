/*
 * Records from the microphone while the button is held and hands the result over as a WAV file.
 * open gets the stream, begin and end can be repeated on it, and close gives it up. A try under
 * ten seconds is refused but keeps the stream; at thirty seconds the timer calls end by itself.
 * Microphone failures land in the shared error line.
 */
import { onScopeDispose, ref, type Ref } from 'vue'
import { playHaptic } from '@/platform/haptics'
import { encodeMonoWav, recordMicrophone, type MicrophoneRecording } from './microphone-recording'

export const MIN_SECONDS = 10
export const MAX_SECONDS = 30
const TICK_MS = 250
/**
 * Lets the level sink step by step: after a peak of 1, silence shows 0.72, then about 0.52.
 */
const FADE = 0.72

interface RecordingDeps {
  /** The page's error line. */
  error: Ref<string>
  isPageBusy(): boolean
  /** Nothing else may be heard. What was there before stays until the new sample is long enough. */
  onBegin(): void
  onRecorded(file: File): void
}

/** A sample spoken on the spot, for as long as the button is held. */
export function useVoiceRecording({ error, isPageBusy, onBegin, onRecorded }: RecordingDeps) {
  const isOpen = ref(false)
  const isRequesting = ref(false)
  const isRecording = ref(false)
  const seconds = ref(0)
  const level = ref(0)
  let stream: MediaStream | null = null
  let recording: MicrophoneRecording | null = null
  let startedAt = 0
  let timer: ReturnType<typeof setInterval> | undefined
  let isLeft = false

  // A stream whose tracks have all ended, as when the device is unplugged, doesn't count.
  const hasMicrophone = () => stream?.getTracks().some(({ readyState }) => readyState === 'live') ?? false
  const passed = () => Math.floor((Date.now() - startedAt) / 1000)

  function releaseMicrophone(): void {
    stream?.getTracks().forEach((track) => track.stop())
    stream = null
  }

  // Keeps the stream, so the next try needs no new request for the microphone.
  function endCapture(): void {
    clearInterval(timer)
    recording?.stop()
    recording = null
    isRecording.value = false
    level.value = 0
  }

  function close(): void {
    endCapture()
    releaseMicrophone()
    isOpen.value = false
  }

  async function open(): Promise<void> {
    if (isPageBusy() || isRequesting.value) return
    error.value = ''
    isRequesting.value = true
    try {
      if (!hasMicrophone()) stream = await requestMicrophone()
      // The page may have gone while the user was being asked. Its close ran before this stream
      // existed, so the tracks must be stopped here or the microphone would stay on.
      if (isLeft) return releaseMicrophone()
      seconds.value = level.value = 0
      isOpen.value = true
    } catch (failure) {
      error.value = microphoneErrorText(failure)
    } finally {
      isRequesting.value = false
    }
  }

  function begin(): void {
    if (isRecording.value || isPageBusy()) return
    error.value = ''
    void playHaptic('voice-start')
    if (!stream || !hasMicrophone()) return void (error.value = '麦克风已断开，请关闭后重试')
    try {
      // Started before onBegin, so a failure here leaves what is playing alone.
      recording = recordMicrophone(stream, (loudness) => {
        level.value = Math.max(level.value * FADE, loudness)
      })
      onBegin()
      seconds.value = level.value = 0
      startedAt = Date.now()
      isRecording.value = true
      timer = setInterval(() => {
        // Ticks come every 250 ms and can overshoot, so the shown seconds are capped.
        seconds.value = Math.min(MAX_SECONDS, passed())
        if (passed() >= MAX_SECONDS) end()
      }, TICK_MS)
    } catch (failure) {
      endCapture()
      error.value = microphoneErrorText(failure)
    }
  }

  /** Too short a try leaves everything ready for the next one. */
  function end(): void {
    // Letting go of the button after the timer has already ended the recording does nothing.
    if (!isRecording.value || !recording) return
    // Taken out first, because endCapture sets recording to null.
    const { chunks, sampleRate } = recording
    const duration = Math.max(seconds.value, passed())
    endCapture()
    if (!chunks.length) return void (error.value = '录音失败，请重试')
    if (duration < MIN_SECONDS) return void (error.value = `请至少录制 ${MIN_SECONDS} 秒`)
    // The microphone is released before the file is passed on.
    close()
    onRecorded(new File([encodeMonoWav(chunks, sampleRate)], 'recorded-voice.wav', { type: 'audio/wav' }))
  }

  onScopeDispose(() => {
    isLeft = true
    close()
  })

  return { isOpen, isRequesting, isRecording, seconds, level, error, open, begin, end, close }
}

export type VoiceRecording = ReturnType<typeof useVoiceRecording>

async function requestMicrophone(): Promise<MediaStream> {
  // Missing where the page isn't served safely.
  const devices = navigator.mediaDevices as MediaDevices | undefined
  if (!devices?.getUserMedia) throw new Error('当前设备不支持录音')
  return devices.getUserMedia({ audio: true })
}

function microphoneErrorText(error: unknown): string {
  // Something thrown that isn't an Error is turned into text; null and undefined become an empty
  // message, which ends in the general one below.
  const { name = '', message = '' } = error instanceof Error ? error : { message: String(error ?? '') }
  const isRefused =
    /^(NotAllowed|PermissionDenied)Error$/.test(name) ||
    /permission\s*denied|notallowed|麦克风|microphone/i.test(message)
  return isRefused ? '需要麦克风权限才能录音，请在系统设置中允许后重试' : message || '无法开始录音'
}
