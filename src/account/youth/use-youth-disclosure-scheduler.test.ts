/*
 * Runs the disclosure scheduler on fake time with a fake phone, user record and server, and checks
 * when the sheet appears, goes and comes back. The rules, gates and storefront modules are the
 * real ones, so what they keep in memory and in storage carries over between steps. The tests
 * change one input, then advance the clock through isShown, which also lets watchers and promises
 * finish.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { effectScope, ref, type EffectScope } from 'vue'

const phone = await vi.hoisted(async () => new (await import('@/platform/fake-phone')).FakePhone())
vi.mock('@/platform/bridge', () => phone.bridge)
const me = await vi.hoisted(async () => (await import('vue')).shallowRef<object>({ id: 'anna' }))
// Applying an answer does nothing here, so an acknowledgement never reaches the user record.
vi.mock('@/platform/me-record', () => ({ meUser: me, applyMeFromLoginResponse: () => undefined }))
vi.mock('@/core/session/access', () => ({ getAccessToken: () => 'token' }))

let scope: EffectScope
/**
 * Read at each request, so a test can swap the gates before the next fetch.
 */
let gates: object
const active = ref(true)

async function start() {
  // Imported on each start, so that after vi.resetModules the scheduler and its rules begin with
  // fresh module state.
  const { useYouthDisclosureScheduler } = await import('./use-youth-disclosure-scheduler')
  scope = effectScope()
  const onAcknowledged = vi.fn()
  const deps = { phase: () => 'ready', isActive: () => active.value, isSettled: () => true, onAcknowledged }
  const scheduler = scope.run(() => useYouthDisclosureScheduler(deps))!
  const isShown = async (ms = 2000) => {
    await vi.advanceTimersByTimeAsync(ms)
    return scheduler.visible.value
  }
  return { ...scheduler, onAcknowledged, isShown }
}

beforeEach(() => {
  vi.resetModules()
  vi.useFakeTimers({ now: 1e12 })
  vi.spyOn(console, 'info').mockReturnValue()
  localStorage.clear()
  sessionStorage.clear()
  phone.become('android')
  me.value = { id: 'anna' }
  active.value = true
  gates = { youthDisclosureEnabled: true }
  vi.spyOn(globalThis, 'fetch').mockImplementation(async (url) =>
    Response.json(
      String(url).endsWith('/gates') ? { gates } : { user: { id: 'anna', youthDisclosureAdultAckAt: 'now' } },
    ),
  )
  // Vitest runs the returned function after the test.
  return () => {
    scope.stop()
    vi.useRealTimers()
  }
})

test('it comes 2 s after the phone has settled, again after a restart, and a day later', async () => {
  const first = await start()
  // 1999 ms is just too early; one more makes the full 2000.
  expect([await first.isShown(1999), await first.isShown(1)]).toEqual([false, true])
  await first.acknowledge()
  expect([first.onAcknowledged.mock.calls, await first.isShown(60_000)]).toEqual([[['anna']], false])
  expect(await first.isAwaited()).toBe(false)

  scope.stop()
  // Stands for the restart: the session's marks go, while localStorage stays.
  sessionStorage.clear()
  const restarted = await start()
  expect(await restarted.isAwaited()).toBe(true)
  expect(await restarted.isShown()).toBe(true)
  await restarted.acknowledge()
  // The second showing was at 62,000 + 2,000 = 64,000 ms after the start, so this is a day and six
  // seconds later.
  vi.setSystemTime(1e12 + 86_400_000 + 70_000)
  active.value = false
  // Lets the watcher see the inactive state. Without it, false and true would fall into one tick
  // and no review would run.
  await restarted.isShown(0)
  active.value = true
  expect(await restarted.isShown()).toBe(true)
})

test('it goes when youth mode is on, and never comes where the store is that of another country', async () => {
  const { isShown } = await start()
  await isShown()
  me.value = { id: 'anna', uiPrefs: { youthMode: { enabled: true } } }
  expect(await isShown(0)).toBe(false)
  scope.stop()

  me.value = { id: 'bea' }
  gates = { youthDisclosureEnabled: true, iosNonChinaStorefrontSkipYouthDisclosure: true }
  let countryCode = 'USA'
  phone.become('ios', { NativeAppInfo: { getStorefront: async () => ({ countryCode }) } })
  vi.resetModules()
  const abroad = await start()
  expect(await abroad.isShown(5000)).toBe(false)
  active.value = false
  // Going to the background drops the known storefront, so the new country is asked for on return;
  // lower case is accepted too.
  countryCode = 'chn'
  await abroad.isShown(0)
  active.value = true
  expect(await abroad.isShown()).toBe(true)
})

test('who says in a chat that they are a child must prove their age', async () => {
  gates = { suspectedMinorForceRealName: true }
  const { isShown, acknowledge, onAcknowledged } = await start()
  expect(await isShown(5000)).toBe(false)
  // Imported after start, to reach the same module instance that the scheduler watches.
  const { noteAgeDisclosureInText } = await import('../data/youth-disclosure-rules')
  noteAgeDisclosureInText('anna', '我今年才12岁')
  expect(await isShown()).toBe(true)
  await acknowledge()
  const { currentRoute } = await import('@/shell/navigation/route-stack')
  // The way leads to the real-name page, and nothing counts as acknowledged.
  expect([currentRoute.value.pageName, onAcknowledged.mock.calls]).toEqual(['RealNameVerification', []])
  expect(await isShown(60_000)).toBe(false)
})
