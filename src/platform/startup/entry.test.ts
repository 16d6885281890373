import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { startPage } from './entry'

const phone = vi.hoisted(() => ({
  platform: 'android',
  getStartupMode: vi.fn(),
  notifyMilestone: vi.fn(),
}))

vi.mock('@/platform/bridge', () => ({
  detectPlatformRuntime: () => ({ nativeShell: phone.platform !== 'web', platform: phone.platform }),
  isPluginAvailable: () => true,
  getPlugin: () => phone,
}))

const full = vi.fn(async () => ({ fullAppStartup: Promise.resolve() }))
const lite = vi.fn(async () => ({}))

beforeEach(() => {
  vi.useFakeTimers()
  vi.spyOn(console, 'error').mockImplementation(() => {})
  for (const mock of [full, lite, phone.getStartupMode, phone.notifyMilestone]) mock.mockClear()
})
afterEach(() => void vi.useRealTimers())

it.each([
  ['android', 'lite', 10, 'lite'],
  ['android', 'lite', 600, 'full'],
  ['android', 'something', 10, 'full'],
  ['android', null, 10, 'full'],
  ['ios', 'lite', 10, 'full'],
  ['web', 'lite', 10, 'full'],
])('on %s, asked for %s after %i ms, starts %s', async (platform, mode, delay, expected) => {
  phone.platform = platform
  phone.getStartupMode.mockImplementation(async () => {
    await new Promise((resolve) => setTimeout(resolve, delay))
    if (!mode) throw new Error('no mode')
    return { mode }
  })
  const started = startPage({ full, lite })
  await vi.advanceTimersByTimeAsync(1000)
  await started
  expect([full.mock.calls.length, lite.mock.calls.length]).toEqual(expected === 'full' ? [1, 0] : [0, 1])
  expect(phone.getStartupMode).toHaveBeenCalledTimes(platform === 'android' ? 1 : 0)
})

it('tells the phone that the app did not load, until it listens', async () => {
  phone.platform = 'ios'
  phone.notifyMilestone
    .mockRejectedValueOnce(new Error('busy'))
    .mockResolvedValueOnce({ accepted: false })
    .mockResolvedValue({ accepted: true })
  const started = startPage({ full: () => Promise.reject(new Error('x'.repeat(600))), lite })
  await vi.advanceTimersByTimeAsync(10_000)
  await started
  expect(phone.notifyMilestone).toHaveBeenCalledTimes(3)
  const { name, payload } = phone.notifyMilestone.mock.calls[0]![0]
  expect([name, payload.message.length]).toEqual(['web_entry_load_failed', 500])
})
