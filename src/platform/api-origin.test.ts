/*
 * Checks how the server's origin is chosen and how addresses are built from it. The settings are
 * stubbed first and the module is imported afterwards, because it reads them while loading.
 */
import { beforeEach, expect, test, vi } from 'vitest'

const phone = await vi.hoisted(async () => new (await import('./fake-phone')).FakePhone())
vi.mock('./bridge', () => phone.bridge)

beforeEach(() => {
  // Without this the next import would return the module with the former test's settings.
  vi.resetModules()
  vi.unstubAllEnvs()
  localStorage.clear()
  phone.become('web')
})

test('every address is built from the one origin', async () => {
  vi.stubEnv('VITE_API_ORIGIN', 'https://api.test:8443/base//')
  const { apiOrigin, apiUrl, gatewayWsUrl, getApiEnvironmentInfo } = await import('./api-origin')
  expect(apiOrigin()).toBe('https://api.test:8443/base')
  expect(apiUrl('v1/me')).toBe(apiUrl('/v1/me'))
  // The socket address takes only the host and port from the origin, so `/base` is missing here,
  // and `https:` becomes `wss:`.
  expect(gatewayWsUrl()).toBe('wss://api.test:8443/v1/gateway/ws')
  expect(getApiEnvironmentInfo()).toMatchObject({ currentId: 'formal', currentLabel: '正式服（包内默认）' })
})

test('only a developer’s build inside the phone lets its server be chosen', async () => {
  vi.stubEnv('VITE_API_ORIGIN', 'http://formal.test')
  vi.stubEnv('VITE_API_TEST_ORIGIN', 'http://test.test')
  localStorage.setItem('cw.apiEnvironment', 'test')
  phone.become('ios')
  expect((await import('./api-origin')).apiOrigin()).toBe('http://formal.test')

  vi.resetModules()
  vi.stubEnv('VITE_API_OVERRIDE', '1')
  const { apiOrigin, getApiEnvironmentInfo } = await import('./api-origin')
  expect(apiOrigin()).toBe('http://test.test')
  expect(getApiEnvironmentInfo()).toMatchObject({
    canOverride: true,
    overrideId: 'test',
    currentLabel: '测服',
  })
  // The runtime is asked anew at every call, so the stored choice stops counting without another
  // import.
  phone.become('web')
  expect(apiOrigin()).toBe('http://formal.test')
})
