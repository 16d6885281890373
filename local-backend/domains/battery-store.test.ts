// @vitest-environment node
import { beforeEach, expect, test, vi } from 'vitest'
import { signPurchase } from '../battery/apple'
import {
  batteryAssetsOf,
  giveAsset,
  giveLimitedBatteries,
  payForReply,
  releaseBatteries,
  spendBatteries,
} from '../battery/assets'
import { entriesOf } from '../battery/ledger'
import { orderByReference, payableOrder, settleOrder } from '../battery/orders'
import { batteryStore } from './battery-store'
import { createFakeBackend } from './fake-backend'

let server: ReturnType<typeof createFakeBackend>
// Vitest runs the returned function after the test, so each test gets its own server and closes
// it.
beforeEach(() => {
  server = createFakeBackend(batteryStore)
  return () => server.close()
})

/**
 * The HTTP status isn't looked at: a refusal comes back as a body with an error field, which the
 * tests match on.
 */
async function post(path: string, body: object): Promise<Record<string, unknown>> {
  const init = { method: 'POST', body: JSON.stringify(body) }
  return (await server.fetch(`http://phone.test/v1/battery-store/${path}`, init)).json()
}
const coins = () => batteryAssetsOf(server.backend, server.userId).asset.availableCoinBalance
const appleOrder = () => post('orders', { bundleId: 'battery.60', appleUserUuidCheckout: 1 })

test('a purchase at Apple is credited once, and to the order that it was made for', async () => {
  const before = coins()
  // The orders are made one after the other and are alike but for their numbers and tokens, so the
  // token alone can tell which one a purchase belongs to.
  const [first, second] = [await appleOrder(), await appleOrder()]
  const productId = String(first.productId)
  const purchase = signPurchase(server.backend, productId, String(first.appAccountToken))
  // Sends the second order's number on purpose. The purchase carries the first order's token, and
  // the answer must name the first order.
  const verify = (transactionJws: string) => post('apple/verify', { orderNo: second.orderNo, transactionJws })
  const { transactionId, signedTransactionInfo } = purchase

  const credited = { ok: true, finishAllowed: true, orderNo: first.orderNo, transactionId }
  expect(await verify(signedTransactionInfo)).toEqual(credited)
  // The same transaction again gets the same answer, yet the balance below has gone up by 60 and
  // not by 120.
  expect(await verify(signedTransactionInfo)).toEqual(credited)
  expect(coins()).toBe(before + 60)

  // Header and payload stay as they were and just the signature is replaced, so the refusal must
  // come from checking it.
  const [head, body] = signedTransactionInfo.split('.')
  expect(await verify(`${head}.${body}.AAAA`)).toMatchObject({ error: 'apple_transaction_invalid' })
  // Validly signed, but for a product that the second order, a battery.60, wasn't made for.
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
  // The Alipay params are a query string whose biz_content field holds JSON; the order's reference
  // travels in there as out_trade_no.
  const { out_trade_no: reference } = JSON.parse(new URLSearchParams(String(payParams)).get('biz_content')!)
  const order = orderByReference(server.backend, reference)!
  expect(order.orderNo).toBe(orderNo)
  settleOrder(server.backend, order)
  // Settling a second time must add nothing: the chat balance below is 20, not 40.
  settleOrder(server.backend, order)
  expect(batteryAssetsOf(server.backend, server.userId).asset.chatCoinBalance).toBe(20)
  expect(await post('orders', { ...offer, bundleId: 'cosy.first' })).toMatchObject({
    error: 'campaign_purchase_limit_reached',
  })
})

test('batteries that expire are used first, and the books tell of every change', async () => {
  // Just Date is faked. The real timers keep running, so the awaited requests can still finish.
  vi.useFakeTimers({ toFake: ['Date'] })
  const { backend, userId } = server
  const start = coins()
  // Of these 10, the letter takes 4 and the reply 1, which leaves the 5 expected below.
  giveLimitedBatteries(backend, userId, 10)
  spendBatteries(backend, userId, 4, '寄信')
  payForReply(backend, userId)
  expect(batteryAssetsOf(backend, userId).limitedReward).toMatchObject({ total: 5, expiringRemaining: 5 })
  // A spending that can't be covered throws and leaves no row: the ledger below goes straight from
  // the reply to the expiry.
  expect(() => spendBatteries(backend, userId, 10_000, '寄信')).toThrow('电量不足')

  // 25 hours are enough for the limited batteries to expire. The ordinary balance is untouched,
  // since both spendings came out of the limited ones.
  vi.setSystemTime(Date.now() + 25 * 60 * 60 * 1000)
  expect(coins()).toBe(start)
  // The newest entry comes first, so the list reads backwards from the expiry to the gift.
  const { items } = await server.get('http://phone.test/v1/battery-store/ledger?limit=4')
  expect(items).toMatchObject([
    { direction: 'debit', amount: 5, title: '限时小电池过期' },
    { direction: 'debit', amount: 1, meta: { sceneKey: 'chat.reply' } },
    { direction: 'debit', amount: 4, title: '寄信' },
    { direction: 'credit', amount: 10 },
  ])
  // The second row is the reply; its payment source id is what the scene bill is asked for by.
  const [, reply] = items as { meta: { paymentSourceId: string } }[]
  const bill = `http://phone.test/v1/battery-store/scene-bill?lockNo=${reply!.meta.paymentSourceId}`
  expect(await server.get(bill)).toEqual({ total: 1, chatCoin: 0, rewardCoin: 1, generalCoin: 0 })
  vi.useRealTimers()
})

test('money is taken once, in time, and no more often than an offer allows', async () => {
  vi.useFakeTimers({ toFake: ['Date'] })
  const order = async (bundle: object) => {
    const { payParams } = await post('orders', { ...bundle, channel: 'WECHAT', scene: 'APP' })
    return (payParams as { prepayid: string }).prepayid
  }
  const pay = (reference: string) => settleOrder(server.backend, payableOrder(server.backend, reference))
  const offer = { bundleId: 'cosy.first', purchaseCampaignProductId: 'cosy-first' }
  // Both offer orders exist before either is paid, so the limit of the offer has to hold at
  // payment too, not just when ordering.
  const [first, second, late] = [
    await order(offer),
    await order(offer),
    await order({ bundleId: 'battery.60' }),
  ]
  pay(first)
  expect(() => pay(first)).toThrow('order_paid')
  expect(() => pay(second)).toThrow('campaign_purchase_limit_reached')
  // After 31 minutes the unpaid order no longer counts as payable.
  vi.setSystemTime(Date.now() + 31 * 60 * 1000)
  expect(() => pay(late)).toThrow('order_cancelled')
  vi.useRealTimers()
})

test('an answer takes what it costs from two kinds of batteries or isn’t given; what is released costs nothing', () => {
  const { backend, userId } = server
  const start = coins()
  giveAsset(backend, userId, { assetType: 'CHAT_COIN', amount: 1, kind: 'reward', title: '礼物' })
  // The first answer costs 3: the 1 chat battery and 2 ordinary ones. That leaves start - 2, so a
  // second answer costing start can't be covered and takes nothing.
  expect([payForReply(backend, userId, 3), payForReply(backend, userId, start)]).toEqual([true, false])
  // One answer paid from two kinds makes two rows, of 1 and 2. Both carry the whole bill and the
  // same payment source id.
  const rows = entriesOf(backend, userId).slice(-2)
  expect(rows.map(({ amount, bill }) => [amount, bill])).toEqual(
    [1, 2].map((amount) => [amount, { total: 3, chatCoin: 1, rewardCoin: 0, generalCoin: 2 }]),
  )
  expect(rows[0]!.meta.paymentSourceId).toBe(rows[1]!.meta.paymentSourceId)
  const row = spendBatteries(backend, userId, 2, '许愿')
  releaseBatteries(backend, userId, row)
  // Releasing the same row twice gives the 2 back once, so the balance ends at start - 2 and not
  // at start.
  releaseBatteries(backend, userId, row)
  expect(coins()).toBe(start - 2)
})
