import { mount } from '@vue/test-utils'
import { beforeEach, expect, test, vi } from 'vitest'
import { fetchComplianceGates } from '@/core/compliance/compliance-gates'
import type { FakePhone } from '@/platform/fake-phone'
import { applyMeFromLoginResponse } from '@/platform/me-record'
import BatteryStorePageBoundary from './BatteryStorePageBoundary.vue'

/**
 * vi.mock is moved above the imports, so what its factories use has to be hoisted as well. The
 * bridge mock fills in `current`.
 */
const phone = vi.hoisted(() => ({}) as { current: FakePhone })
vi.mock('@/platform/bridge', async () => {
  const { FakePhone } = await import('@/platform/fake-phone')
  phone.current = new FakePhone()
  return phone.current.bridge
})
const track = vi.hoisted(() => vi.fn())
// Only trackJourneyEvent is replaced; the module's other exports stay real.
vi.mock('@/platform/journey-events', async (original) => ({
  ...(await original<object>()),
  trackJourneyEvent: track,
}))
const store = vi.hoisted(() => ({ failures: 0 }))
vi.mock('./BatteryStorePage.vue', () => ({
  default: {
    render() {
      // Compares first and then counts down: 2 makes two renders throw and lets the third through.
      if (store.failures-- > 0) throw new Error('broken')
      return 'the store'
    },
  },
}))

beforeEach(() => {
  store.failures = 0
  vi.spyOn(console, 'warn').mockReturnValue()
  // Makes a new Response for each call, as a body can be read only once.
  vi.spyOn(globalThis, 'fetch').mockImplementation(async () =>
    Response.json({ gates: { batteryStoreRequiresCompliance: true } }),
  )
})
/**
 * Mounts afresh each time, so every check starts from the current phone and identity.
 */
const text = () => mount(BatteryStorePageBoundary).text()

test('on iPhones only grown-ups who have proved it may buy', async () => {
  phone.current.become('ios')
  // Has to finish before the first mount, so that the gate is known by then.
  await fetchComplianceGates({ refresh: true })
  const be = (me: object) => applyMeFromLoginResponse({ user: { id: 'anna', ...me } }, 'anna')
  expect(text()).toContain('购买前需实名认证')
  be({ realNameVerified: true, realNameIsAdult: false })
  expect(text()).toContain('暂无法购买小电池')
  be({ realNameVerified: true, realNameIsAdult: true })
  expect(text()).toBe('the store')
  be({})
  // The identity is unproven again, yet on Android the store opens.
  phone.current.become('android')
  expect(text()).toBe('the store')
})

test('a store that breaks says so, and opens anew', async () => {
  phone.current.become('android')
  // The first mount and the first click use up both failures; the second click opens the store.
  store.failures = 2
  const page = mount(BatteryStorePageBoundary)
  for (const _ of [1, 2]) {
    await vi.waitFor(() => expect(page.text()).toContain('错误码：3001'))
    await page.get('button').trigger('click')
  }
  expect(page.text()).toBe('the store')
  expect(track).toHaveBeenCalledWith(
    'battery_store.render_failed',
    expect.objectContaining({ errorCode: 3001, error: 'broken', surface: 'native' }),
  )
})
