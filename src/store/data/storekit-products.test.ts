/*
 * Runs the lookups against a fake phone to check when they share, reuse or repeat a question to
 * the App Store. The cache is module state that isn't reset, so the steps build on each other and
 * their order matters.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import type { FakePhone } from '@/platform/fake-phone'
import { lookupStoreKitProducts, STOREKIT_CACHE_TTL_MS, storeKitAvailabilityOf } from './storekit-products'

/**
 * vi.mock is moved above the imports, so this holder must be hoisted as well to exist when the
 * factory fills it.
 */
const phone = vi.hoisted(() => ({}) as { current: FakePhone })
vi.mock('@/platform/bridge', async () => {
  const { FakePhone } = await import('@/platform/fake-phone')
  phone.current = new FakePhone()
  return phone.current.bridge
})

const getProducts = vi.fn()
beforeEach(() => {
  vi.useFakeTimers()
  getProducts.mockImplementation(async ({ productIds }: { productIds: string[] }) => ({
    products: productIds.filter((id) => id !== 'gone').map((id) => ({ id, displayPrice: '¥6.00' })),
  }))
  phone.current.become('ios', { BatteryStore: { getProducts } })
  // Vitest runs a function returned from beforeEach as cleanup after the test.
  return () => vi.useRealTimers()
})

test('the App Store is asked once for what several want to know, and again after five minutes', async () => {
  // Both start before either is answered: the second finds its id covered by the first and joins
  // it.
  const [all, some] = await Promise.all([
    lookupStoreKitProducts([' a ', 'b', 'a', 'gone', '']),
    lookupStoreKitProducts(['b']),
  ])
  expect(all).toMatchObject({ requestedProductIds: ['a', 'b', 'gone'], missingProductIds: ['gone'] })
  expect([some?.returnedProductIds, Object.keys(some!.productsById)]).toEqual([['b'], ['b']])
  expect(await lookupStoreKitProducts(['a'])).toMatchObject({ fromCache: true, returnedProductIds: ['a'] })
  expect(getProducts).toHaveBeenCalledOnce()
  expect(['a', 'gone', 'never'].map(storeKitAvailabilityOf)).toEqual(['available', 'missing', 'unknown'])

  // At exactly the time limit the answer already counts as stale.
  vi.advanceTimersByTime(STOREKIT_CACHE_TTL_MS)
  expect(storeKitAvailabilityOf('a')).toBe('unknown')
  // An answer with an error isn't remembered as fresh, so the next lookup asks again, which makes
  // the third call.
  getProducts.mockResolvedValueOnce({ products: [], storeKitError: { message: 'offline' } })
  await lookupStoreKitProducts(['a'])
  expect(storeKitAvailabilityOf('a')).toBe('unknown')
  await lookupStoreKitProducts(['a'])
  expect(getProducts).toHaveBeenCalledTimes(3)

  phone.current.become('android')
  expect(await lookupStoreKitProducts(['a'])).toBeNull()
})
