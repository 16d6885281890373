/*
 * Checks how ledger entries and orders become lines, and which entries lead to a scene bill. entry
 * supplies a plain debit, so each case names only what differs from it.
 */
import { expect, test } from 'vitest'
import type { BatteryLedgerEntry } from '../data/ledger'
import { ledgerRow, orderRow, sceneBillLockNo } from './ledger-rows'

const entry = (changes: Partial<BatteryLedgerEntry>): BatteryLedgerEntry => ({
  id: '1',
  direction: 'debit',
  amount: 3,
  title: '聊天回复',
  status: 'success',
  occurredAt: 'never',
  ...changes,
})

// 'never' is no date, hence the empty time in each case. 3725 seconds are 62 × 60 + 5, and the
// asset type counts despite its spaces and small letters.
test.each([
  [{}, '-3 电池', '成功'],
  [{ direction: 'neutral', status: 'released', meta: { unitName: '聊天电池' } }, '未扣聊天电池', '已释放'],
  [{ direction: 'credit', amount: 3725, meta: { assetType: ' call_duration ' } }, '+62分钟5秒', '成功'],
  [
    { direction: 'credit', amount: undefined as never, status: 'new', meta: { assetType: 'CALL_DURATION' } },
    '+0秒',
    '处理中',
  ],
])('a movement reads %j', (changes, amount, status) => {
  expect(ledgerRow(entry(changes))).toMatchObject({ amount, status, time: '' })
})

test('only what an answer in a chat has cost can be looked into', () => {
  const meta = { paymentSourceType: 'CONSUME', paymentSourceId: 'SCN1', assetType: 'CHAT_COIN' }
  // A case with its own meta replaces the whole object, which is why those cases spread the shared
  // one first.
  const lockNo = (changes: Partial<BatteryLedgerEntry>) => sceneBillLockNo(entry({ meta, ...changes }))
  expect(lockNo({})).toBe('SCN1')
  // Another asset qualifies only through the scene key.
  expect(lockNo({ meta: { ...meta, assetType: 'COIN', sceneKey: 'chat.reply' } })).toBe('SCN1')
  expect(lockNo({ meta: { ...meta, assetType: 'COIN' } })).toBeNull()
  expect(lockNo({ meta: { ...meta, paymentSourceId: 'B1' } })).toBeNull()
  expect(lockNo({ direction: 'credit' })).toBeNull()
})

test('an order without its price or payment still has a line', () => {
  const order = { orderNo: 'B1', bundleId: 'b', productId: 'p', createTime: '2026-03-15T14:05:00' }
  expect(orderRow(order)).toMatchObject({ amount: '', status: '支付处理中', time: '03/15 14:05' })
  // 600 reads ¥6.00, so the total is in hundredths, and a missing currency is taken as CNY.
  expect(orderRow({ ...order, totalAmount: 600, status: 'PAID' }).amount).toBe('¥6.00')
})
