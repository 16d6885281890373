/*
 * Exercises voice playback with fake timers, a fake `Audio` and mocked session calls.
 * `phone.report` is the answer of both session calls, `phone.told` collects the reported error
 * names, and `tap` toggles one message with default values. The playback module keeps its state
 * between tests, so a stop after each one lets the next start with nothing playing.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import {
  isWechatVoiceMessagePlaying,
  releaseLocalVoiceUrl,
  stopWechatVoiceMessagePlayback,
  toggleWechatVoiceMessagePlayback,
  whenWechatVoicePlaybackEnds,
  type VoicePlaybackRequest,
} from './voice-playback'

/**
 * Hoisted because the mock factories below are moved above the imports and need this object by
 * then.
 */
const phone = vi.hoisted(() => ({ report: {} as { errorCode?: string }, told: vi.fn() }))
vi.mock('@/ui/speech/speech-playback', () => ({
  prepareSpeechPlayback: async () => phone.report,
  releaseSpeechWebMediaPlayback: async () => phone.report,
}))
// The rest of the module stays real, so `unloadAudio` works on the fake element.
vi.mock('@/ui/media/audio-primer', async (original) => ({
  ...(await original<object>()),
  playSilentPrimer: () => ({ done: Promise.resolve(), stop: () => undefined }),
}))
vi.mock('@/ui/media/audio-playback-telemetry', () => ({
  reportAudioPlaybackTelemetry: ({ errorName }: { errorName: string }) => phone.told(errorName),
}))

class FakeAudio extends EventTarget {
  static played: string[] = []
  static latest: FakeAudio
  src = ''
  /**
   * Notes the address at the moment of playing, which shows that `src` was set before.
   */
  play = vi.fn(async () => void FakeAudio.played.push(this.src))
  pause = vi.fn()
  load = vi.fn()
  removeAttribute = vi.fn()
  constructor() {
    super()
    FakeAudio.latest = this
  }
}

beforeEach(() => {
  vi.useFakeTimers()
  vi.stubGlobal('Audio', FakeAudio)
  FakeAudio.played = []
  phone.report = {}
  phone.told.mockClear()
})
afterEach(() => {
  stopWechatVoiceMessagePlayback()
  vi.useRealTimers()
  vi.unstubAllGlobals()
})

const tap = (messageId: string, more: Partial<VoicePlaybackRequest> = {}) =>
  toggleWechatVoiceMessagePlayback({
    messageId,
    voiceUrl: `/${messageId}`,
    blockSide: 'npc',
    fallbackDurationSeconds: 5,
    ...more,
  })

test('one message plays at a time, the latest tapped, and a second tap stops it', async () => {
  await tap('a')
  const ended = vi.fn()
  whenWechatVoicePlaybackEnds('a', ended)
  // 'b' becomes current and ends 'a', then waits for the audio session. 'c' replaces it during
  // that wait, so 'b' gives up before it makes an element.
  await Promise.all([tap('b'), tap('c')])
  expect(FakeAudio.played).toEqual(['/a', '/c'])
  expect(ended).toHaveBeenCalledOnce()
  expect(isWechatVoiceMessagePlaying('c')).toBe(true)
  // A stop with the id of another message must leave 'c' alone.
  stopWechatVoiceMessagePlayback('a')
  expect(isWechatVoiceMessagePlaying('c')).toBe(true)
  await tap('c')
  expect(isWechatVoiceMessagePlaying('c')).toBe(false)
  await tap('c')
  FakeAudio.latest.dispatchEvent(new Event('ended'))
  expect(isWechatVoiceMessagePlaying('c')).toBe(false)
})

test('a character without a recording speaks when asked, and only looks as if without a voice', async () => {
  const speak = (answer: () => Promise<string>, seconds = 5, id = 'a') =>
    tap(id, { voiceUrl: '', fallbackDurationSeconds: seconds, requestVoiceTts: answer })
  await speak(async () => '/spoken')
  expect(FakeAudio.played).toEqual(['/spoken'])
  await tap('a')

  const voiceless = () => Promise.reject(new Error('wechat_voice_tts_voice_missing'))
  // At 240 ms per second, 2 s gives 480 and is raised to 800, 5 s gives 1200, and 10 s gives 2400
  // and is cut to 1600.
  for (const [seconds, ms] of [
    [2, 800],
    [5, 1200],
    [10, 1600],
  ] as const) {
    await speak(voiceless, seconds)
    await vi.advanceTimersByTimeAsync(ms - 1)
    expect(isWechatVoiceMessagePlaying('a')).toBe(true)
    await vi.advanceTimersByTimeAsync(1)
    expect(isWechatVoiceMessagePlaying('a')).toBe(false)
  }

  // A wait of 3 s ends the attempt after 3000 ms. The address that arrives later finds it no
  // longer current, so nothing new is played.
  let answer = (_url: string): void => undefined
  const late = speak(() => new Promise((resolve) => (answer = resolve)), 3)
  await vi.advanceTimersByTimeAsync(3000)
  expect(isWechatVoiceMessagePlaying('a')).toBe(false)
  answer('/late')
  await late
  expect(FakeAudio.played).toEqual(['/spoken'])

  // A message with a 'temp:' id only pretends to play, without asking for a voice.
  const asked = vi.fn(async () => '/never')
  await speak(asked, 5, 'temp:1')
  expect(asked).not.toHaveBeenCalled()
  expect(isWechatVoiceMessagePlaying('temp:1')).toBe(true)
})

test('a phone that records plays nothing, and failures are reported', async () => {
  // For a character's message this code alone counts as a refusal: the attempt is reported and
  // ended before `play` is called.
  phone.report = { errorCode: 'speech_recording_active' }
  await tap('a')
  expect(isWechatVoiceMessagePlaying('a')).toBe(false)
  phone.report = {}
  await tap('b')
  FakeAudio.latest.dispatchEvent(new Event('error'))
  expect(isWechatVoiceMessagePlaying('b')).toBe(false)
  expect(phone.told.mock.calls.flat()).toEqual(['speech_recording_active', 'audio_error'])
  expect(FakeAudio.played).toEqual(['/b'])
})

test('a recording that plays is freed only after it has ended', async () => {
  const free = vi.spyOn(URL, 'revokeObjectURL')
  await tap('own', { voiceUrl: 'blob:own', blockSide: 'user' })
  // The address is still in use, so its release is put off until the stop below, which must free
  // it exactly once.
  expect(releaseLocalVoiceUrl('blob:own')).toBe(false)
  expect(free).not.toHaveBeenCalled()
  stopWechatVoiceMessagePlayback('own')
  expect(free.mock.calls).toEqual([['blob:own']])
  // An address that isn't playing is freed at once.
  expect(releaseLocalVoiceUrl('blob:other')).toBe(true)
})
