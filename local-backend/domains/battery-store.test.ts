// @vitest-environment node
import { beforeEach, expect, test, vi } from 'vitest'
import { signPurchase } from '../battery/apple'
import { batteryAssetsOf, giveLimitedBatteries, payForReply, spendBatteries } from '../battery/assets'
import { orderByReference, settleOrder } from '../battery/orders'
import { batteryStore } from './battery-store'
import { createFakeBackend } from './fake-backend'

let server: ReturnType<typeof createFakeBackend>
beforeEach(() => {
  server = createFakeBackend(batteryStore)
  return () => server.close()
})

async function post(path: string, body: object): Promise<Record<string, unknown>> {
  const init = { method: 'POST', body: JSON.stringify(body) }
  return (await server.fetch(`http://phone.test/v1/battery-store/${path}`, init)).json()
}
const coins = () => batteryAssetsOf(server.backend, server.userId).asset.availableCoinBalance
const appleOrder = () => post('orders', { bundleId: 'battery.60', appleUserUuidCheckout: 1 })

test('a purchase at Apple is credited once, and to the order that it was made for', async () => {
  const before = coins()
  const [first, second] = [await appleOrder(), await appleOrder()]
  const productId = String(first.productId)
  const purchase = signPurchase(server.backend, productId, String(first.appAccountToken))
  const verify = (transactionJws: string) => post('apple/verify', { orderNo: second.orderNo, transactionJws })
  const { transactionId, signedTransactionInfo } = purchase

  const credited = { ok: true, finishAllowed: true, orderNo: first.orderNo, transactionId }
  expect(await verify(signedTransactionInfo)).toEqual(credited)
  expect(await verify(signedTransactionInfo)).toEqual(credited)
  expect(coins()).toBe(before + 60)

  const [head, body] = signedTransactionInfo.split('.')
  expect(await verify(`${head}.${body}.AAAA`)).toMatchObject({ error: 'apple_transaction_invalid' })
  const another = signPurchase(server.backend, 'app.velmora.battery.1280', String(second.appAccountToken))
  expect(await verify(another.signedTransactionInfo)).toMatchObject({ error: 'apple_transaction_mismatch' })
  expect(coins()).toBe(before + 60)
})

test('a campaign sells only what it offers, and to each user as often as it says', async () => {
  const offer = { purchaseCampaignProductId: 'cosy-first', channel: 'ALIPAY', scene: 'APP' }
  expect(await post('orders', { ...offer, bundleId: 'battery.1280' })).toMatchObject({
    error: 'campaign_bundle_mismatch',
  })
  const { orderNo, payParams } = await post('orders', { ...offer, bundleId: 'cosy.first' })
  const { out_trade_no: reference } = JSON.parse(new URLSearchParams(String(payParams)).get('biz_content')!)
  const order = orderByReference(server.backend, reference)!
  expect(order.orderNo).toBe(orderNo)
  settleOrder(server.backend, order)
  settleOrder(server.backend, order)
  expect(batteryAssetsOf(server.backend, server.userId).asset.chatCoinBalance).toBe(20)
  expect(await post('orders', { ...offer, bundleId: 'cosy.first' })).toMatchObject({
    error: 'campaign_purchase_limit_reached',
  })
})

test('batteries that expire are used first, and the books tell of every change', async () => {
  vi.useFakeTimers({ toFake: ['Date'] })
  const { backend, userId } = server
  const start = coins()
  giveLimitedBatteries(backend, userId, 10)
  spendBatteries(backend, userId, 4, '寄信')
  payForReply(backend, userId)
  expect(batteryAssetsOf(backend, userId).limitedReward).toMatchObject({ total: 5, expiringRemaining: 5 })
  expect(() => spendBatteries(backend, userId, 10_000, '寄信')).toThrow('电量不足')

  vi.setSystemTime(Date.now() + 25 * 60 * 60 * 1000)
  expect(coins()).toBe(start)
  const { items } = await server.get('http://phone.test/v1/battery-store/ledger?limit=4')
  expect(items).toMatchObject([
    { direction: 'debit', amount: 5, title: '限时小电池过期' },
    { direction: 'debit', amount: 1, meta: { sceneKey: 'chat.reply' } },
    { direction: 'debit', amount: 4, title: '寄信' },
    { direction: 'credit', amount: 10 },
  ])
  const [, reply] = items as { meta: { paymentSourceId: string } }[]
  const bill = `http://phone.test/v1/battery-store/scene-bill?lockNo=${reply!.meta.paymentSourceId}`
  expect(await server.get(bill)).toEqual({ total: 1, chatCoin: 0, rewardCoin: 1, generalCoin: 0 })
  vi.useRealTimers()
})
