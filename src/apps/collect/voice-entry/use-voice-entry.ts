/*
 * Steers one voice recording for the entry form: start, pause, resume, stop and throw away, with
 * the time and level bars to show meanwhile. The recorder is held here only while it runs; release
 * takes it out of the shared state, and the caller then stops or aborts it. A finished recording
 * belongs to the form, read through value and replaced through onChange. Time is reckoned from the
 * clock rather than by counting ticks, so late ticks don't distort it.
 */
import { computed, onBeforeUnmount, ref } from 'vue'
import { friendlyErrorText } from '@/core/error-texts'
import { useAppLifecycle } from '@/platform/app-lifecycle'
import { useDialog } from '@/ui/dialog/use-dialog'
import { MICROPHONE_BUSY_TEXT, MICROPHONE_DENIED_TEXT, RECORDER_MISSING_TEXT } from './native-voice-recorder'
import { createVoiceRecorder, VOICE_ENTRY_MAX_MS } from './voice-recorder'
import type { VoiceRecorderHandle, VoiceRecording } from './voice-recording'

export const LEVEL_BARS = 40
const LEVEL_MS = 80
const TICK_MS = 200
const OWN_TEXTS = [RECORDER_MISSING_TEXT, MICROPHONE_BUSY_TEXT, MICROPHONE_DENIED_TEXT]

/** One recording of a notebook entry, from the first word to the last. */
export function useVoiceEntry({
  value,
  onChange,
  onRecording,
  create = createVoiceRecorder,
}: {
  value: () => VoiceRecording | null
  onChange: (recording: VoiceRecording | null) => void
  onRecording: (isRecording: boolean) => void
  create?: typeof createVoiceRecorder
}) {
  const { confirm } = useDialog()
  const isRecording = ref(false)
  const isPaused = ref(false)
  const isStarting = ref(false)
  const canPause = ref(false)
  const levels = ref<number[]>([])
  const elapsedMs = ref(0)
  const errorText = ref('')

  let recorder: VoiceRecorderHandle | null = null
  let stopLevels: (() => void) | undefined
  let timer: ReturnType<typeof setInterval> | undefined
  let startedAt = 0
  let pausedMs = 0
  let pausedAt = 0
  let lastLevelAt = 0
  let isGone = false

  const fail = (error: unknown, fallback: string): void => {
    // Texts already meant for the user are shown as they are; other errors go through the general
    // wording.
    const own = OWN_TEXTS.find((text) => error instanceof Error && error.message === text)
    errorText.value = own ?? friendlyErrorText(error, { fallback })
  }

  function measure(): void {
    const now = Date.now()
    const pausing = isPaused.value ? now - pausedAt : 0
    // Paused time is taken off. Started at 0 and paused at 10 000, a look at 15 000 gives 15 000 -
    // 0 - 5 000 = 10 000, so the clock stands still.
    elapsedMs.value = Math.min(VOICE_ENTRY_MAX_MS, now - startedAt - pausedMs - pausing)
    // Reaching the limit ends the recording as a tap on stop would, and keeps it.
    if (elapsedMs.value >= VOICE_ENTRY_MAX_MS && isRecording.value) void stop()
  }
  function tick(): void {
    clearInterval(timer)
    timer = setInterval(measure, TICK_MS)
  }
  function keepLevel(level: number): void {
    const now = Date.now()
    // At most one level in 80 ms is kept, so the bars move at a steady pace however often the
    // recorder reports.
    if (!isRecording.value || isPaused.value || now - lastLevelAt < LEVEL_MS) return
    lastLevelAt = now
    levels.value = [...levels.value, level].slice(-LEVEL_BARS)
  }

  /** Lets go of the recorder; whoever asks ends it. */
  function release(): VoiceRecorderHandle | null {
    // Taken out before anything is awaited, so a second stop finds no recorder and can't end the
    // same one twice.
    const released = recorder
    const wasRecording = isRecording.value
    recorder = null
    isRecording.value = isPaused.value = false
    clearInterval(timer)
    stopLevels?.()
    if (wasRecording) onRecording(false)
    return released
  }
  function discard(): void {
    const old = value()
    if (!old) return
    old.cleanup()
    onChange(null)
  }

  async function start(): Promise<void> {
    if (isStarting.value || isRecording.value) return
    errorText.value = ''
    isStarting.value = true
    try {
      const created = await create({ maxDurationMs: VOICE_ENTRY_MAX_MS })
      // The form may have closed while the microphone was being opened; the new recorder would
      // then have no owner.
      if (isGone) return void (await created.abort())
      // The earlier recording goes only once a new recorder runs, so a refused microphone doesn't
      // cost the user what they had.
      discard()
      recorder = created
      canPause.value = created.supportsPause
      levels.value = []
      elapsedMs.value = pausedMs = lastLevelAt = 0
      startedAt = Date.now()
      isRecording.value = true
      isPaused.value = false
      onRecording(true)
      stopLevels = created.onLevel(keepLevel)
      tick()
    } catch (error) {
      if (!isGone) fail(error, '无法开始录音')
    } finally {
      isStarting.value = false
    }
  }

  async function pause(): Promise<void> {
    if (!recorder || !isRecording.value || isPaused.value || !canPause.value) return
    measure()
    pausedAt = Date.now()
    // Set before the recorder answers, so levels stop at once and a second call returns early.
    isPaused.value = true
    clearInterval(timer)
    try {
      await recorder.pause()
    } catch (error) {
      // The recording went on, so the clock does too; pausedMs is untouched and the failed attempt
      // counts as recorded time.
      isPaused.value = false
      tick()
      fail(error, '无法暂停')
    }
  }

  async function resume(): Promise<void> {
    if (!recorder || !isPaused.value) return
    try {
      await recorder.resume()
      // Added only after the recorder has resumed. If that fails, pausedAt still marks the
      // beginning of the pause and a later try counts all of it.
      pausedMs += Date.now() - pausedAt
      isPaused.value = false
      tick()
    } catch (error) {
      fail(error, '无法继续录音')
    }
  }

  async function stop(): Promise<VoiceRecording | null> {
    const stopping = release()
    // With nothing running, the answer is the recording the form already has, if there is one.
    if (!stopping) return value()
    try {
      const recording = await stopping.stop()
      // Nobody is left to take the recording, so its preview link and file are let go here.
      if (isGone) {
        recording.cleanup()
        return null
      }
      onChange(recording)
      return recording
    } catch (error) {
      fail(error, '录音保存失败')
      levels.value = []
      await stopping.abort()
      return null
    }
  }

  /** True when nothing is left of the recording. */
  async function throwAway(): Promise<boolean> {
    if (isStarting.value) return false
    // Remembers whether the pause came from this question, so that declining doesn't resume a
    // recording the user had paused.
    const pausesHere = isRecording.value && !isPaused.value && canPause.value
    if (pausesHere) await pause()
    const isMeant = await confirm({
      title: '放弃这段录音？',
      confirmText: '放弃',
      cancelText: '取消',
      variant: 'danger',
    })
    if (!isMeant) {
      // The recording may have ended while the question was open.
      if (pausesHere && isRecording.value) await resume()
      return false
    }
    const aborted = release()
    elapsedMs.value = 0
    levels.value = []
    await aborted?.abort()
    // A finished recording from before is thrown away too, not only the running one.
    discard()
    return true
  }

  useAppLifecycle({ trackConnectivity: false, onPause: () => void pause() })
  onBeforeUnmount(() => {
    // Set before the release, so a start or stop still waiting sees it and clears up its own
    // result.
    isGone = true
    void release()?.abort()
  })

  return {
    isRecording,
    isPaused,
    isStarting,
    canPause,
    levels,
    elapsedMs,
    errorText,
    bars: computed(() => Array.from({ length: LEVEL_BARS }, (_, bar) => levelHeight(levels.value[bar] ?? 0))),
    stop,
    throwAway,
    press(): Promise<unknown> {
      // Asked first, because a paused recording still counts as recording and would otherwise be
      // paused again.
      if (isPaused.value) return resume()
      if (!isRecording.value) return start()
      return canPause.value ? pause() : stop()
    },
  }
}

/** Quiet speech is to be seen as well. */
function levelHeight(level: number): number {
  // The root lifts low levels: 0.25 gives 0.16 + 0.5 × 0.84 = 0.58. Silence keeps a bar of 0.16,
  // and 1 fills it.
  return Math.max(0.16, Math.min(1, 0.16 + Math.sqrt(level) * 0.84))
}
