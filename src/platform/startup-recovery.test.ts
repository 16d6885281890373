/*
 * Runs the start-up reporting against a fake phone whose plugin answers are set for each test. The
 * module under test keeps its state at module level, so each test imports it anew after the
 * registry has been reset. Fake timers drive the retries and the heartbeat, and the assertions
 * read what reached the plugin, the journey events and the toast.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'

/**
 * Hoisted above the imports because the mock factory for the bridge needs it; static imports
 * aren't ready at that point, hence the dynamic one.
 */
const phone = await vi.hoisted(async () => new (await import('./fake-phone')).FakePhone())
vi.mock('./bridge', () => phone.bridge)
const journey = vi.hoisted(() => vi.fn())
vi.mock('./journey-events', () => ({ trackJourneyEvent: journey }))

const plugin = {
  notifyMilestone: vi.fn<(milestone: { name: string; payload: object }) => Promise<unknown>>(),
  getDeviceSnapshot: vi.fn<() => Promise<unknown>>(),
  consumeSafeStart: vi.fn<() => Promise<unknown>>(),
  consumePendingEvents: vi.fn<() => Promise<unknown>>(),
}

beforeEach(() => {
  // Without this, a critical milestone sent in one test would count as already sent in the next.
  vi.resetModules()
  vi.useFakeTimers()
  journey.mockReset()
  // The phone takes everything unless a test says otherwise. The reset also drops one-time answers
  // that a test left unused.
  plugin.notifyMilestone.mockReset().mockResolvedValue({ accepted: true })
  plugin.getDeviceSnapshot.mockReset().mockResolvedValue({ modelName: 'X 1' })
  plugin.consumePendingEvents.mockReset().mockResolvedValue({ events: [] })
  phone.become('android', { StartupRecovery: plugin })
})
afterEach(() => void vi.useRealTimers())

const sent = () => plugin.notifyMilestone.mock.calls.map(([{ name }]) => name)

// With instant answers the tries fall at 0, 500, 2000 and 6000 ms, and the fifth follows once the
// page has loaded. The milestone that isn't critical gets a single try, and the second call for
// the critical one is ignored although every try failed.
test('a phone that refuses hears a critical milestone five times, and never again', async () => {
  plugin.notifyMilestone.mockResolvedValue({ accepted: false })
  const { notifyStartupMilestone } = await import('./startup-recovery')
  notifyStartupMilestone('web_js_started')
  notifyStartupMilestone('web_vue_mounted')
  await vi.advanceTimersByTimeAsync(6000)
  notifyStartupMilestone('web_js_started')
  await vi.advanceTimersByTimeAsync(60_000)
  expect(sent()).toEqual(['web_js_started', 'web_vue_mounted', ...Array<string>(4).fill('web_js_started')])
})

// The rejection counts as a retry. Both answers then count as success: the first as a duplicate,
// the empty object as that of an older phone app, so two calls are all.
test.each([[{ accepted: true, duplicate: true }], [{}]])('the answer %j ends the retries', async (answer) => {
  plugin.notifyMilestone.mockRejectedValueOnce(new Error('busy')).mockResolvedValue(answer)
  const { notifyStartupMilestone } = await import('./startup-recovery')
  notifyStartupMilestone('web_mount_failed')
  await vi.advanceTimersByTimeAsync(60_000)
  expect(sent()).toHaveLength(2)
})

// The plugin is looked up on each call, so the phone can change from iOS to Android within one
// import.
test('the heartbeat is Android’s and ends with the first surface', async () => {
  phone.become('ios', { StartupRecovery: plugin })
  const { notifyStartupMilestone, startWebHeartbeat } = await import('./startup-recovery')
  startWebHeartbeat()
  expect(sent()).toEqual([])

  phone.become('android', { StartupRecovery: plugin })
  startWebHeartbeat()
  // The second start does nothing. Beats go out at 0, 1000 and 2000 ms, and the lite surface in
  // between doesn't end them, which makes three.
  startWebHeartbeat()
  await vi.advanceTimersByTimeAsync(1000)
  notifyStartupMilestone('lite_surface_presented')
  await vi.advanceTimersByTimeAsync(1000)
  notifyStartupMilestone('first_surface_presented')
  await vi.advanceTimersByTimeAsync(5000)
  expect(sent().filter((name) => name === 'web_heartbeat')).toHaveLength(3)
})

test('a recording that a crash cut off is mentioned once, when there is something to see', async () => {
  const toast = vi.fn()
  vi.stubGlobal('__cw_toast', toast)
  const crash = (name: string) => ({ name, payload: { audioCaptureInterrupted: true }, createdAtMs: 5 })
  // Only the first of the three passes: the second name isn't on the list of passed events, and
  // null has no name at all.
  plugin.consumePendingEvents.mockResolvedValueOnce({
    events: [crash('android.webview.process_terminated'), crash('android.made.up'), null],
  })
  const recovery = await import('./startup-recovery')
  recovery.drainNativePendingEvents()
  await vi.runAllTimersAsync()
  // The crash is reported right away, but the toast waits for the first surface.
  expect(toast).not.toHaveBeenCalled()
  expect(journey.mock.calls).toEqual([
    [
      'android.webview.process_terminated',
      { modelName: 'X 1', audioCaptureInterrupted: true, nativeCreatedAtMs: 5 },
    ],
  ])
  recovery.notifyStartupMilestone('first_surface_presented')
  await vi.runAllTimersAsync()
  // One more drain shows that the notice was used up with the first toast.
  recovery.drainNativePendingEvents()
  await vi.runAllTimersAsync()
  expect(toast.mock.calls).toEqual([['页面异常，录音已中断，请重新录制']])
})

// The page's own handler returns true, and that result has to come back through the hook. The
// message of 600 characters arrives cut to 500.
test('uncaught errors are reported until start-up is over, and still reach the page’s own handler', async () => {
  const own = vi.fn(() => true)
  window.onerror = own
  const { installFatalErrorHooks, stopFatalErrorForwarding } = await import('./startup-recovery')
  installFatalErrorHooks()
  const raise = () => window.onerror?.('x'.repeat(600), 'app.js', 1, 2, new Error('broken'))
  expect(raise()).toBe(true)
  await vi.runAllTimersAsync()
  expect(plugin.notifyMilestone.mock.calls[0]![0]).toMatchObject({
    name: 'web_fatal_error',
    payload: { message: 'x'.repeat(500), source: 'app.js', lineno: 1, colno: 2 },
  })
  expect(journey).toHaveBeenCalledWith(
    'android.startup.web_fatal_error',
    expect.objectContaining({ error: 'broken' }),
  )
  stopFatalErrorForwarding()
  raise()
  expect(own).toHaveBeenCalledTimes(2)
  // After forwarding stops, the second error reaches only the page's own handler, so the phone
  // still has just the one report.
  expect(sent()).toHaveLength(1)
  // The window outlives the module reset, so the handler has to be taken off by hand.
  window.onerror = null
})

test('without the phone’s plugin everything is silent and neutral', async () => {
  phone.become('web')
  const recovery = await import('./startup-recovery')
  recovery.notifyStartupMilestone('web_js_started')
  recovery.trackRecoverySucceeded()
  expect(await recovery.getCachedDeviceSnapshot()).toEqual({})
  expect(await recovery.consumeNativeSafeStart()).toBe(false)
  expect([sent(), journey.mock.calls]).toEqual([[], []])
})

// The two calls made together share one request and both get the empty result of its failure. The
// next call asks again and succeeds, and the last is served from memory, so the phone is asked
// twice.
test('the device snapshot is asked until it answers', async () => {
  const { getCachedDeviceSnapshot } = await import('./startup-recovery')
  plugin.getDeviceSnapshot.mockRejectedValueOnce(new Error('busy'))
  expect(await Promise.all([getCachedDeviceSnapshot(), getCachedDeviceSnapshot()])).toEqual([{}, {}])
  expect(await getCachedDeviceSnapshot()).toEqual({ modelName: 'X 1' })
  await getCachedDeviceSnapshot()
  expect(plugin.getDeviceSnapshot).toHaveBeenCalledTimes(2)
})
