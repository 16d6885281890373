/*
 * Checks journey events from the call to the network, along with the helpers that fill in their
 * route, brand and iOS version. The sending modules are imported inside the test, after the reset
 * and the stubs, so that session and cached app info start afresh; the helpers are pure enough to
 * be imported once at the top.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { deviceBrandFromUserAgent } from './device-brand'
import { iosVersionFromUserAgent } from './journey-events'
import { telemetryRoute } from './telemetry-route'

const beacon = vi.fn<(url: string, body: Blob) => boolean>()
const request = vi.fn<(url: string, init: RequestInit) => Promise<Response>>()

beforeEach(() => {
  vi.resetModules()
  localStorage.clear()
  vi.stubGlobal('fetch', request.mockReset().mockResolvedValue(new Response()))
  Object.assign(navigator, { sendBeacon: beacon.mockReset() })
})

test('one anonymous visitor, by beacon before the login and with the token after it', async () => {
  const { trackJourneyEvent } = await import('./journey-events')
  const { setAuthSession } = await import('./auth-session')
  trackJourneyEvent('a.b')
  // The event leaves only after an awaited app info lookup, so the call must be waited for rather
  // than expected at once.
  await vi.waitFor(() => expect(beacon).toHaveBeenCalled())
  const [url, body] = beacon.mock.calls[0]!
  expect(url).toMatch(/\/v1\/user-journey\/events$/)
  const first = JSON.parse(await body.text())
  expect(first).toMatchObject({ eventName: 'a.b', pf: 'web', br: 'unknown', na: '', payload: {} })
  expect(request).not.toHaveBeenCalled()

  setAuthSession({ accessToken: 't', userId: 'u' })
  trackJourneyEvent('a.c', { x: 1 })
  await vi.waitFor(() => expect(request).toHaveBeenCalled())
  const { headers, keepalive } = request.mock.calls[0]![1]
  expect(keepalive).toBe(true)
  // The id in the header must equal the one in the earlier beacon's body; this is what ties the
  // visitor before the login to the user after it.
  expect(headers).toMatchObject({ Authorization: 'Bearer t', 'X-Corvane-Anonymous-Id': first.anonymousId })
})

// The token is dropped even when its name is percent-encoded, as %74 is the letter t, while the
// remaining query keeps its spelling, such as a%20b.
test.each([
  ['/app/', '?appId=a%20b&x', '/app/?appId=a%20b&x'],
  ['/app/reset-password', '?token=secret&lang=zh', '/app/reset-password?lang=zh'],
  ['/app/reset-password', '?%74oken=secret', '/app/reset-password'],
])('%s%s is reported as %s', (pathname, search, expected) => {
  expect(telemetryRoute({ pathname, search })).toBe(expected)
})

// The platform outranks the user agent: the same 'Xiaomi' gives apple on iOS and unknown on the
// web. When two makers are named, as in the third row, huawei wins over the honor before it.
test.each([
  ['Redmi K70 MIUI', 'android', 'xiaomi'],
  ['Android; SM-S918B Build', 'android', 'samsung'],
  ['HONOR by huawei', 'android', 'huawei'],
  ['Chromosome-m', 'android', 'unknown'],
  ['Xiaomi', 'ios', 'apple'],
  ['Xiaomi', 'web', 'unknown'],
] as const)('%s on %s is %s', (userAgent, platform, brand) => {
  expect(deviceBrandFromUserAgent(userAgent, platform)).toBe(brand)
})

test('the version of iOS is read from the user agent', () => {
  expect(iosVersionFromUserAgent('Mozilla/5.0 (iPhone; CPU iPhone OS 17_4_1 like Mac OS X)')).toBe('17.4.1')
  expect(iosVersionFromUserAgent('Mozilla/5.0 (X11; Linux)')).toBe(null)
})
