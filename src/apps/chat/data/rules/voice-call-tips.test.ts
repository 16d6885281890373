/*
 * Tests how two call tips are ranked and how a tip is worded, along with the duration format and
 * the hash. The ranking gets whole messages, while the label cases pass nothing but metadata.
 */
import { expect, test } from 'vitest'
import { formatCallDuration } from './call-duration'
import { fnv1a32 } from './fnv1a32'
import { callTipLabel, isVoiceCallTipEnded, pickLaterCallTip } from './voice-call-tips'

const tip = (id: string, createdAt: string, metadata: Record<string, unknown>) => ({
  id,
  createdAt,
  messageKind: 'system',
  metadata: { kind: 'wechat.voice_call_tip', ...metadata },
})

test('the phase decides between two tips, then the time, then the id', () => {
  const ended = tip('a', '2026-05-01T10:00:00Z', { tipPhase: 'ended' })
  const connected = tip('b', '2026-05-01T10:05:00Z', { tipPhase: 'connected' })
  // With no phase given, the end reason alone makes a tip ended; the ringing one below has a
  // reason too, but its phase outweighs it.
  const oddlyEnded = tip('c', '2026-05-01T10:00:00Z', { endReason: 'cancelled' })
  const ringing = tip('d', '2026-05-01T10:09:00Z', { tipPhase: 'ringing', endReason: 'rejected' })
  // The ended tip wins although it is five minutes older.
  expect(pickLaterCallTip(ended, connected)).toBe(ended)
  expect(pickLaterCallTip(connected, ringing)).toBe(connected)
  // Phase and time are equal here, so 'c' wins over 'a' by its id.
  expect(pickLaterCallTip(ended, oddlyEnded)).toBe(oddlyEnded)
  // With the same phase and id and an unreadable time, the second argument is taken.
  expect(pickLaterCallTip(ended, { ...ended, createdAt: 'soon' }).createdAt).toBe('soon')
  expect([ended, oddlyEnded, ringing].map(isVoiceCallTipEnded)).toEqual([true, true, false])
})

// The text 'f' counts as false for the initiator, and a ready label goes before the end reason.
// 3,723,000 ms are 3,723 seconds, hence 1:02:03.
test.each([
  [{ tipPhase: 'ringing' }, '等待接听'],
  [{ tipPhase: 'ringing', initiatorIsUser: 'f' }, '对方邀请语音通话'],
  [{ tipPhase: 'ended', endReason: 'completed', durationMs: 3_723_000 }, '通话时长 1:02:03'],
  [{ endReason: 'failed_unanswered', initiatorIsUser: false }, '未接听'],
  [{ endReason: 'failed_unanswered' }, '对方无应答'],
  [{ bubbleLabel: ' 已挂断 ', endReason: 'rejected' }, '已挂断'],
  [{}, '语音通话'],
])('the label of %o', (metadata, label) => expect(callTipLabel({ metadata })).toBe(label))

test('durations', () => {
  // Hours appear only when there are some; negative, NaN and text input give zero.
  expect([65_000, 3_725_000, -1, NaN, '9'].map(formatCallDuration)).toEqual([
    '01:05',
    '1:02:05',
    '00:00',
    '00:00',
    '00:00',
  ])
})

test('the hash keeps to 32 bits and begins at its seed', () => {
  // An empty text returns the seed itself, which lies above 2^31, so a signed result would come
  // out negative.
  expect(fnv1a32('', 2_654_435_769)).toBe(2_654_435_769)
  expect(fnv1a32('voice-v2:end:abc:', 2_166_136_261).toString(16)).toBe('52ff7d89')
})
