/*
 * Checks how the phone's maker is found and that it reaches the common call headers, with the
 * bridge replaced by a fake phone.
 */
import { expect, test, vi } from 'vitest'
import { commonCallHeaders } from './call-api'
import { hydrateDeviceManufacturer, manufacturerForRuntime, manufacturerFromUa } from './manufacturer-header'

/**
 * vi.mock is moved above the imports, so the fake it returns must be created in a hoisted block
 * too.
 */
const phone = await vi.hoisted(async () => new (await import('./fake-phone')).FakePhone())
vi.mock('./bridge', () => phone.bridge)

test('every call names the maker of the phone', async () => {
  phone.become('android', {
    StartupRecovery: { getDeviceSnapshot: async () => ({ modelName: ' Xiaomi 15 Pro' }) },
  })
  // Hydration registers the header and keeps the first word of the trimmed model name, here
  // 'Xiaomi'.
  await hydrateDeviceManufacturer()
  expect(commonCallHeaders()).toMatchObject({ 'x-cw-manufacturer': 'Xiaomi' })
})

test('the maker of each runtime', () => {
  const android = { nativeShell: true, platform: 'android' } as const
  expect(manufacturerForRuntime({ nativeShell: false, platform: 'web' })).toBe('web')
  expect(manufacturerForRuntime({ nativeShell: true, platform: 'ios' })).toBe('Apple')
  // An empty snapshot names no maker, so the user agent decides.
  expect(manufacturerForRuntime(android, { snapshot: {}, userAgent: 'Linux; Redmi Note' })).toBe('Redmi')
  expect(manufacturerFromUa('a One  Plus b')).toBe('OnePlus')
})
