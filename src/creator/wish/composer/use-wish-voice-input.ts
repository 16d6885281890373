import { onScopeDispose, readonly, ref } from 'vue'
import { detectPlatformRuntime } from '@/platform/bridge'
import { createSpeechInputSession, isSpeechInputAvailable } from '@/ui/speech/speech-input'
import { discardSpeechAudioFile, readSpeechRecordingAudio } from '@/ui/speech/speech-recording'
import type { SpeechInputResult, SpeechInputSession } from '@/ui/speech/speech-types'
import { speechTranscribeErrorText, transcribeSpeechFile } from '@/ui/speech/transcribe-speech-file'
import { insertSpoken } from './insert-spoken'

/** `reveal`: the recording is done and becomes text. */
export type WishVoicePhase = 'idle' | 'listening' | 'reveal'

const BARS = 12
const REST_LEVEL = 0.2
const HEARD_LEVEL = 0.18
const BEAT_MS = 90
const SILENCE_MS = 1500
const LONGEST_MS = 30_000
/** A tap that ends sooner was none. */
const SHORTEST_MS = 400

const still = () => Array.from({ length: BARS }, () => REST_LEVEL)

/** Without a reported level the bars move by themselves. */
function barLevel(bar: number, heard: number): number {
  const chance = Math.random()
  if (heard >= 0) return Math.min(1, heard * 0.85 + chance * 0.15)
  return Math.min(1, 0.15 + chance * 0.55 * (0.55 + 0.45 * Math.sin(Date.now() / 260 + bar / 2)))
}

/** What was said. An error's message is for the user. */
async function wordsOf(result: SpeechInputResult | null): Promise<string> {
  const words = result?.transcript.trim() ?? ''
  const isRecording =
    detectPlatformRuntime().platform === 'android' && result?.inputMode === 'cloud_file' && !result.cancelled
  if (words || !result || !isRecording) return words
  if (result.errorCode) throw new Error(result.errorMessage || '语音识别失败，请重试')
  const recording = await readSpeechRecordingAudio(result).catch(() => null)
  if (!recording) throw new Error(result.errorMessage || '录音失败，请重试')
  const heard = await transcribeSpeechFile(recording.blob, recording.filename || 'wish-voice.m4a').catch(
    (error: unknown) => {
      throw new Error(speechTranscribeErrorText(error instanceof Error ? error.message : String(error)))
    },
  )
  if (!heard.trim()) throw new Error('未识别到内容')
  return heard.trim()
}

export function useWishVoiceInput(
  getText: () => string,
  setText: (text: string) => void,
  showMessage: (message: string) => void,
) {
  const phase = ref<WishVoicePhase>('idle')
  const levels = ref(still())
  let session: SpeechInputSession | null = null
  let beat: ReturnType<typeof setInterval> | undefined
  let startedAt = 0
  let heardAt = 0
  let lastLevel = -1
  let insertAt = 0
  /** What an earlier capture still answers comes too late. */
  let run = 0

  function rest(): void {
    clearInterval(beat)
    levels.value = still()
  }

  function onLevel(level: number): void {
    lastLevel = level
    if (level > HEARD_LEVEL) heardAt = Date.now()
  }

  function onBeat(): void {
    levels.value = levels.value.map((_, bar) => barLevel(bar, lastLevel))
    const isSilent = heardAt > 0 && Date.now() - heardAt > SILENCE_MS
    if (isSilent || Date.now() - startedAt > LONGEST_MS) void stopListening()
  }

  async function startListening(): Promise<void> {
    if (phase.value !== 'idle') return
    if (!isSpeechInputAvailable()) return showMessage('当前设备不支持语音输入')
    const own = ++run
    startedAt = Date.now()
    heardAt = 0
    lastLevel = -1
    insertAt = getText().length
    phase.value = 'listening'
    beat = setInterval(onBeat, BEAT_MS)
    const isAndroid = detectPlatformRuntime().platform === 'android'
    try {
      session = createSpeechInputSession('zh-CN', { onLevel, ...(isAndroid && { inputMode: 'cloud_file' }) })
      await session.start()
    } catch {
      if (own !== run) return
      session = null
      rest()
      phase.value = 'idle'
      showMessage('语音输入启动失败，请重试')
    }
  }

  async function stopListening(): Promise<void> {
    if (phase.value !== 'listening') return
    if (Date.now() - startedAt < SHORTEST_MS) return abortListening()
    rest()
    phase.value = 'reveal'
    const own = run
    const result = (await session?.finish().catch(() => null)) ?? null
    try {
      if (own !== run) return
      session = null
      const words = await wordsOf(result)
      if (own !== run) return
      if (words) setText(insertSpoken(getText(), insertAt, words))
      else showMessage('没听到声音，请再说一次')
    } catch (error) {
      if (own === run) showMessage((error as Error).message)
    } finally {
      if (result) discardSpeechAudioFile(result)
      if (own === run) phase.value = 'idle'
    }
  }

  function abortListening(): void {
    run += 1
    rest()
    phase.value = 'idle'
    session?.abort().catch(() => undefined) // nobody waits for it any more
    session = null
  }
  onScopeDispose(abortListening)

  return { phase: readonly(phase), levels: readonly(levels), startListening, stopListening, abortListening }
}
