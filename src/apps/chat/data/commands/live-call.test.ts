/*
 * Tests the voice call commands from the dispatcher down, with a fake media session in the
 * registered call. Each test sends commands through a helper that waits for their background work,
 * then checks what the session, the call's callbacks and the log received. Delivery state lives
 * outside the session, so the order of commands within a test matters.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { clearActiveVoiceCall, getActiveVoiceCall, setActiveVoiceCall } from '../active-voice-call'
import { setVoiceCallLogSink } from '../calls/voice-call-log'
import { handleChatCommand } from '../chat-commands'
import type { ChatStore } from '../chat-state'

const session = {
  sessionId: 's',
  activeGenerationId: null as string | null,
  submitNpcReply: vi.fn(async () => undefined),
  submitNpcSpeak: vi.fn(async (_text: string, { generationId }: { generationId: string }) => {
    // Submitting a line makes its generation the active one, which the stop command later compares
    // with its own.
    session.activeGenerationId = generationId
  }),
  cancelNpcSpeak: vi.fn(async () => undefined),
  interrupt: vi.fn(async () => undefined),
  suspendAsr: vi.fn(async () => undefined),
}
const onListeningSuspended = vi.fn()
const onForceHangUp = vi.fn()
const toast = vi.fn()
const skipped: unknown[] = []

beforeEach(() => {
  // Forgets the recorded calls but keeps the implementations, so `submitNpcSpeak` still sets the
  // active generation.
  vi.clearAllMocks()
  vi.stubGlobal('__cw_toast', toast)
  session.activeGenerationId = null
  skipped.length = 0
  // Only steps that end in `.skip` are collected; failures and stale stops are logged under other
  // names.
  setVoiceCallLogSink((step, { reason }) => step.endsWith('.skip') && skipped.push(reason))
  setActiveVoiceCall({
    voiceCallId: 'call',
    conversationLocalId: 'c',
    peerCharacterId: 'ann',
    session,
    onListeningSuspended,
    onForceHangUp,
  })
  // Vitest runs a function returned from `beforeEach` as cleanup after the test.
  return () => clearActiveVoiceCall()
})

async function command(name: string, payload: object) {
  const commandType = `rerazozivuriv.voice_call_${name}`
  // An empty store will do, since the voice commands sent here never read it.
  const handle = handleChatCommand({} as ChatStore, {})
  handle({ commandType, payload: { voiceCallId: 'call', ...payload } })
  // Handlers don't return their promises; a timer fires after the pending microtasks, so the
  // mocked session work has settled by then.
  await new Promise((resolve) => setTimeout(resolve))
}
const say = (utteranceId: string, more: object = {}) =>
  command('npc_utterance', { text: '喂', deliveryMode: 'proactive', utteranceId, ttsSpeed: 1.1, ...more })

test('a line is spoken once, and again only when it could not be delivered', async () => {
  // This error has no code, so its message serves as one, and it isn't among the final failures.
  session.submitNpcSpeak.mockRejectedValueOnce(new Error('voice_session_busy'))
  await say('u1')
  expect(getActiveVoiceCall()?.playingUtteranceId).toBeNull()
  await say('u1')
  await say('u1')
  // Of three commands the first fails, the second is delivered and the third is skipped.
  expect(session.submitNpcSpeak).toHaveBeenCalledTimes(2)
  expect(session.submitNpcSpeak).toHaveBeenLastCalledWith('喂', {
    ttsSpeed: 1.1,
    utteranceId: 'u1',
    generationId: 'proactive:u1',
  })
  expect(getActiveVoiceCall()?.playingUtteranceId).toBe('u1')
  expect(skipped).toEqual(['generation_already_delivered'])
})

test('an answer is only given to the turn that is open', async () => {
  const answer = { deliveryMode: 'reactive', sessionTurnId: 't1' }
  // No generation is active yet, so `reactive:t1` counts as stale.
  await say('', answer)
  session.activeGenerationId = 'reactive:t1'
  // The explicit id names turn t2 while the payload names t1, so no id can be resolved.
  await say('', { ...answer, generationId: 'reactive:t2' })
  await say('', answer)
  expect(session.submitNpcReply).toHaveBeenCalledTimes(1)
  expect(skipped).toEqual(['stale_generation', 'generation_mismatch'])
})

test('stopping a line that does not play leaves the other alone, but it will never be said', async () => {
  await say('a')
  // The stop marks b before it finds that a is playing and gives up; that mark keeps b from being
  // submitted later.
  await command('playback_stop', { utteranceId: 'b', toast: '电量不足' })
  expect(session.cancelNpcSpeak).not.toHaveBeenCalled()
  expect(toast).toHaveBeenCalledWith('电量不足')
  await say('b')
  expect(session.submitNpcSpeak).toHaveBeenCalledTimes(1)

  await command('playback_stop', { utteranceId: 'a' })
  expect(session.cancelNpcSpeak).toHaveBeenCalledWith('a', 'proactive:a')
  expect(getActiveVoiceCall()?.playingUtteranceId).toBeNull()
  session.activeGenerationId = 'reactive:t1'
  // Without a delivery mode, the `reactive:` prefix decides that this stops an answer.
  await command('playback_stop', { generationId: 'reactive:t1', reason: 'blocked' })
  expect(session.interrupt).toHaveBeenCalledWith('blocked', 'reactive:t1')
})

test('the call hears of its suspension and its end, another call of neither', async () => {
  // A failed suspension must not keep the call from hearing about it.
  session.suspendAsr.mockRejectedValueOnce(new Error('asr_control_ack_timeout'))
  await command('listening_suspend', {})
  const reason = 'minute_battery_insufficient'
  expect(onListeningSuspended).toHaveBeenCalledWith({ voiceCallId: 'call', reason })
  await command('force_hangup', { voiceCallId: 'other' })
  expect(onForceHangUp).not.toHaveBeenCalled()
  // A reason other than `cancelled` is turned into `completed`.
  await command('force_hangup', { reason: 'anything' })
  const end = { voiceCallId: 'call', reason: 'completed', source: 'duration_deadline' }
  expect(onForceHangUp).toHaveBeenCalledWith(end)
})
