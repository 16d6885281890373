/*
 * Drives a real `VoiceCallSession` against a fake phone and checks what is said, heard and
 * stopped, and in which order. The adapter's generation changes, messages, stops and disconnects
 * land in `asked`, so one list shows their sequence. Server messages enter through
 * `handleVoiceJson`. Every test starts with a created session that is not ready yet, and decides
 * itself whether `markNativeReady` opens the way to the phone. Fake timers make the limits on
 * waiting exact.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { armVoiceCallOpeningHold, releaseVoiceCallOpeningHold } from '@/apps/chat/data/calls/opening-hold'
import { VoiceCallSession } from './voice-call-session'

const asked: unknown[] = []
const native = {
  sendVoiceJson: vi.fn(async (message: object) => asked.push(message)),
  setVoiceGeneration: vi.fn(async (id: string) => asked.push(id)),
  stopTts: vi.fn(async () => asked.push('stop')),
  disconnect: vi.fn(async () => asked.push('disconnect')),
  park: vi.fn(async () => undefined),
}
const handlers = { onFinal: vi.fn(), onInterrupt: vi.fn(), onError: vi.fn(), onControl: vi.fn() }
let session: VoiceCallSession

beforeEach(async () => {
  vi.useFakeTimers()
  vi.clearAllMocks()
  asked.length = 0
  session = new VoiceCallSession(handlers, 'https://voice')
  session.bindNativeAdapter(native)
  await session.create({ voiceCallId: ' call ', ttsVoiceId: 'voice' })
  // Vitest runs the returned function after the test, which gives the real clock back.
  return () => vi.useRealTimers()
})

const mismatch = { code: 'generation_mismatch' }
const heard = (turnId: string) => session.handleVoiceJson({ type: 'final_transcript', turnId, text: 'hi' })

test('the character answers only the turn that is open, and begins nothing of its own meanwhile', async () => {
  await session.markNativeReady()
  // No turn has been heard yet, so `reactive:1` is not active and the reply is refused.
  await expect(session.submitNpcReply('a', { turnId: '1' })).rejects.toMatchObject(mismatch)
  await session.submitNpcSpeak('a', { utteranceId: 'a' })
  await session.submitNpcSpeak('b', { utteranceId: 'b', ttsSpeed: 1.2, ttsEmotion: ' ' })
  expect(session.activeGenerationId).toBe('proactive:b')
  heard('1')
  await expect(session.submitNpcSpeak('c', { utteranceId: 'c' })).rejects.toMatchObject(mismatch)
  const wrong = session.submitNpcReply('x', { turnId: '1', generationId: 'reactive:2' })
  await expect(wrong).rejects.toMatchObject(mismatch)
  await session.submitNpcReply('d', { turnId: '1' })
  // The first two entries belong to utterance a, hence the slice. The refused calls left no trace,
  // and the blank emotion of b was dropped while its speed went along.
  expect(asked.slice(2)).toEqual([
    'proactive:b',
    {
      type: 'npc_speak',
      text: 'b',
      utteranceId: 'b',
      generationId: 'proactive:b',
      gateFromAccept: true,
      ttsSpeed: 1.2,
    },
    'reactive:1',
    { type: 'npc_reply', text: 'd', turnId: '1', generationId: 'reactive:1' },
  ])
  session.handleNativePlaybackEnded({ generationId: 'reactive:1', outcome: 'completed' })
  // The generation is cleared synchronously, before the phone is told, so this check needs no
  // await.
  expect(session.activeGenerationId).toBeNull()
})

test('what was said before the phone was ready goes out in order, unless it was overtaken', async () => {
  const first = session.submitNpcSpeak('a', { utteranceId: 'a' })
  // The expectation is attached before `markNativeReady` refuses the message; a rejection without
  // a handler would count as unhandled.
  const overtaken = expect(first).rejects.toMatchObject(mismatch)
  const second = session.submitNpcSpeak('b', { utteranceId: 'b' })
  const third = session.interrupt('why')
  // Lets queued promise callbacks run, so that the empty list proves the messages are held back
  // and not merely late.
  await vi.advanceTimersByTimeAsync(0)
  expect(asked).toEqual([])
  await session.markNativeReady()
  await Promise.all([overtaken, second, third])
  expect(asked).toEqual([
    'proactive:b',
    expect.objectContaining({ text: 'b' }),
    { type: 'interrupt', reason: 'why' },
    'stop',
  ])
})

test('listening is turned on and off one wish at a time', async () => {
  await session.markNativeReady()
  // Turns a rejection into its code at once, so overlapping requests can be compared in one list.
  const outcome = (work: Promise<void>) =>
    work.then(
      () => 'ok',
      ({ code }: { code: string }) => code,
    )
  const outcomes = [outcome(session.suspendAsr()), outcome(session.resumeAsr())]
  // Acknowledges the suspend that the resume has already replaced, so it must not settle the
  // resume.
  session.handleVoiceJson({ type: 'asr_suspend_ack' })
  session.handleVoiceJson({ type: 'error', code: 'asr_resume_failed' })
  outcomes.push(outcome(session.stopAsrListen()))
  await vi.advanceTimersByTimeAsync(3000)
  outcomes.push(outcome(session.startAsrListen()))
  session.handleVoiceJson({ type: 'asr_listen_start_ack' })
  expect(await Promise.all(outcomes)).toEqual([
    'asr_control_superseded',
    'asr_resume_failed',
    'asr_control_ack_timeout',
    'ok',
  ])
  expect(handlers.onError).toHaveBeenCalledWith({
    code: 'asr_resume_failed',
    message: 'session error',
    fatal: false,
  })
})

test('only what is playing can be stopped by the server', async () => {
  await session.markNativeReady()
  heard('1')
  // One id names no turn, the other a turn that is not open; both must leave `reactive:1` alone.
  for (const generationId of ['reactive:', 'reactive:2']) {
    session.handleVoiceJson({ type: 'playback_stop', generationId })
  }
  session.handleVoiceJson({ type: 'state', state: 'listening', generationId: 'reactive:1' })
  expect([session.activeGenerationId, handlers.onInterrupt.mock.calls]).toEqual(['reactive:1', []])
  session.handleVoiceJson({ type: 'playback_stop', generationId: 'reactive:1' })
  expect(session.activeGenerationId).toBeNull()
  expect(handlers.onInterrupt.mock.calls).toEqual([
    [{ reason: 'playback_stop', state: '', generationId: 'reactive:1' }],
  ])
  // One transcript, three stops and one state: messages that change nothing are passed on too.
  expect(handlers.onControl).toHaveBeenCalledTimes(5)
})

test('nobody cuts into the first words of a call', async () => {
  await session.markNativeReady()
  armVoiceCallOpeningHold('call', 'connect_ok')
  heard('1')
  await vi.advanceTimersByTimeAsync(0)
  expect([handlers.onFinal.mock.calls, session.activeGenerationId]).toEqual([[], null])
  // No stop follows the interrupt, because `reactive:1` never became active.
  expect(asked).toEqual([{ type: 'interrupt', reason: 'opening_hold', generationId: 'reactive:1' }])
  releaseVoiceCallOpeningHold('call')
  heard('2')
  expect(handlers.onFinal).toHaveBeenCalledWith({ turnId: '2', text: 'hi', generationId: 'reactive:2' })
})

test('a session that can not be parked in time stays open; its end waits for nobody', async () => {
  await session.markNativeReady()
  // Never settles, so only the default limit of 1500 ms can end the wait.
  native.park.mockReturnValueOnce(new Promise(() => undefined))
  const parking = expect(session.parkForTogether()).rejects.toMatchObject({ code: 'voice_park_timeout' })
  await vi.advanceTimersByTimeAsync(1500)
  await parking
  expect(session.isMediaUsable()).toBe(true)

  // Neither a message that hangs nor a disconnect that fails may keep `end` from resolving.
  native.sendVoiceJson.mockReturnValueOnce(new Promise(() => undefined))
  native.disconnect.mockRejectedValueOnce(new Error())
  const ending = session.end()
  await vi.advanceTimersByTimeAsync(800)
  await ending
  expect(native.sendVoiceJson).toHaveBeenCalledWith({ type: 'end' })
  await expect(session.suspendAsr()).rejects.toMatchObject({ code: 'voice_session_ended' })
  // The first end let go of the adapter, so the second has nothing to disconnect.
  await session.end()
  expect(native.disconnect).toHaveBeenCalledTimes(1)
})

test('a session that never began says no goodbye, and lets nobody wait', async () => {
  // An interrupt swallows the refusal of its message, while a listening request hands it to the
  // caller.
  const waiting = expect(session.interrupt()).resolves.toBeUndefined()
  const asking = expect(session.resumeAsr()).rejects.toMatchObject({ code: 'voice_session_ended' })
  await session.end()
  await Promise.all([waiting, asking])
  expect(native.sendVoiceJson).not.toHaveBeenCalled()
})
