/*
 * Runs the recovery of a call's sound against a fake phone and fake streams, with the real session
 * and bridge code in between. Fake timers decide how long a rebuild waits for proof that the
 * server hears the user. The tests follow the session in the state, the tips shown and the plugin
 * methods asked for, through success, silence, a hang-up, an old session that cannot be parked,
 * and the triggers that start a recovery.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { startRealtimeVoiceRingback } from '../bridge/outgoing-ringback'
import { VoiceCallSession } from '../session/voice-call-session'
import { createVoiceCallState, type VoiceCallState } from '../voice-call-state'
import { createMediaRecovery, type MediaRecovery } from './media-recovery'
import { createRecoveryTriggers } from './recovery-triggers'

/**
 * vi.mock calls are moved above the imports, and their factories need these fakes, so the fakes
 * have to be made in a hoisted block.
 */
const { phone, streams } = await vi.hoisted(async () => {
  const { createFakePhone, createFakeStreams } = await import('../fake-phone')
  return { phone: createFakePhone(), streams: createFakeStreams() }
})
vi.mock('@/platform/bridge', () => phone.bridge)
vi.mock('@/core/gateway/stream-mux', () => ({ getGatewayStreamClient: () => streams }))

const tips: string[] = []
/**
 * Clearing a tip is recorded as '', so `tips` shows in order both what the user saw and when it
 * went away.
 */
const page = {
  tip: { showSticky: (text: string) => void tips.push(text), clear: () => void tips.push('') },
  sessionHandlers: () => ({}),
  publishActiveCall: vi.fn(),
  applyMicAndRoute: async () => undefined,
  hangUpByUserText: vi.fn(),
  isSuppressedSource: vi.fn(() => false),
  ignoreDrop: vi.fn(),
  resumeRecording: vi.fn(),
  logTogether: () => undefined,
}
let state: VoiceCallState
let recovery: MediaRecovery
let triggers: ReturnType<typeof createRecoveryTriggers>
let old: VoiceCallSession

beforeEach(async () => {
  vi.useFakeTimers()
  vi.clearAllMocks()
  phone.reset()
  tips.length = 0
  state = createVoiceCallState({ conversationLocalId: 'dm', peerCharacterId: 'ann', voiceCallId: 'call' })
  // Goes through the real ringback, so the state holds an owner token that the phone has echoed.
  const { callOwnerToken } = await startRealtimeVoiceRingback()
  old = new VoiceCallSession({}, 'https://voice')
  Object.assign(state, { phase: 'live', callOwnerToken, ttsVoiceId: 'voice', session: old })
  // Recovery and triggers share this one object, and with it the state that the tests change
  // directly.
  const call = { state, ...page }
  recovery = createMediaRecovery(call)
  triggers = createRecoveryTriggers(call, recovery)
  // Vitest runs a function returned from beforeEach as the cleanup after the test.
  return () => vi.useRealTimers()
})

/**
 * Advancing by 0 ms lets waiting promises run on while time-outs stay where they are.
 */
const settle = () => vi.advanceTimersByTimeAsync(0)

test('the call goes on over a new session once the server hears it', async () => {
  const mending = recovery.mend('tip_retry')
  // The first mend is still under way and holds the in-flight flag, so this one is turned away
  // without waiting.
  expect(await recovery.rebuild('another')).toBe('busy')
  await settle()
  expect(phone.asked.filter((method) => method.includes('VoiceSession'))).toEqual([
    'parkVoiceSession',
    'connectVoiceSession',
  ])
  // The new session is connected but not yet put in place: until the server confirms that it hears
  // sound, the state holds none.
  expect(state.session).toBeNull()
  recovery.noteUplinkAck()
  expect(await mending).toBe('ok')
  expect(state.session).not.toBe(old)
  expect([state.session?.isMediaUsable(), state.mediaNeedsEnsure]).toEqual([true, false])
  expect(tips).toEqual(['正在重新连接…', ''])
  expect(page.resumeRecording).toHaveBeenCalledTimes(1)

  // Success also armed the watch for speech that is not heard. Speech starts, nothing confirms it
  // within the five seconds, and the call is marked for another rebuild with the retry tip.
  recovery.unheard.speechStarted()
  await vi.advanceTimersByTimeAsync(5000)
  expect([state.mediaNeedsEnsure, tips.at(-1)]).toEqual([true, '连接失败，点击重试'])
})

// Both cases connect a new session that gets no acknowledgement; they differ in whether the call
// is still wanted when the wait is over.
test.each([
  ['nothing is heard', () => undefined, 'fail', '连接失败，点击重试'],
  ['the user hangs up meanwhile', () => (state.hangingUp = true), 'aborted', ''],
])('%s: the new session goes again', async (_case, meanwhile, result, tip) => {
  const mending = recovery.mend('tip_retry')
  await settle()
  meanwhile()
  // Long enough for the wait for an acknowledgement to run out.
  await vi.advanceTimersByTimeAsync(2500)
  expect([await mending, tips.at(-1), state.session]).toEqual([result, tip, null])
  expect(page.publishActiveCall).not.toHaveBeenCalled()
  // In a call that goes on, the unused session is parked so that a retry can follow; after a
  // hang-up it is disconnected.
  expect(phone.asked.at(-1)).toBe(result === 'fail' ? 'parkVoiceSession' : 'disconnectVoiceSession')
})

test('an old session that will not rest is kept; a silent microphone needs no proof', async () => {
  state.micOn = false
  // Only the first ability check is refused, so rebuild 'a' fails with the old session still in
  // place, and 'b' meets the usual answer.
  vi.spyOn(phone.answers, 'isAvailable').mockReturnValueOnce({ available: false })
  expect(await recovery.rebuild('a')).toBe('fail')
  expect([state.session, state.mediaNeedsEnsure]).toEqual([old, true])
  // With the microphone off no sound goes up to be acknowledged, so this succeeds without
  // noteUplinkAck.
  expect(await recovery.rebuild('b')).toBe('ok')
})

test('a lost connection is mended at once, later or never, as the call stands', async () => {
  const listeners = triggers.listeners(() => true)
  const resume = vi.spyOn(old, 'resumeAsr').mockResolvedValue()
  listeners.onWsReconnected({})
  // The session is still usable, so a reconnect only resumes listening; the empty tips show that
  // no rebuild began.
  expect([resume.mock.calls.length, tips]).toEqual([1, []])

  // In background playback the same events only mark the call for a later rebuild, and the user
  // sees no tip.
  state.backgroundPlaybackOnly = true
  listeners.onWsReconnected({})
  listeners.onWsRebuildRequired({ reason: 'drop' })
  expect([state.mediaNeedsEnsure, tips]).toEqual([true, []])
  expect(page.ignoreDrop).toHaveBeenCalledWith('voice_ws_rebuild_required', { reason: 'drop' })

  // This error is passed over for its code alone, as the suppressed source is set up only
  // afterwards, for the next one.
  listeners.onError('late', 'capture_resume_timeout')
  page.isSuppressedSource.mockReturnValueOnce(true)
  listeners.onError('lost', '')
  expect(page.hangUpByUserText).not.toHaveBeenCalled()
  // An ended session is not excused by background playback: the call is hung up.
  listeners.onSessionEnded({ reason: 'gone' })
  expect(page.hangUpByUserText).toHaveBeenCalledWith('voice_session_ended')

  state.backgroundPlaybackOnly = false
  triggers.onMediaNeedsEnsure('siri')
  // Two triggers in the same turn show a single tip, so the second does not start a mend of its
  // own.
  triggers.retryFromTip()
  expect(tips).toEqual(['正在重新连接…'])
  // Lets the mend that was started run out before the timers are restored.
  await vi.advanceTimersByTimeAsync(2500)
})
