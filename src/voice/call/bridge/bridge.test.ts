/*
 * Runs the bridge's modules together against a fake phone and fake gateway streams, which replace
 * the platform bridge and the stream client. The tests set what the phone answers, let it emit
 * events, and then look at what reached the phone, the server or the page. The bridge modules keep
 * state at module level, which lasts from one test to the next, so a test that depends on
 * capabilities reads them itself first.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import {
  discardCallRecording,
  hasKeptCallRecording,
  markCallRecordingEndedKeep,
  markCallRecordingPending,
} from '../../data/call-recordings'
import { getVoiceCallRecordingPath } from '../../data/call-recording-path'
import { currentCallRecordingNotice, tapCallRecordingNotice } from '../../data/recording-notice'
import { getRealtimeVoiceAudioRoute, setRealtimeVoiceAudioRoute } from './audio-route'
import { startVoiceCallRecording } from './call-recorder'
import { playVoiceCallSfxDetailed } from './call-sound'
import { assertRealtimeVoiceNativeV2, isRealtimeVoiceCallRecordingV1 } from './capabilities'
import { markNativeVoiceCallConnected } from './native-owned-call'
import { startRealtimeVoiceRingback } from './outgoing-ringback'
import { buildVoiceWsUrl } from './voice-address'
import {
  connectRealtimeVoiceSession,
  disconnectRealtimeVoiceSession,
  parkRealtimeVoiceSession,
  sendRealtimeVoiceJson,
} from './voice-connection'
import { listenRealtimeVoiceSession } from './voice-session-events'

/**
 * Hoisted above the static imports, because the mock factories below are hoisted too and need both
 * fakes when the bridge's modules load. That is also why the fakes come through a dynamic import.
 */
const { phone, streams } = await vi.hoisted(async () => {
  const { createFakePhone, createFakeStreams } = await import('../fake-phone')
  return { phone: createFakePhone(), streams: createFakeStreams() }
})
vi.mock('@/platform/bridge', () => phone.bridge)
vi.mock('@/core/gateway/stream-mux', () => ({ getGatewayStreamClient: () => streams }))

/**
 * A sampleRate of 0 counts as none given; the first test expects 16_000 in the stream's metadata
 * instead.
 */
const call = { voiceCallId: 'call', ttsVoiceId: 'voice', sampleRate: 0 }

beforeEach(() => {
  phone.reset()
  vi.clearAllMocks()
})

/**
 * The ringback has to come first, since it hands out the owner token that the session is then
 * connected with.
 */
async function connect(): Promise<string> {
  const { callOwnerToken } = await startRealtimeVoiceRingback()
  await connectRealtimeVoiceSession({ ...call, callOwnerToken })
  return callOwnerToken
}

test('sound and words go between phone and server until the owner of the call lets go', async () => {
  // One mock answers both methods, so its calls show the order of sound and words on their way to
  // the phone.
  const toPhone = vi.fn()
  Object.assign(phone.answers, { receiveVoiceJson: toPhone, receiveVoiceBinary: toPhone })
  const onWsRebuildRequired = vi.fn()
  const ignore = () => undefined
  const listening = await listenRealtimeVoiceSession({
    onVoiceJson: ignore,
    onSessionEnded: ignore,
    onPlaybackStarted: ignore,
    onPlaybackEnded: ignore,
    onError: ignore,
    onWsReconnected: ignore,
    onWsRebuildRequired,
  })
  const owner = await connect()
  expect(streams.metadata).toMatchObject({ sampleRate: 16_000, codec: 'pcm_s16le', displayName: '' })

  // Bytes 1 and 2 leave the phone as base64 and must reach the stream as a plain buffer. Of the
  // two control messages only the second arrives, because an array is no record.
  phone.emit('voicePcm', { base64: btoa('\x01\x02') })
  phone.emit('voiceControl', { payload: ['no record'] })
  phone.emit('voiceControl', { payload: { type: 'x' } })
  expect(streams.sendPcm).toHaveBeenCalledWith(1, new Uint8Array([1, 2]).buffer)
  expect(streams.sendControl.mock.calls).toEqual([[1, { type: 'x' }]])
  // The way back: bytes 3 and 4 become base64 again, and the closing of the stream reaches the
  // phone as a session_ended message with its reason.
  streams.handlers?.onBinary?.(new Uint8Array([3, 4]))
  streams.handlers?.onClosed?.('gone')
  expect(toPhone.mock.calls).toEqual([
    [{ base64: btoa('\x03\x04') }],
    [{ payload: { type: 'session_ended', reason: 'gone' } }],
  ])
  // A dropped transport goes to the page instead, which is told to rebuild and why.
  streams.handlers?.onTransportDropped?.('gateway_disconnected')
  expect(onWsRebuildRequired).toHaveBeenCalledWith({ reason: 'gateway_disconnected' })
  await listening.remove()

  // A token that doesn't own the call leaves the stream open, whereas connecting again with the
  // right one replaces stream 1 and closes it.
  await disconnectRealtimeVoiceSession('another')
  expect(streams.close).not.toHaveBeenCalled()
  await connectRealtimeVoiceSession({ ...call, callOwnerToken: owner })
  expect(streams.close.mock.calls).toEqual([[1, 'voice_replaced']])
  // A phone that didn't keep the owner makes parking fail as stale, and afterwards there is no
  // stream left to send on.
  phone.answers.parkVoiceSession = () => ({ ownerKept: false })
  await expect(parkRealtimeVoiceSession(owner)).rejects.toMatchObject({ code: 'voice_call_owner_stale' })
  await expect(sendRealtimeVoiceJson({})).rejects.toMatchObject({ code: 'voice_stream_not_connected' })
  await disconnectRealtimeVoiceSession(owner)
  // Only the app's phase is followed on.
  expect(phone.listenerCount()).toBe(1)
})

test('a phone that answers for another call, or hears itself, holds none', async () => {
  // The wrong token is answered just once, so the connect further down gets past its ringback and
  // fails only at the listen mode.
  vi.spyOn(phone.answers, 'startRingback').mockReturnValueOnce({ ringbackToken: 'other' })
  await expect(startRealtimeVoiceRingback()).rejects.toMatchObject({ code: 'ringback_owner_mismatch' })
  vi.spyOn(phone.answers, 'connectVoiceSession').mockReturnValueOnce({ playbackListenMode: 'half' })
  await expect(connect()).rejects.toMatchObject({ code: 'voice_duplex_not_verified' })
  // A refused connection is undone on both sides: the phone is told to disconnect and the stream,
  // already open by then, is closed with the same code.
  expect(phone.asked.at(-1)).toBe('disconnectVoiceSession')
  expect(streams.close).toHaveBeenCalledWith(1, 'voice_duplex_not_verified')
  // The answer lacks voiceV2 and is refused, yet its capabilities are stored before the throw, so
  // callRecordingV1 reads true afterwards.
  vi.spyOn(phone.answers, 'isAvailable').mockReturnValueOnce({ available: true, callRecordingV1: true })
  await expect(assertRealtimeVoiceNativeV2()).rejects.toMatchObject({ code: 'realtime_voice_v2_required' })
  expect(isRealtimeVoiceCallRecordingV1()).toBe(true)
})

test('outside the phone nothing is asked of it', async () => {
  phone.isThere = false
  await expect(startRealtimeVoiceRingback()).rejects.toMatchObject({
    code: 'realtime_voice_native_unavailable',
  })
  // Starting a call rejects without the phone, but these calls settle quietly with an empty path,
  // null or an unplayed sound. The empty list at the end proves that none of them asked the phone.
  await disconnectRealtimeVoiceSession('owner')
  expect(await getVoiceCallRecordingPath('call')).toBe('')
  expect(await getRealtimeVoiceAudioRoute()).toBeNull()
  expect(await playVoiceCallSfxDetailed('hangup')).toMatchObject({ played: false, err: 'native_unavailable' })
  expect(phone.asked).toEqual([])
})

test('where the voice comes out has a name', async () => {
  // The phone echoes the mode and kind it was sent, so label, id and hasDevice come from the
  // fallbacks of readAudioRoute.
  const setAudioRoute = vi.fn((route: object) => route)
  Object.assign(phone.answers, { setAudioRoute })
  expect(await setRealtimeVoiceAudioRoute('headset')).toMatchObject({ label: '设备', id: 'device' })
  expect(await setRealtimeVoiceAudioRoute('earpiece')).toMatchObject({ label: '听筒', hasDevice: false })
  await setRealtimeVoiceAudioRoute('moon')
  expect(setAudioRoute.mock.calls.map(([route]) => route)).toEqual([
    { mode: 'device', kind: 'headset' },
    { mode: 'earpiece', kind: 'earpiece' },
    { mode: 'speaker', kind: 'speaker' },
  ])
})

test('times and addresses are passed on only when they are some', async () => {
  const mark = vi.fn()
  phone.answers.markNativeVoiceCallConnected = mark
  // Text is trimmed, a time of 0 becomes empty like a missing one, and 12.6 is rounded to '13'.
  await markNativeVoiceCallConnected(' soon ', true, 0)
  await markNativeVoiceCallConnected(undefined, false, 12.6)
  expect(mark.mock.calls.flat()).toEqual([
    { durationDeadlineAt: 'soon', openingHold: true, connectedAtMs: '' },
    { durationDeadlineAt: '', openingHold: false, connectedAtMs: '13' },
  ])
  // A path without a leading slash is added below /voice, one with a slash replaces it; the scheme
  // follows the base, https to wss and http to ws.
  expect(buildVoiceWsUrl('talk', 'https://a.b/voice')).toBe('wss://a.b/voice/talk')
  expect(buildVoiceWsUrl('/talk', 'http://a.b/voice')).toBe('ws://a.b/talk')
  expect(() => buildVoiceWsUrl(' ', 'https://a.b')).toThrow('voice_ws_path_missing')
})

test('a recording thrown away while it was written is deleted, another announced', async () => {
  // Must come before the start, which returns false and follows no files unless callRecordingV1
  // has been read as true.
  await assertRealtimeVoiceNativeV2()
  // Starting 'a' is enough for both, because the listener takes finished files of whichever call
  // the event names.
  await startVoiceCallRecording('a')
  for (const id of ['a', 'b']) markCallRecordingPending(id)
  // Discarded while still pending, so the single delete is asked for only when the finished event
  // of 'a' arrives; 'b' is kept and announced.
  discardCallRecording('a')
  markCallRecordingEndedKeep('b')
  for (const voiceCallId of ['a', 'b']) phone.emit('callRecordingFinished', { voiceCallId, ok: true })
  expect(phone.asked.filter((method) => method === 'deleteCallRecording')).toHaveLength(1)
  expect([hasKeptCallRecording('a'), hasKeptCallRecording('b')]).toEqual([false, true])
  expect(currentCallRecordingNotice.value).toBe('录音已保存在本设备，点击消息可回看')
  tapCallRecordingNotice()
})
