/*
 * Tries the lock screen sync against a fake phone, and the reading of deep links. The sync
 * remembers in its module what it last sent, so the modules are reset and imported afresh before
 * each test; otherwise one test's orders would silence the next.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { FakePhone } from '@/platform/fake-phone'
import type { TarvoOrder } from '../data/tarvo-records'

/**
 * Vitest lifts vi.mock above the imports, so the holder that its factory fills must be hoisted
 * too.
 */
const phone = vi.hoisted(() => ({}) as { fake: FakePhone })
vi.mock('@/platform/bridge', async () => {
  const { FakePhone } = await import('@/platform/fake-phone')
  phone.fake = new FakePhone()
  return phone.fake.bridge
})

const progress = { paidAt: '2026-01-01', acceptSeconds: 20, prepSeconds: 60, rideSeconds: 90 }
const order = (status: string, more = {}) =>
  ({ id: 'o', status, shopName: '', progress, ...more }) as TarvoOrder

let sync: (order: TarvoOrder) => Promise<void>
const start = vi.fn<(item: object) => Promise<void>>(async () => undefined)
const end = vi.fn<(item: object) => Promise<void>>(async () => undefined)

beforeEach(async () => {
  vi.resetModules()
  start.mockClear()
  end.mockClear()
  ;({ syncTarvoDeliveryProgress: sync } = await import('./delivery-progress'))
  phone.fake.become('ios', { TarvoLiveActivity: { start, end } })
})

test('the lock screen hears of an order once a change, and again after a failure', async () => {
  // The refused start forgets the signature, so the second sync sends again. The third changes
  // only deliveredSubtitle, which is no part of the signature, and sends nothing: two calls in
  // all.
  start.mockRejectedValueOnce(new Error('busy'))
  await sync(order('paid'))
  await sync(order('paid'))
  await sync(order('paid', { progress: { ...progress, deliveredSubtitle: '趁热' } }))
  expect(start).toHaveBeenCalledTimes(2)
  expect(start.mock.lastCall?.[0]).toMatchObject({ orderId: 'o', shopName: '店', acceptSeconds: 20 })
  // The new status changes the signature and ends the item, with hold since this is iOS and the
  // order is completed. The repeat is silent.
  await sync(order('completed'))
  await sync(order('completed'))
  expect(end.mock.calls).toEqual([[{ orderId: 'o', hold: true }]])
})

test.each([
  ['velmora://tarvo/order/a%20b', 'a b'],
  ['velmora://shop/order/1', ''],
  ['https://tarvo/order/1', ''],
  ['%', ''],
])('the address %s names the order "%s"', async (address, orderId) => {
  const { orderOfDeepLink } = await import('./progress-open')
  expect(orderOfDeepLink(address)).toBe(orderId)
})
