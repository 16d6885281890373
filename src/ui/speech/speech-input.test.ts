import { beforeEach, expect, test, vi } from 'vitest'
import { createSpeechInputSession } from './speech-input'
import { persistCloudFileSpeechMode, readSpeechCloudOptIn, resolveSpeechInputMode } from './speech-input-mode'
import { prepareSpeechPlayback } from './speech-playback'
import { readSpeechRecordingAudio } from './speech-recording'

/**
 * vi.mock is moved above the imports, so its factory can only use what vi.hoisted has made by
 * then; hence the import inside it.
 */
const phone = await vi.hoisted(async () => new (await import('@/platform/fake-phone')).FakePhone())
vi.mock('@/platform/bridge', () => phone.bridge)

const unexpected = () => Promise.reject(new Error('not expected'))

/**
 * The session makes its own instance, so start leaves it in `current`, where a test can reach it.
 * The handlers do nothing until the session puts its own in their place.
 */
class Recognition {
  static current: Recognition
  onresult = (_event: object): void => undefined
  onerror = (_event: object): void => undefined
  onend = (): void => undefined
  start = (): void => void (Recognition.current = this)
  /**
   * Ends at once, so finish() settles without the test having to call onend.
   */
  stop = (): void => this.onend()
  /**
   * Reports an error as it happens, before abort() returns: the session must have noted the
   * cancellation by then.
   */
  abort = (): void => this.onerror({ error: 'aborted' })
  hear(...texts: string[]): void {
    // Each text becomes one result with a single alternative, the shape that the session reads
    // with each[0].
    this.onresult({ results: texts.map((transcript) => [{ transcript }]) })
  }
}

beforeEach(() => {
  phone.become('web')
  vi.stubGlobal('webkitSpeechRecognition', Recognition)
  // Vitest runs a function returned from beforeEach as the clean-up after the test.
  return () => vi.unstubAllGlobals()
})

test('a browser that corrects itself is taken at its last word', async () => {
  const session = createSpeechInputSession()
  await session.start()
  Recognition.current.hear('今天')
  Recognition.current.hear('今天天气')
  // Two results in one event: they replace '今天天气', are joined without a space, and the blank at
  // the end is trimmed.
  Recognition.current.hear('今天天气好。', '出门吗 ')
  expect(await session.finish()).toEqual({ transcript: '今天天气好。出门吗' })

  // The same session started again must not bring back the words of the first round.
  await session.start()
  expect(await session.finish()).toEqual({ transcript: '' })
})

// Both rows keep the word already heard. 'no-speech' counts as silence and adds no error;
// 'network' does, and as the event has no message, the code serves as the message too.
test.each([
  ['no-speech', { transcript: '嗯' }],
  ['network', { transcript: '嗯', errorCode: 'network', errorMessage: 'network' }],
])('listening that ends with "%s" before the finger lifts is told then', async (error, result) => {
  const session = createSpeechInputSession()
  await session.start()
  Recognition.current.hear('嗯')
  Recognition.current.onerror({ error })
  // The end after the error comes too late to change the result, which the error has settled.
  Recognition.current.onend()
  expect(await session.finish()).toEqual(result)
})

test('an aborted utterance leaves nothing, and a browser without recognition says so', async () => {
  const session = createSpeechInputSession()
  await session.start()
  Recognition.current.hear('算了')
  expect(await session.abort()).toEqual({ transcript: '', cancelled: true })
  // finish() after abort() gives the same cancelled result, not the words heard before.
  expect(await session.finish()).toEqual({ transcript: '', cancelled: true })

  vi.stubGlobal('webkitSpeechRecognition', undefined)
  const mute = createSpeechInputSession()
  await expect(mute.start()).rejects.toThrow('speech_recognition_unsupported')
  expect(await mute.finish()).toMatchObject({ errorMessage: '当前浏览器不支持语音输入' })
})

test('the phone records, reports the loudness and gives the recording away once', async () => {
  const files = new Map([['/tmp/a', btoa('sound')]])
  // The transcript has blanks to trim, the input mode is not one of the known ones and must be
  // dropped, and no audio type is given, so 'audio/mp4' is expected.
  const answer = { transcript: ' 你好 ', audioFilePath: '/tmp/a', durationMs: 900, inputMode: 'other' }
  phone.become('ios', {
    NativeSpeechInput: {
      isAvailable: async () => ({ available: true }),
      start: async () => undefined,
      stop: async () => answer,
      readAudioFile: async ({ path }: { path: string }) => ({ base64: files.get(path) }),
      deleteAudioFile: async ({ path }: { path: string }) => files.delete(path),
    },
  })
  const levels: number[] = []
  const session = createSpeechInputSession('zh-CN', { onLevel: (level) => levels.push(level) })
  await session.start()
  // 1.7 is cut to 1 and -1 raised to 0, the string is ignored, and 0.4 passes: four events, three
  // levels.
  for (const level of [1.7, '0.5', -1, 0.4]) phone.emit('NativeSpeechInput', 'speechInputLevel', { level })
  const spoken = await session.finish()
  expect(levels).toEqual([1, 0, 0.4])
  // Nobody listens for the level any more once the session has finished.
  expect(phone.emit('NativeSpeechInput', 'speechInputLevel')).toBe(0)
  expect(spoken).toMatchObject({ transcript: '你好', durationMs: 900, audioMimeType: 'audio/mp4' })
  expect(spoken.inputMode).toBeUndefined()
  expect(await (await readSpeechRecordingAudio(spoken))?.blob.text()).toBe('sound')
  // The first read deleted the file, so the phone now answers without base64 and the result is
  // null.
  expect(await readSpeechRecordingAudio(spoken)).toBeNull()
})

test("the phone isn't asked for what never began, nor left recording when let go too early", async () => {
  const abort = vi.fn(async () => undefined)
  // Takes the resolver of start, so that the test decides when the phone has begun.
  let begin = (): void => undefined
  phone.become('android', {
    NativeSpeechInput: {
      isAvailable: async () => ({ available: true }),
      start: () => new Promise<void>((resolve) => (begin = resolve)),
      stop: unexpected,
      abort,
    },
  })
  const session = createSpeechInputSession()
  // `stop` would reject, so this passes only if finish() leaves the phone alone before a start.
  expect(await session.finish()).toEqual({ transcript: '', cancelled: false })
  const started = session.start()
  // Waits until the session listens for levels, so that the abort falls into a start that is still
  // open.
  await vi.waitFor(() => expect(phone.emit('NativeSpeechInput', 'speechInputLevel')).toBe(1))
  await session.abort()
  begin()
  await started
  // The test aborts once, while start is pending; the second call to the phone keeps a recording
  // that begins late from running on.
  expect(abort).toHaveBeenCalledTimes(2)
  expect(await session.finish()).toEqual({ transcript: '', cancelled: true })
})

test('a sound of the page waits until the recording is closed', async () => {
  let close = (_answer: object): void => undefined
  const preparePlayback = vi.fn(async () => ({ active: true }))
  const stop = () => new Promise((resolve) => (close = resolve))
  const basics = { isAvailable: async () => ({ available: true }), start: async () => undefined, stop }
  phone.become('ios', { NativeSpeechInput: { ...basics, preparePlayback } })
  const session = createSpeechInputSession()
  await session.start()
  const finished = session.finish()
  const report = prepareSpeechPlayback()
  // A turn of the timer lets all pending promises run, so a playback call that did not wait would
  // have shown up by now.
  await new Promise((resolve) => setTimeout(resolve))
  expect(preparePlayback).not.toHaveBeenCalled()
  close({ cancelled: true })
  expect(await finished).toEqual({ transcript: '', cancelled: true })
  expect(await report).toMatchObject({ native: { active: true } })

  phone.become('ios', { NativeSpeechInput: basics })
  expect(await prepareSpeechPlayback()).toMatchObject({ skipped: 'native_method_missing' })
})

// On iOS both rows end in 'hold', whatever the phone reports. On Android 'system_activity' needs
// the phone's own screen and falls back to 'hold' without it.
test.each([
  ['ios', 'cloud_file', true, 'hold'],
  ['ios', 'system_activity', true, 'hold'],
  ['android', 'cloud_file', false, 'cloud_file'],
  ['android', 'system_activity', true, 'system_activity'],
  ['android', 'system_activity', false, 'hold'],
] as const)('%s that reports %s (own screen: %s) uses %s', async (platform, inputMode, screen, used) => {
  const answer = { available: true, inputMode, systemActivityAvailable: screen }
  phone.become(platform, { NativeSpeechInput: { isAvailable: async () => answer } })
  expect((await resolveSpeechInputMode()).inputMode).toBe(used)
})

test('an older phone app says that it lacks a function, a failing one that it fails', async () => {
  phone.become('android', { NativeSpeechInput: {} })
  expect(await readSpeechCloudOptIn()).toBe('unsupported')
  await expect(persistCloudFileSpeechMode()).rejects.toThrow('speech_mode_persist_unsupported')
  // A call that resolves can still be a failure: the phone answers with 'hold', and persisting
  // must reject.
  const setSpeechMode = async () => ({ inputMode: 'hold' })
  phone.become('android', { NativeSpeechInput: { getSpeechMode: unexpected, setSpeechMode } })
  await expect(readSpeechCloudOptIn()).rejects.toThrow('not expected')
  await expect(persistCloudFileSpeechMode()).rejects.toThrow('speech_mode_persist_failed')
})
