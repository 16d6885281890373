/*
 * Runs the voice call actions against a fake chat whose signal records what is submitted. The
 * tests then look at the payloads and event ids that went out, or at the messages and the list row
 * that an ack left in the store.
 */
import { expect, test, vi } from 'vitest'
import { conversationRow } from '../conversation-rows'
import { createFakeChat, fakeMessage, fakePage, fakeRow } from '../fake-chat'
import { storedMessages } from '../stored-messages'
import {
  applyVoiceCallTipFromAck,
  connectVoiceCall,
  endVoiceCall,
  startVoiceCall,
  submitVoiceCallKeepaliveMinute,
  submitVoiceCallTogetherAudioBeat,
  submitVoiceCallUtterance,
} from './voice-calls'

/**
 * Submitting resolves to ok plus the given fields. The payload is the third argument of a
 * submission, after the app id and the kind.
 */
function open(ack: object = {}) {
  const submit = vi.fn(async (..._signal: unknown[]) => ({ ok: true, ...ack }))
  const chat = createFakeChat({ fetchMessagePage: async () => fakePage([]) })
  Object.assign(chat.signal, { submit })
  chat.store.update({ conversations: [fakeRow(2)] })
  const payloads = () => submit.mock.calls.map((call) => call[2])
  return { chat, submit, payloads }
}

const tip = (n: number, tipPhase: string, more: object = {}) =>
  fakeMessage(n, {
    side: 'system',
    messageKind: 'system',
    metadata: { kind: 'wechat.voice_call_tip', voiceCallId: 'call', tipPhase, ...more },
  })

test('only what was refused or switched off is said', async () => {
  const { chat, payloads } = open()
  await connectVoiceCall(chat, 'c', 'call', null, 'e')
  await connectVoiceCall(chat, 'c', 'call', null, 'e', { specialOpeningEnabled: false })
  // Undefined and true must give the same payload, since only a refusal is worth sending.
  for (const accepted of [undefined, true, false]) {
    await endVoiceCall(chat, 'c', 'call', 'completed', null, 'e', accepted)
  }
  const ids = { conversationLocalId: 'c', voiceCallId: 'call' }
  expect(payloads()).toEqual([
    { ...ids, specialOpeningEnabled: true },
    { ...ids, specialOpeningEnabled: false },
    { ...ids, endReason: 'completed' },
    { ...ids, endReason: 'completed' },
    { ...ids, endReason: 'completed', connectAccepted: false },
  ])
})

test('a minute is whole and paid for once, and a turn without its id is not sent', async () => {
  const { chat, submit, payloads } = open()
  // 2.7 is floored to 2 and NaN becomes 0, so the first two submissions are for the same minute.
  for (const minute of [2.7, 2, NaN]) await submitVoiceCallKeepaliveMinute(chat, 'c', 'call', minute)
  await submitVoiceCallTogetherAudioBeat(chat, 'c', 'call', 2, true)
  expect(payloads()).toMatchObject([
    { billableMinuteBoundary: 2 },
    { billableMinuteBoundary: 2 },
    { billableMinuteBoundary: 0 },
    { togetherMinuteBoundary: 2, audioEnabled: true },
  ])
  // The fourth argument is the event id, derived here because none was passed. Both submissions
  // for minute 2 share one, while minute 0 and the audio beat for minute 2 each get their own.
  const [first, again, other, beat] = submit.mock.calls.map((call) => call[3])
  expect(again).toBe(first)
  expect(new Set([first, other, beat]).size).toBe(3)
  await expect(submitVoiceCallKeepaliveMinute(chat, 'c', ' ', 1)).rejects.toThrow('voice_call_id_required')

  const turn = submitVoiceCallUtterance(chat, 'c', 'call', '喂', null, 'e', { sessionTurnId: ' ' })
  await expect(turn).rejects.toMatchObject({ code: 'session_turn_id_required' })
  // Still the four from above: both rejected calls failed before they reached the signal.
  expect(submit).toHaveBeenCalledTimes(4)
})

test("the call's line is fetched when the ack only names it, even if it can be read a moment later", async () => {
  vi.useFakeTimers()
  // The ack carries one message but names another, m3, and only m3 may end up in the store.
  const { chat } = open({ voiceCallId: 'call', systemMessage: fakeMessage(8), systemMessageId: 'm3' })
  chat.api.fetchMessageOne = vi.fn().mockResolvedValueOnce(null).mockResolvedValue(tip(3, 'ringing'))
  await startVoiceCall(chat, 'c', null, 'e')
  // startVoiceCall does not wait for the line, so the clock has to move on for the second fetch,
  // the first having found nothing.
  await vi.advanceTimersByTimeAsync(180)
  expect(storedMessages(chat.store, 'c').map(({ id }) => id)).toEqual(['m3'])
  expect(conversationRow(chat.store, 'c')).toMatchObject({ lastPreview: '[语音通话]' })
  vi.useRealTimers()
})

test('the list shows how far the call has come, and keeps its later time', async () => {
  const { chat } = open()
  const apply = (message: object) =>
    applyVoiceCallTipFromAck(chat, ' c ', { systemMessage: message as Record<string, unknown> })
  // The ended tip comes first, and the connected and ringing tips after it must not take its place
  // in the preview. The padded id still has to find row c.
  await apply(tip(1, 'ended', { endReason: 'failed_unanswered', initiatorIsUser: false }))
  await apply(tip(5, 'connected'))
  await apply(tip(6, 'ringing'))
  expect(conversationRow(chat.store, 'c')).toMatchObject({
    lastPreview: '[未接通话][语音通话]',
    lastMessageAt: fakeMessage(2).createdAt,
  })
})
