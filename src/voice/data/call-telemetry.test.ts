/*
 * These tests check how steps are batched and which call each one is counted to. The buffer and
 * sequence live in module state, so the modules are reset before each test and the first test
 * imports a new copy. Fake timers decide when a flush may run.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { voiceCallTelemetrySubject } from './call-telemetry'

beforeEach(() => {
  localStorage.setItem('corvane_auth_v1', JSON.stringify({ accessToken: 'token', userId: 'u' }))
  vi.useFakeTimers()
  vi.resetModules()
})

test('steps go out in batches of 25, urgent ones at once, and the oldest of too many is lost', async () => {
  const { reportVoiceCallStep } = await import('./call-telemetry')
  const sent = vi.spyOn(globalThis, 'fetch').mockImplementation(async () => Response.json({}))
  const batches = () =>
    sent.mock.calls.map(
      ([, init]) => (JSON.parse(String(init?.body)) as { events: { step: string }[] }).events,
    )

  reportVoiceCallStep('page.enter')
  await vi.advanceTimersByTimeAsync(999)
  // An info step waits 1000 ms, so nothing has left after 999.
  expect(sent).not.toHaveBeenCalled()
  reportVoiceCallStep('x'.repeat(200), {}, 'warn')
  await vi.advanceTimersByTimeAsync(0)
  expect(batches()[0]?.map((event) => event.step.length)).toEqual([10, 120])

  // No timer fires inside the loop, so the 101st step meets a full buffer of 100 and pushes out
  // "step 0".
  for (let n = 0; n < 101; n++) reportVoiceCallStep(`step ${n}`)
  await vi.advanceTimersByTimeAsync(0)
  expect(batches()[1]?.[0]?.step).toBe('step 1')
  expect(batches()[1]).toHaveLength(25)
})

test.each([
  [{}, { voiceCallId: 'a', sessionId: 's' }],
  [{ voiceCallId: 'b' }, { voiceCallId: 'b', sessionId: null }],
  [
    { voiceCallId: 'a', sessionId: 't' },
    { voiceCallId: 'a', sessionId: 't' },
  ],
])('a step with %o belongs to %o', (payload, subject) => {
  expect(voiceCallTelemetrySubject('a', 's', payload)).toEqual(subject)
})
