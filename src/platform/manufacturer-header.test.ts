import { beforeEach, expect, test, vi } from 'vitest'
import { manufacturerForRuntime, manufacturerFromUa } from './manufacturer-header'

const phone = await vi.hoisted(async () => new (await import('./fake-phone')).FakePhone())
vi.mock('./bridge', () => phone.bridge)

const request = vi.fn<typeof fetch>()
const sentHeader = (call: number) =>
  new Headers(request.mock.calls[call]?.[1]?.headers).get('x-cw-manufacturer')

beforeEach(() => {
  vi.resetModules()
  vi.stubEnv('VITE_API_ORIGIN', 'https://api.test')
  vi.stubGlobal('fetch', request.mockReset().mockResolvedValue(new Response()))
})

test('only requests to the own back end name the maker, and a caller’s own word holds', async () => {
  phone.become('android', {
    StartupRecovery: { getDeviceSnapshot: async () => ({ modelName: ' Xiaomi 15 Pro' }) },
  })
  const { hydrateDeviceManufacturer } = await import('./manufacturer-header')
  await hydrateDeviceManufacturer()
  await hydrateDeviceManufacturer()
  await fetch('https://api.test/v1/me', { headers: { a: 'b' } })
  await fetch(new Request('https://api.test/v1/me', { headers: { 'x-cw-manufacturer': 'own' } }))
  await fetch('https://api.test.other.test/')
  expect([0, 1, 2].map(sentHeader)).toEqual(['Xiaomi', 'own', null])
  expect(request).toHaveBeenCalledTimes(3)
})

test('the maker of each runtime', () => {
  const android = { nativeShell: true, platform: 'android' } as const
  expect(manufacturerForRuntime({ nativeShell: false, platform: 'web' })).toBe('web')
  expect(manufacturerForRuntime({ nativeShell: true, platform: 'ios' })).toBe('Apple')
  expect(manufacturerForRuntime(android, { snapshot: {}, userAgent: 'Linux; Redmi Note' })).toBe('Redmi')
  expect(manufacturerFromUa('a One  Plus b')).toBe('OnePlus')
})
