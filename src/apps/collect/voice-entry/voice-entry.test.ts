/*
 * Checks the web recorder and the entry composable on fake time, so that minutes of recording take
 * no real ones. The recorder tests feed sound by hand through an injected capture function. The
 * entry tests mount a throwaway component whose setup calls useVoiceEntry with a made-up recorder
 * handle.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { createApp, defineComponent, ref } from 'vue'
import { useVoiceEntry } from './use-voice-entry'
import type { VoiceRecorderHandle, VoiceRecording } from './voice-recording'
import { createResampler, startWebVoiceRecorder } from './web-voice-recorder'

beforeEach(() => void vi.useFakeTimers())
afterEach(() => void vi.useRealTimers())

test.each([
  [48_000, [0, 3, 6, 9]],
  [8_000, [0, 0, 1, 1, 2, 2, 3, 3, 4, 4, 5, 5, 6, 6, 7, 7, 8, 8, 9, 9]],
])('a microphone of %i Hz is brought to the recording’s own rate, over all blocks', (rate, taken) => {
  const resample = createResampler()
  const blocks = [Float32Array.of(0, 1, 2, 3, 4), Float32Array.of(5, 6, 7, 8, 9)]
  // At 48 000 Hz every third sample counts: the first block gives 0 and 3, and the next one is due
  // one sample into the second block, so 6 and 9 follow. At 8 000 Hz each sample is taken twice.
  expect(blocks.flatMap((block) => [...resample(block, rate)])).toEqual(taken)
})

test('a pause is in neither the sound nor its length', async () => {
  let hear = (_block: Float32Array, _rate: number): void => undefined
  const end = vi.fn()
  const recorder = await startWebVoiceRecorder(180_000, async (onBlock) => {
    hear = onBlock
    return end
  })
  const speak = () => hear(Float32Array.of(0.1, 0.1), 16_000)
  speak()
  vi.advanceTimersByTime(10_000)
  await recorder.pause()
  speak()
  vi.advanceTimersByTime(10_000)
  await recorder.resume()
  speak()
  vi.advanceTimersByTime(10_000)
  const recording = await recorder.stop()
  // Thirty seconds passed, ten of them paused. The two blocks heard outside the pause hold four
  // samples of two bytes each, after a WAV header of 44 bytes.
  expect(recording).toMatchObject({ durationMs: 20_000, blob: { size: 44 + 8 } })
  await expect(recorder.stop()).rejects.toThrow('录音已结束')
  await recorder.abort()
  expect(end).toHaveBeenCalledOnce()
})

/**
 * Given members replace the defaults, as they are spread last. The entry is set while app.mount
 * runs setup, so it is there on return.
 */
function mountEntry(recorder: Partial<VoiceRecorderHandle>) {
  const value = ref<VoiceRecording | null>(null)
  let entry!: ReturnType<typeof useVoiceEntry>
  const handle = {
    supportsPause: true,
    onLevel: () => () => undefined,
    pause: vi.fn(async () => undefined),
    resume: vi.fn(async () => undefined),
    stop: vi.fn(async () => ({ durationMs: 1, cleanup: vi.fn() }) as unknown as VoiceRecording),
    abort: vi.fn(async () => undefined),
    ...recorder,
  }
  const app = createApp(
    defineComponent({
      setup() {
        entry = useVoiceEntry({
          value: () => value.value,
          onChange: (recording) => (value.value = recording),
          onRecording: () => undefined,
          create: async () => handle,
        })
        return () => null
      },
    }),
  )
  app.mount(document.createElement('div'))
  return { app, entry, handle, value }
}

test('a recording ends by itself after three minutes, pauses not counted', async () => {
  const { app, entry, handle, value } = mountEntry({})
  await entry.press()
  await vi.advanceTimersByTimeAsync(100_000)
  await entry.press()
  await vi.advanceTimersByTimeAsync(60_000)
  expect(entry.elapsedMs.value).toBe(100_000)
  await entry.press()
  // With the 100 seconds before the pause this makes 179, just short of the limit; the next 1.2
  // seconds go past it.
  await vi.advanceTimersByTimeAsync(79_000)
  expect(handle.stop).not.toHaveBeenCalled()
  await vi.advanceTimersByTimeAsync(1_200)
  expect(value.value).toMatchObject({ durationMs: 1 })
  app.unmount()
})

test('a recording that can’t be saved is thrown away, and one whose panel has gone as well', async () => {
  const broken = mountEntry({ supportsPause: false, stop: () => Promise.reject(new Error('disk')) })
  await broken.entry.press()
  // Without pausing, the second press has to save, and here saving fails.
  await broken.entry.press()
  expect(broken.entry.errorText.value).toBe('录音保存失败')
  expect(broken.handle.abort).toHaveBeenCalledOnce()
  broken.app.unmount()

  const left = mountEntry({})
  // Not awaited, so the panel goes while the recorder is still being created.
  const starting = left.entry.press()
  left.app.unmount()
  await starting
  expect(left.handle.abort).toHaveBeenCalledOnce()
})
