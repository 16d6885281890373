/*
 * Checks how the phone app's version is learned, compared and waited for. The phone is asked first
 * and the stamp on the page fills in when it fails, with failures reported through a stubbed
 * fetch. The app info module is imported within each test, after a reset, because it remembers
 * earlier versions and reports; the comparison and the version cache are used directly, a new
 * cache being made for its test.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { createNativeVersionCache } from './native-version-cache'
import { isVersionAtLeast, nativeVersionAtLeast } from './version-compare'

const phone = await vi.hoisted(async () => new (await import('./fake-phone')).FakePhone())
vi.mock('./bridge', () => phone.bridge)

/**
 * The blanks around the version are deliberate: later checks expect it trimmed.
 */
const stamp = {
  platform: 'android',
  nativeAppVersion: ' 1.10.8 ',
  nativeAppBuildNumber: '9',
  bundleIdentifier: 'a.b',
}
const request = vi.fn(async () => new Response())

beforeEach(() => {
  vi.resetModules()
  vi.stubGlobal('fetch', request.mockClear())
  vi.stubGlobal('__VELMORA_NATIVE_APP_INFO__', undefined)
})

// Parts are compared as numbers, so 9 is below 10, and missing ones count as 0, so '2' passes.
// Text that isn't purely a version fails, even where its numbers would suffice.
test.each([
  ['1.10', [1, 10, 0], true],
  ['1.9.12', [1, 10, 0], false],
  ['2', [1, 10, 0], true],
  ['1.10.0-beta', [1, 10, 0], false],
  ['', [0], false],
])('%j is at least %j: %j', (version, minimum, expected) => {
  expect(isVersionAtLeast(version, minimum)).toBe(expected)
})

// Against a 1.10 minimum, 1.100.7 is read as 1.10.7, so patch 3 fails where 4 is asked. The plain
// comparison sees 100 above 10 and passes it. Against 1.11.0 the phone version passes too.
test('a phone app numbered 1.100 belongs to the 1.10 line', () => {
  expect(nativeVersionAtLeast('1.100.7', [1, 10, 7])).toBe(true)
  expect(nativeVersionAtLeast('1.100.3', [1, 10, 4])).toBe(false)
  expect(isVersionAtLeast('1.100.3', [1, 10, 4])).toBe(true)
  expect(nativeVersionAtLeast('1.100.0', [1, 11, 0])).toBe(true)
})

test('what the phone fails to say comes from the page, and each failure is reported once', async () => {
  const getInfo = vi.fn<() => Promise<unknown>>()
  phone.become('android', { NativeAppInfo: { getInfo } })
  const { loadNativeAppInfo, currentNativeAppInfo } = await import('./native-app-info')
  const broken = Object.assign(new Error('no answer'), { code: 'GONE' })

  getInfo.mockRejectedValue(broken)
  // With no stamp on the page there is nothing to fall back on, so the phone's own error comes
  // through.
  await expect(loadNativeAppInfo()).rejects.toBe(broken)
  vi.stubGlobal('__VELMORA_NATIVE_APP_INFO__', stamp)
  expect(await loadNativeAppInfo()).toMatchObject({ nativeAppVersion: '1.10.8' })
  // The phone has failed twice in the same way by now, yet one report was sent.
  expect(request).toHaveBeenCalledTimes(1)

  // An answer with a blank version is a failure of another sort: the page fills in again, and a
  // second report goes out under its own code.
  getInfo.mockResolvedValue({ platform: 'android', nativeAppVersion: ' ' })
  expect(await loadNativeAppInfo()).toMatchObject({ nativeAppVersion: '1.10.8' })
  expect(currentNativeAppInfo()?.bundleIdentifier).toBe('a.b')
  const events = request.mock.calls.map((call) =>
    JSON.parse((call as unknown as [string, RequestInit])[1].body as string),
  )
  expect(events.map(({ event }) => event.code)).toEqual(['GONE', 'empty_version'])
  expect(events[1].event.payload).toMatchObject({
    shellVersion: '1.10.8',
    previousVersion: '1.10.8',
    errorName: '',
  })
  // Both reports carry one diagnostic id, so they can be matched to each other.
  expect(events[1].diagnosticId).toBe(events[0].diagnosticId)
})

test('a stamp with a malformed field counts as none', async () => {
  phone.become('web')
  vi.stubGlobal('__VELMORA_NATIVE_APP_INFO__', { ...stamp, nativeAppBuildNumber: '9b' })
  const { refreshNativeVersionGate, nativeAppVersionMeetsMinimum } = await import('./native-app-info')
  // Null means not checked yet. After the refresh the version is known to be '', which meets no
  // minimum, so the gate turns false.
  expect(nativeAppVersionMeetsMinimum.value).toBe(null)
  expect(await refreshNativeVersionGate()).toBe('')
  expect(nativeAppVersionMeetsMinimum.value).toBe(false)
})

test('the first connection waits for the version, but not for long', async () => {
  vi.useFakeTimers()
  const cache = createNativeVersionCache()
  // With no lookup started there is nothing to wait for; the clock isn't moved here, so the answer
  // must come without a timer.
  expect(await cache.waitForNativeAppVersion()).toBe('')

  let answer: (version: string) => void = () => undefined
  cache.startNativeAppVersionLookup(() => new Promise((resolve) => (answer = resolve)))
  const waited = cache.waitForNativeAppVersion()
  // After 400 ms the wait gives up with '', but the lookup itself stays open.
  await vi.advanceTimersByTimeAsync(400)
  expect(await waited).toBe('')
  expect(cache.isNativeAppVersionLookupSettled()).toBe(false)

  // A later wait still receives the slow answer, trimmed.
  const next = cache.waitForNativeAppVersion()
  answer(' 1.10.8 ')
  expect(await next).toBe('1.10.8')
  expect(cache.isNativeAppVersionLookupSettled()).toBe(true)

  // A failed second lookup must not erase the version already known.
  cache.startNativeAppVersionLookup(() => Promise.reject(new Error('gone')))
  await vi.runAllTimersAsync()
  expect(cache.knownNativeAppVersion()).toBe('1.10.8')
  vi.useRealTimers()
})
