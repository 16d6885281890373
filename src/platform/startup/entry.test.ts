/*
 * Checks which of two app loaders startPage() calls and what it tells the phone when loading
 * fails. The fake phone supplies the platform, and the plugin mocks supply the start-up mode and
 * the answers to milestones. Fake timers decide whether a mode arrives in time.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { startPage } from './entry'

const phone = await vi.hoisted(async () => new (await import('../fake-phone')).FakePhone())
vi.mock('@/platform/bridge', () => phone.bridge)

const getStartupMode = vi.fn<() => Promise<unknown>>()
const notifyMilestone =
  vi.fn<(milestone: { name: string; payload: { message: string } }) => Promise<unknown>>()
const StartupRecovery = { getStartupMode, notifyMilestone }
const full = vi.fn(async () => ({ fullAppStartup: Promise.resolve() }))
const lite = vi.fn(async () => ({}))

beforeEach(() => {
  vi.useFakeTimers()
  vi.spyOn(console, 'error').mockImplementation(() => {})
  // Clearing forgets the calls but keeps the implementations, so both loaders still resolve in
  // every test.
  for (const mock of [full, lite, getStartupMode, notifyMilestone]) mock.mockClear()
})
afterEach(() => void vi.useRealTimers())

// Lite starts only on Android and only when the mode arrives soon enough: 10 ms is in time, 600 ms
// is too late. An unknown mode or a failing call leads to the full app.
it.each([
  ['android', 'lite', 10, 'lite'],
  ['android', 'lite', 600, 'full'],
  ['android', 'something', 10, 'full'],
  ['android', null, 10, 'full'],
  ['ios', 'lite', 10, 'full'],
  ['web', 'lite', 10, 'full'],
] as const)('on %s, asked for %s after %i ms, starts %s', async (platform, mode, delay, expected) => {
  phone.become(platform, { StartupRecovery })
  getStartupMode.mockImplementation(async () => {
    await new Promise((resolve) => setTimeout(resolve, delay))
    if (!mode) throw new Error('no mode')
    return { mode }
  })
  // Not awaited yet, because the mode's delay passes only when the fake clock is moved.
  const started = startPage({ full, lite })
  await vi.advanceTimersByTimeAsync(1000)
  await started
  expect([full.mock.calls.length, lite.mock.calls.length]).toEqual(expected === 'full' ? [1, 0] : [0, 1])
  expect(getStartupMode).toHaveBeenCalledTimes(platform === 'android' ? 1 : 0)
})

it('tells the phone that the app did not load, until it listens', async () => {
  phone.become('ios', { StartupRecovery })
  // A rejection and a refusal each lead to another try, and the acceptance ends them, hence three
  // calls within the ten seconds.
  notifyMilestone
    .mockRejectedValueOnce(new Error('busy'))
    .mockResolvedValueOnce({ accepted: false })
    .mockResolvedValue({ accepted: true })
  const started = startPage({ full: () => Promise.reject(new Error('x'.repeat(600))), lite })
  await vi.advanceTimersByTimeAsync(10_000)
  await started
  expect(notifyMilestone).toHaveBeenCalledTimes(3)
  const { name, payload } = notifyMilestone.mock.calls[0]![0]
  expect([name, payload.message.length]).toEqual(['web_entry_load_failed', 500])
})
