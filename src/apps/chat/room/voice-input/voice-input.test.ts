/*
 * Drives useVoiceInput and useVoiceMode against a fake phone whose speech plugin is overridden
 * where a test needs it. openVoice builds a room from refs, runs the composable in an effect scope
 * and returns helpers to press, let go and read what was sent. Time is faked, so a test moves the
 * clock itself to let pending work settle before it looks at phase, texts or toasts.
 */
import { effectScope, ref, shallowRef } from 'vue'
import { beforeEach, expect, test, vi } from 'vitest'
import { setHapticsEnabled } from '@/platform/haptics'
import type { SpeechInputResult } from '@/ui/speech/speech-types'
import type { RoomConversation } from '../contracts'
import { countdownAt } from './hold-to-talk-texts'
import { useVoiceInput } from './use-voice-input'
import { useVoiceMode } from './use-voice-mode'

/**
 * Mock factories are lifted above the static imports, so the phone they use is made in vi.hoisted
 * with a dynamic import of its own.
 */
const phone = await vi.hoisted(async () => new (await import('@/platform/fake-phone')).FakePhone())
vi.mock('@/platform/bridge', () => phone.bridge)
const told = vi.hoisted(() => ({ toast: vi.fn(), alert: vi.fn(async () => undefined) }))
vi.mock('@/ui/toast/global-toast', () => ({ showCwGlobalToast: told.toast }))
vi.mock('@/ui/dialog/use-dialog', () => ({ useDialog: () => told }))
vi.mock('@/core/session/access', () => ({ getAccessToken: () => 'key' }))

/**
 * Advancing the clock asynchronously also lets pending promise chains run, so this serves as the
 * wait for any short step.
 */
const started = () => vi.advanceTimersByTimeAsync(20)

function openVoice(plugin: Record<string, unknown>, android = true) {
  phone.become(android ? 'android' : 'ios', {
    NativeSpeechInput: {
      isAvailable: async () => ({ available: true }),
      prepare: async () => undefined,
      start: async () => undefined,
      stop: async () => ({ transcript: '你好', durationMs: 1200 }),
      abort: async () => undefined,
      ...plugin,
    },
  })
  const conversationId = ref('dm:me:ann')
  const room = {
    conversationId,
    isReadOnly: ref(false),
    isGroup: ref(false),
    directContext: ref(null),
    quoteTarget: ref<object | null>(null),
  }
  const sent = vi.fn<(spoken: SpeechInputResult, to: { conversationId?: string }) => void>()
  // Gives watchers and disposal hooks an owner outside a component; leave() stops it.
  const scope = effectScope()
  const voice = scope.run(() =>
    useVoiceInput(room as unknown as RoomConversation, {
      isShown: () => true,
      sendSpokenMessage: sent,
    }),
  )!
  return {
    ...voice,
    room,
    // Each sent message is reduced to its transcript and the conversation it was addressed to.
    texts: () => sent.mock.calls.map(([{ transcript }, to]) => [transcript, to.conversationId]),
    press: () => voice.onVoicePointerDown(new PointerEvent('pointerdown', { pointerId: 1, clientY: 800 })),
    letGo: (clientY = 800) => window.dispatchEvent(new PointerEvent('pointerup', { pointerId: 1, clientY })),
    leave: () => scope.stop(),
  }
}

beforeEach(() => {
  vi.useFakeTimers()
  setHapticsEnabled(false)
  // The toast and alert mocks are shared by the tests, which count their calls, so the records
  // must start empty.
  vi.clearAllMocks()
  // Vitest runs a function returned from beforeEach as cleanup after the test.
  return () => vi.useRealTimers()
})

test('a minute is enough: then it is sent as if the finger had been lifted', async () => {
  const voice = openVoice({})
  voice.press()
  await started()
  // With the 20 ms of started(), 59,020 ms have passed, still short of the minute.
  await vi.advanceTimersByTimeAsync(59_000)
  expect([voice.voiceCapturePhase.value, voice.texts()]).toEqual(['recording', []])
  // Now 60,020 ms have passed. Nothing is awaited after the letGo below, so the one message must
  // have been sent by the time limit itself, and lifting the finger must not add a second.
  await vi.advanceTimersByTimeAsync(1000)
  voice.letGo()
  expect([voice.voiceCapturePhase.value, voice.texts()]).toEqual(['idle', [['你好', 'dm:me:ann']]])
  // The text begins with 10 seconds left. At 50,001 ms the remaining 9,999 ms round up to 10, and
  // at 60,000 ms it stays at 1 instead of reaching 0.
  expect([49_999, 50_000, 50_001, 59_999, 60_000].map((ms) => countdownAt(ms, false))).toEqual([
    '',
    '10 秒后自动发送',
    '10 秒后自动发送',
    '1 秒后自动发送',
    '1 秒后自动发送',
  ])
  voice.leave()
})

test('let go before the microphone was open, nothing is sent and nothing stays open', async () => {
  let open = (): void => undefined
  const abort = vi.fn(async () => undefined)
  // start stays pending until open() is called, which puts the release between the press and the
  // opened microphone.
  const voice = openVoice({ start: () => new Promise<void>((resolve) => (open = resolve)), abort })
  voice.press()
  await started()
  voice.letGo()
  open()
  await started()
  expect([voice.texts(), voice.voiceCapturePhase.value, voice.voiceOverlayActive.value]).toEqual([
    [],
    'idle',
    false,
  ])
  expect(abort).toHaveBeenCalled()
  voice.leave()
})

test('what the server hears is sent to the chat in which it was said', async () => {
  let answer = (_answer: Response): void => undefined
  // The request hangs until answer() is called, leaving time to change the chat while
  // transcribing.
  vi.stubGlobal('fetch', () => new Promise((resolve) => (answer = resolve)))
  const voice = openVoice({
    isAvailable: async () => ({ available: true, inputMode: 'cloud_file' }),
    stop: async () => ({ audioFilePath: '/a', inputMode: 'cloud_file' }),
    readAudioFile: async () => ({ base64: btoa('sound') }),
    deleteAudioFile: async () => undefined,
  })
  // The mode is 'hold' until the lookup settles, so the press has to wait for 'cloud_file'.
  await started()
  voice.press()
  await started()
  voice.letGo()
  await started()
  expect([voice.voiceCapturePhase.value, voice.voiceOverlayActive.value]).toEqual(['transcribing', true])
  // The recording was made in ann's chat; the answer arrives with bob's chat open and must still
  // go to ann, with its surrounding spaces trimmed.
  voice.room.conversationId.value = 'dm:me:bob'
  answer(Response.json({ transcript: ' 到了 ' }))
  await started()
  expect([voice.texts(), voice.voiceCapturePhase.value]).toEqual([[['到了', 'dm:me:ann']], 'idle'])
  vi.unstubAllGlobals()
  voice.leave()
})

test('a phone without a recogniser of its own is offered another one once', async () => {
  const start = () => Promise.reject(new Error('speech_engine_denied'))
  const voice = openVoice({ start, setSpeechMode: async () => ({ inputMode: 'hold' }) })
  // Both attempts are refused: the dialog appears for one of them, the toast for both.
  for (let attempt = 0; attempt < 2; attempt += 1) {
    voice.press()
    await started()
    voice.letGo()
  }
  expect(told.alert).toHaveBeenCalledTimes(1)
  expect(told.toast.mock.calls).toEqual(Array(2).fill(['无法切换到Velmora语音识别，请更新应用']))

  const iphone = openVoice({ start: () => Promise.reject(new Error('speech_permission_denied')) }, false)
  iphone.press()
  await started()
  expect(told.toast).toHaveBeenLastCalledWith('需要麦克风权限才能发语音')
  voice.leave()
  iphone.leave()
})

test('who speaks again while a failure is being told is heard', async () => {
  let refuse = (): void => undefined
  let read = (): void => undefined
  // Keeps the dialog pending until read() is called.
  told.alert.mockImplementationOnce(() => new Promise((resolve) => (read = () => resolve(undefined))))
  // The first start fails when refuse() is called; later ones succeed at once.
  const start = vi
    .fn(async () => undefined)
    .mockImplementationOnce(
      () => new Promise((_, reject) => (refuse = () => reject(new Error('speech_engine_denied')))),
    )
  const voice = openVoice({ start, setSpeechMode: async () => ({ inputMode: 'hold' }) })
  voice.press()
  await started()
  voice.letGo()
  refuse()
  await started()
  // Pressed while the dialog is still pending. When read() settles it afterwards, the handling of
  // the old failure must not end this new recording.
  voice.press()
  await started()
  read()
  await started()
  expect([voice.voiceCapturePhase.value, voice.isVoiceListening.value]).toEqual(['recording', true])
  voice.letGo()
  await started()
  expect(voice.texts()).toEqual([['你好', 'dm:me:ann']])
  voice.leave()
})

test('an answer to a quoted message is written', async () => {
  // useVoiceMode asks for speech support once, during setup, so the phone has to be in place
  // before.
  phone.become('ios', { NativeSpeechInput: {} })
  const room = { quoteTarget: ref<object | null>(null) }
  const mode = ref<'text' | 'voice'>('text')
  const scope = effectScope()
  const { toggleChatInputMode } = scope.run(() =>
    useVoiceMode(room as unknown as RoomConversation, shallowRef(null), mode, () => undefined),
  )!
  await toggleChatInputMode()
  expect(mode.value).toBe('voice')
  // The watcher returns the mode to text; the toggle that follows starts from text and must stay
  // there because of the quote.
  room.quoteTarget.value = {}
  await started()
  await toggleChatInputMode()
  expect(mode.value).toBe('text')
  scope.stop()
})
