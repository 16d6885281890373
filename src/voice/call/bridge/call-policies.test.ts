/*
 * Checks the pure decisions about ending, resuming and timing a call, with tables of inputs and
 * without a phone or a clock. Each case changes one thing in an otherwise fixed situation, so a
 * failure points at the rule it breaks.
 */
import { expect, test } from 'vitest'
import {
  isDurationDeadlineReached,
  isRecoverableSessionEndReason,
  resolveDurationDeadline,
  shouldEndCallOnAppPhase,
} from './call-policies'

// 'lifecycle:ws_drop' is final although it contains ws_drop, because the prefix is checked before
// the pattern.
test.each([
  [
    true,
    ['voice_session_ended', 'session_error', 'session_error:x', 'voice_ws_drop', 'a_ws_drop', 'pcm_ws_x'],
  ],
  [false, ['', ' ', 'hang_up', 'lifecycle:ws_drop', 'connect_timeout', 'connect_fail', 'something']],
])('that a session can be had back is %s of its end by %o', (expected, reasons) => {
  expect(reasons.map(isRecoverableSessionEndReason)).toEqual(reasons.map(() => expected))
})

// An overtaken answer or a blank time keeps the deadline of 5, while a frozen call or the
// unreadable 'soon' clears it to null.
test.each([
  [{ seq: 1 }, { deadlineAtMs: 5, ignored: true }],
  [{ frozen: true }, { deadlineAtMs: null, ignored: false }],
  [{ ackDeadlineAt: ' ' }, { deadlineAtMs: 5, ignored: false }],
  [{ ackDeadlineAt: 'soon' }, { deadlineAtMs: null, ignored: false }],
  [{ ackDeadlineAt: '1970-01-01T00:00:01Z' }, { deadlineAtMs: 1000, ignored: false }],
])('an answer with %o leads to %o', (answer, expected) => {
  const latest = { seq: 2, latestSeq: 2, frozen: false, currentDeadlineAtMs: 5 }
  expect(resolveDurationDeadline({ ...latest, ...answer })).toEqual(expected)
})

test('a call ends in time, but never behind the back of somebody who only listens', () => {
  // A deadline equal to now is already reached; at 4 it isn't.
  const due = { deadlineAtMs: 5, nowMs: 5, together: false, backgroundPlaybackOnly: false }
  expect(isDurationDeadlineReached(due)).toBe(true)
  for (const other of [{ together: true }, { backgroundPlaybackOnly: true }, { nowMs: 4 }]) {
    expect(isDurationDeadlineReached({ ...due, ...other })).toBe(false)
  }
  const away = { backgroundVoiceV1: true, appPhase: 'background', together: false, incoming: false }
  const ends = (callPhase: 'ringing' | 'live', more = {}) =>
    shouldEndCallOnAppPhase({ ...away, callPhase, ...more })
  // Only an unanswered outgoing call ends here.
  expect([ends('ringing'), ends('live'), ends('ringing', { incoming: true })]).toEqual([true, false, false])
})
