/*
 * Checks when the outcome of a recording is announced, and which recordings are remembered or
 * thrown away. The bookkeeping lives in module state that outlasts a test, so the cleanup
 * dismisses the notice and clears storage.
 */
import { afterEach, expect, test, vi } from 'vitest'
import {
  consumeDiscardedCallRecording,
  discardCallRecording,
  hasKeptCallRecording,
  markCallRecordingEndedKeep,
  markCallRecordingPending,
  noteCallRecordingSaveResult,
  rememberKeptCallRecording,
} from './call-recordings'
import {
  announceCallRecordingNotice,
  currentCallRecordingNotice,
  deferCallRecordingNotices,
  tapCallRecordingNotice,
} from './recording-notice'

afterEach(() => {
  tapCallRecordingNotice()
  localStorage.clear()
})

const ended = () => markCallRecordingEndedKeep('c')
const saved = () => noteCallRecordingSaveResult('c', false, 'disk_full')

// The same two steps in both orders: neither alone is enough for a notice.
test.each([
  [ended, saved],
  [saved, ended],
])('how a recording was saved is told once, after both the call and its file', (first, second) => {
  first()
  announceCallRecordingNotice('c')
  expect(currentCallRecordingNotice.value).toBeNull()
  second()
  announceCallRecordingNotice('c')
  expect(currentCallRecordingNotice.value).toBe('通话录音保存失败，原因：设备容量不够')
  tapCallRecordingNotice()
  // The first notice used up both marks, so announcing again finds nothing.
  announceCallRecordingNotice('c')
  expect(currentCallRecordingNotice.value).toBeNull()
})

test('it waits for the call page to go, then leaves by itself', () => {
  vi.useFakeTimers()
  deferCallRecordingNotices(true)
  ended()
  saved()
  announceCallRecordingNotice('c')
  expect(currentCallRecordingNotice.value).toBeNull()
  deferCallRecordingNotices(false)
  expect(currentCallRecordingNotice.value).not.toBeNull()
  vi.runAllTimers()
  expect(currentCallRecordingNotice.value).toBeNull()
  vi.useRealTimers()
})

test('a recording thrown away while it is written is known as such once', () => {
  // Nothing was pending under this id, so no file is expected and nothing is noted.
  discardCallRecording('never-started')
  expect(consumeDiscardedCallRecording('never-started')).toBe(false)
  markCallRecordingPending('c')
  discardCallRecording('c')
  expect([consumeDiscardedCallRecording('c'), consumeDiscardedCallRecording('c')]).toEqual([true, false])
})

test('the newest 200 are remembered', () => {
  rememberKeptCallRecording('first')
  for (let index = 0; index < 199; index++) rememberKeptCallRecording(`n${index}`)
  // The list is now full with `first` and `n0` to `n198`. Remembering `first` again moves it to
  // the end, so `last` pushes out `n0`.
  rememberKeptCallRecording('first')
  rememberKeptCallRecording('last')
  expect(['first', 'n0', 'last'].map(hasKeptCallRecording)).toEqual([true, false, true])
})
