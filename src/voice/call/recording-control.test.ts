/*
 * Checks the recording control against a fake phone, mainly the order of its commands and what a
 * tap does before the phone or the call is ready. `phone.asked` lists the commands received, and
 * `settle` lets the queued ones run before it is compared.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { isCallRecordingPending } from '../data/call-recordings'
import { currentCallRecordingNotice, tapCallRecordingNotice } from '../data/recording-notice'
import { assertRealtimeVoiceNativeV2 } from './bridge/capabilities'
import { createRecordingControl } from './recording-control'
import { createVoiceCallState, type VoiceCallState } from './voice-call-state'

/**
 * Hoisted because `vi.mock` is moved above the imports and its factory needs the phone by then.
 */
const phone = await vi.hoisted(async () => (await import('./fake-phone')).createFakePhone())
vi.mock('@/platform/bridge', () => phone.bridge)

const hint = vi.fn()
let state: VoiceCallState
let control: ReturnType<typeof createRecordingControl>

beforeEach(async () => {
  await assertRealtimeVoiceNativeV2()
  phone.reset()
  hint.mockClear()
  // Clears a notice left by the test before, as it lives outside the control.
  tapCallRecordingNotice()
  state = createVoiceCallState({ conversationLocalId: 'dm', peerCharacterId: 'ann', voiceCallId: 'call' })
  control = createRecordingControl({ state, hint })
})

/**
 * A zero timeout runs after the pending promise callbacks, so a chain of already answered commands
 * is through by then.
 */
const settle = () => new Promise((resolve) => setTimeout(resolve))

test('the phone hears each tap in turn; the hint for headphones waits for the call', async () => {
  for (let taps = 0; taps < 3; taps++) void control.toggle()
  await settle()
  expect(phone.asked).toEqual(['startCallRecording', 'pauseCallRecording', 'resumeCallRecording'])
  // The pause showed no notice and the resume no hint, because the call isn't live yet.
  expect([control.recording.on, currentCallRecordingNotice.value, hint.mock.calls]).toEqual([true, null, []])
  state.phase = 'live'
  control.wentLive()
  expect(hint).toHaveBeenCalledWith('为提升录音质量，请使用耳机')
})

test('who pauses before the phone has begun is told so once it has', async () => {
  state.phase = 'live'
  // Holds back the phone's answer, so that the second tap falls between the start and its
  // confirmation.
  let begin: (answer: object) => void = () => undefined
  vi.spyOn(phone.answers, 'startCallRecording').mockReturnValueOnce(
    new Promise((resolve) => (begin = resolve)),
  )
  void control.toggle()
  void control.toggle()
  await settle()
  expect(currentCallRecordingNotice.value).toBeNull()
  begin({ ok: true })
  await settle()
  expect(currentCallRecordingNotice.value).toBe('录音已暂存，通话结束后可回看')
})

test.each([
  [true, ['startCallRecording', 'stopCallRecording']],
  [false, ['startCallRecording', 'stopCallRecording', 'deleteCallRecording']],
])('with a call that was answered: %s, the phone does %o', async (connected, asked) => {
  void control.toggle()
  control.finalise(connected)
  // The opposite verdict must change nothing: the first `finalise` decides, and the tap after it
  // is refused.
  control.finalise(!connected)
  void control.toggle()
  await settle()
  expect(phone.asked).toEqual(asked)
  expect(isCallRecordingPending('call')).toBe(connected)
})

test('a phone that refuses, or a call that never got an id, records nothing', async () => {
  vi.spyOn(phone.answers, 'startCallRecording').mockReturnValueOnce({ ok: false })
  await control.toggle()
  await settle()
  expect(control.recording).toMatchObject({ on: false, started: false, starting: false })
  state.voiceCallId = ''
  const waiting = control.toggle()
  // Ends the wait for an id; the next check finds the call hanging up, and no second start reaches
  // the phone.
  state.hangingUp = true
  await waiting
  expect(phone.asked).toEqual(['startCallRecording'])
})
