// @vitest-environment node
import { expect, onTestFinished, test, vi } from 'vitest'
import { signUp, startLocalServer } from '../test-server'

const MINUTE_MS = 60_000

test('somebody calls once after a user who has left a meeting, where that is wanted', async () => {
  // `shouldAdvanceTime` lets the faked clock also move with real time, so that awaited requests
  // don't hang on a timer that stands still.
  vi.useFakeTimers({ shouldAdvanceTime: true, toFake: ['setTimeout', 'clearTimeout', 'Date'] })
  onTestFinished(() => void vi.useRealTimers())
  // With `instant` off the waits count, and `pass` moves the clock through them.
  const { ask, signal, addPersona } = await signUp(startLocalServer({ instant: false }))
  await addPersona()
  const { items: friends } = await ask<{ items: { id: string }[] }>('GET /v1/characters?characterType=npc')
  const target = { kind: 'friend', characterId: friends[0]?.id }
  const { sessionId } = await signal<{ sessionId: string }>('jianmian.session_create', { target })

  const badge = async () => {
    const { badges } = await ask<{ badges: { scope: string; value: number }[] }>('GET /v1/engagement/summary')
    // Undefined when the scope is absent, so expecting 0 also proves that the badge is listed.
    return badges.find(({ scope }) => scope === 'shell.app.jianmian')?.value
  }
  const settings = (given: object) => ask('PATCH /v1/user/proactive-message/settings', given)
  const look = () => ask(`POST /v1/jianmian/sessions/${sessionId}/living-line-read`)
  const pass = (minutes: number) => vi.advanceTimersByTimeAsync(minutes * MINUTE_MS)

  // Without this the outcome would depend on the hour at which the test runs.
  await settings({ quietHoursEnabled: false })
  // Eight minutes bring nothing while the setting for meetings is still untouched.
  await pass(8)
  expect(await badge()).toBe(0)
  await settings({ jianmianGlobalEnabled: true })
  await look()
  await pass(4)
  expect(await badge()).toBe(0)
  // By now 24 minutes have passed since the last look, and the count is exactly 1; looking again
  // clears it.
  await pass(20)
  expect(await badge()).toBe(1)
  await look()
  expect(await badge()).toBe(0)
})
