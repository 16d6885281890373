/*
 * Checks that an order built into receipt text can be parsed back, titled and cut into pages. One
 * sample order goes through the builder, and its text then feeds the parser, the title and the
 * slicer, so a change of format in one of them shows up here. The page sizes are fixed numbers for
 * this exact text and shift with any edit to the order.
 */
import { expect, test } from 'vitest'
import { buildTarvoReceiptInput } from './build-receipt'
import { parseTarvoReceipt, tarvoReceiptTitle } from './parse-receipt'
import { sliceTarvoReceiptPage, tarvoReceiptMinPageUnits } from './receipt-pages'

const dish = (title: string) => ({ title, quantity: 2, priceCents: 1250 })
/**
 * Three dishes are whole; the last three (no quantity, half a quantity, no price) must not reach
 * the receipt. The current year goes with an expected date of 3/5, which has no year.
 */
const order = {
  shopName: ' 小巷\t面馆\n',
  orderNo: '12 345678 90 abc',
  createdAt: `${new Date().getFullYear()}-03-05T12:00:00.000Z`,
  buyerCharacterId: 'me',
  items: [
    dish('牛肉面'),
    dish('豆浆'),
    dish('油条'),
    { title: '送的', quantity: 0, priceCents: 1 },
    { title: '半份', quantity: 0.5, priceCents: 1 },
    { title: '没有价格', quantity: 1 },
  ],
  deliveryFeeCents: 0,
  amountCents: 7500,
}
const textOf = (given: object = order) => {
  const result = buildTarvoReceiptInput('m', given, 'me', '小月')
  return result.ok ? (result.input.bodyText ?? '') : result.error
}

test('a receipt that was written reads back', () => {
  // Each amount is quantity times price, 2 × 1250 = 2500. A delivery fee of 0 has to come back as
  // 0, not as missing.
  expect(parseTarvoReceipt(textOf())).toEqual({
    title: '外卖 小巷 面馆',
    orderNo: '1234 5678 90ab c',
    orderedOn: '3/5',
    buyerName: '小月',
    recipientName: '本人',
    dishes: ['牛肉面', '豆浆', '油条'].map((title) => ({ title, quantity: 2, amountCents: 2500 })),
    deliveryCents: 0,
    paidCents: 7500,
  })
  expect(tarvoReceiptTitle(textOf())).toBe('外卖 小巷 面馆 · 牛肉面、豆浆、油条')
})

test('an order without a time has none on its receipt, one without an amount no receipt', () => {
  const result = buildTarvoReceiptInput('m', { ...order, createdAt: ' ' }, 'me', '')
  expect(result).toMatchObject({ ok: true, input: { sourceRef: 'm' } })
  expect(JSON.stringify(result)).not.toMatch(/occurredAt|下单时间/)
  expect(textOf({ ...order, amountCents: undefined })).toBe('这条内容暂时不能收藏')
  expect(textOf({ ...order, items: Array(300).fill(dish('很长很长的菜名')) })).toBe('正文过长')
})

// The header must start the text exactly, and a shop name is required. Of two shop names the last
// one counts, and an unknown line is ignored.
test.each([
  ['receipt', null],
  [' tarvo.receipt.v1\n店名\t面馆', null],
  ['tarvo.receipt.v1\n配送费\t300', null],
  ['tarvo.receipt.v1\n店名\t面馆\n店名\t粥铺\n别的\t1', '外卖 粥铺'],
])('%j is titled %s', (text, title) => {
  expect(parseTarvoReceipt(text)?.title ?? null).toBe(title)
  expect(tarvoReceiptTitle(text, ' 小票 ')).toBe(title ?? '小票')
})

test('a long receipt goes over several pages, each a receipt of its own', () => {
  const text = textOf()
  const first = sliceTarvoReceiptPage(text, 0, 60)
  // One dish already needs 62 units here, so the page goes over the limit of 60 rather than come
  // out without a dish.
  expect(first).toMatchObject({ units: 62, sourceStart: 0, nextDishOffset: 1, done: false })
  const second = sliceTarvoReceiptPage(text, 1, 60)
  expect(second).toMatchObject({ units: 52, nextDishOffset: 3, done: true, sourceEnd: text.length })
  expect(text.slice(second?.sourceStart)).toMatch(/^菜\t豆浆/)
  expect(second && parseTarvoReceipt(second.text)).toMatchObject({ orderNo: null, paidCents: 7500 })
  // An offset past the last dish still gives a closing page, as large as the minimum for offset 3.
  expect(sliceTarvoReceiptPage(text, 9, 60)).toMatchObject({ units: 40, done: true })
  expect(sliceTarvoReceiptPage(text, 0, 86)).toMatchObject({ text, units: 86, done: true })
  expect([0, 1, 3].map((offset) => tarvoReceiptMinPageUnits(text, offset))).toEqual([62, 34, 40])
})
