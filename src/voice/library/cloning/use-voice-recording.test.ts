/*
 * Runs useVoiceRecording in an effect scope with a faked microphone and AudioContext, and with
 * fake timers so that thirty seconds pass at once. hear passes samples to the processor's callback
 * in place of the browser. The last test checks encodeMonoWav by itself.
 */
import { effectScope, ref, type EffectScope } from 'vue'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { encodeMonoWav } from './microphone-recording'
import { useVoiceRecording } from './use-voice-recording'

vi.mock('@/platform/haptics', () => ({ playHaptic: vi.fn() }))

const error = ref('')
const onRecorded = vi.fn<(file: File) => void>()
const track = { readyState: 'live', stop: vi.fn() }
const getUserMedia = vi.fn()
/**
 * Gives back its argument, as connect does in Web Audio, so calls can be chained.
 */
const node = { connect: (next: unknown) => next, disconnect: vi.fn() }
const processor = { ...node, onaudioprocess: null as ((event: object) => void) | null }
let scope: EffectScope
let recording: ReturnType<typeof useVoiceRecording>

beforeEach(() => {
  vi.useFakeTimers()
  vi.clearAllMocks()
  error.value = ''
  // The test of a refused microphone makes this reject, so a working answer is set again before
  // each test.
  getUserMedia.mockResolvedValue({ getTracks: () => [track] })
  vi.stubGlobal('navigator', { mediaDevices: { getUserMedia } })
  vi.stubGlobal(
    'AudioContext',
    class {
      sampleRate = 8000
      createMediaStreamSource = () => node
      createScriptProcessor = () => processor
      close = async () => undefined
    },
  )
  scope = effectScope()
  recording = scope.run(() =>
    useVoiceRecording({ error, isPageBusy: () => false, onBegin: vi.fn(), onRecorded }),
  )!
})
afterEach(() => {
  // Disposal closes the recording while the fake timers and globals are still in place.
  scope.stop()
  vi.unstubAllGlobals()
  vi.useRealTimers()
})

function hear(...samples: number[]): void {
  const buffer = { getChannelData: () => new Float32Array(samples) }
  processor.onaudioprocess?.({
    inputBuffer: buffer,
    outputBuffer: { getChannelData: () => new Float32Array(1) },
  })
}

test('too short a try keeps the microphone; the next one ends by itself after thirty seconds', async () => {
  await recording.open()
  recording.begin()
  hear(0.1)
  // 9.9 seconds are rounded down to 9, one short of the minimum.
  await vi.advanceTimersByTimeAsync(9900)
  recording.end()
  expect([error.value, recording.isOpen.value, track.stop.mock.calls.length]).toEqual([
    '请至少录制 10 秒',
    true,
    0,
  ])
  recording.begin()
  hear(0.5, -1)
  // The timer has ended the recording at thirty seconds, so the call to end below finds nothing to
  // do and the file is handed over once.
  await vi.advanceTimersByTimeAsync(31_000)
  recording.end()
  expect(onRecorded).toHaveBeenCalledOnce()
  // 44 bytes of header and two samples of two bytes make 48; the 0.1 from the first try isn't
  // among them.
  expect(onRecorded.mock.lastCall?.[0]).toMatchObject({ name: 'recorded-voice.wav', size: 48 })
  expect([recording.isOpen.value, track.stop.mock.calls.length]).toEqual([false, 1])
})

test('a microphone that is refused or missing is told', async () => {
  // The name is plain Error, so the message has to give the refusal away, even with two spaces in
  // it.
  getUserMedia.mockRejectedValue(new Error('Permission  denied'))
  await recording.open()
  expect(error.value).toBe('需要麦克风权限才能录音，请在系统设置中允许后重试')
  vi.stubGlobal('navigator', {})
  await recording.open()
  expect([error.value, recording.isOpen.value]).toEqual(['当前设备不支持录音', false])
})

test('the pieces follow each other in one file', async () => {
  const wav = encodeMonoWav([new Float32Array([-1, 1]), new Float32Array([0.5])], 48_000)
  const view = new DataView(await wav.arrayBuffer())
  expect([44, 46, 48].map((at) => view.getInt16(at, true))).toEqual([-32_768, 32_767, 16_383])
  // The size field leaves out the first eight bytes: 44 + 3 × 2 - 8 = 42.
  expect([view.getUint32(4, true), view.getUint32(24, true)]).toEqual([42, 48_000])
})
