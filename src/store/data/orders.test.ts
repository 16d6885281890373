/*
 * Checks the two order calls that inspect their answers, with the HTTP function mocked so that
 * each test dictates what the server says.
 */
import { expect, test, vi } from 'vitest'
import { createBatteryOrder, verifyAppleTransaction } from './orders'

/**
 * Vitest moves vi.mock above the imports, so the function it hands out must be hoisted as well.
 */
const { answer } = vi.hoisted(() => ({ answer: vi.fn() }))
vi.mock('./battery-store-http', () => ({ batteryStoreFetch: answer }))

const asked = { orderNo: 'B1', transactionJws: 'jws', transactionId: 't' }
/**
 * The answer names B0 although B1 was asked about, and must still be accepted.
 */
const delivered = { ok: true, finishAllowed: true, orderNo: 'B0', transactionId: 't' }

test('a purchase may be finished only when the server says that it is delivered', async () => {
  answer.mockResolvedValue(delivered)
  expect(await verifyAppleTransaction(asked)).toEqual(delivered)
  // 65 characters are one too many for an order number, and 'u' is a well-formed id of a different
  // transaction.
  const bad = [
    { finishAllowed: false },
    { orderNo: 'B'.repeat(65) },
    { transactionId: ' ' },
    { transactionId: 'u' },
  ]
  for (const difference of bad) {
    answer.mockResolvedValue({ ...delivered, ...difference })
    await expect(verifyAppleTransaction(asked)).rejects.toThrow('apple_delivery_not_ready')
  }
})

test('an order at Apple needs the token that ties its purchase to the user', async () => {
  answer.mockResolvedValue({ orderNo: 'B1', appAccountToken: 'abc' })
  await expect(createBatteryOrder('pack')).rejects.toThrow('apple_account_token_required')
  expect(await createBatteryOrder('pack', { channel: 'WECHAT', androidVersionCode: 12.7 })).toBeTruthy()
  const [, { body }] = answer.mock.lastCall!
  expect(JSON.parse(JSON.stringify(body))).toEqual({
    bundleId: 'pack',
    channel: 'WECHAT',
    androidVersionCode: 12,
  })
})
