// @vitest-environment node
import { expect, test } from 'vitest'
import { TestPhone } from '../chat/test-phone'
import { periodKeyOf } from './ledger-pages'

// Midnight in Shanghai is 16:00 UTC, so 15:59Z is still 28 February there and a minute later it is
// 1 March. That day is a Sunday, which is why its week began on 23 February and the next one
// begins a day later, on 2 March.
test('periods begin at midnight in Shanghai, weeks on Monday', () => {
  const lastMinute = Date.parse('2026-02-28T15:59:00Z')
  const nextDay = lastMinute + 60_000
  expect([periodKeyOf(lastMinute, 'month'), periodKeyOf(nextDay, 'month')]).toEqual([
    '2026-02-01',
    '2026-03-01',
  ])
  expect([periodKeyOf(nextDay, 'week'), periodKeyOf(nextDay + 86_400_000, 'week')]).toEqual([
    '2026-02-23',
    '2026-03-02',
  ])
})

// The gift comes from a character, so neither sending nor expiry books anything for the user. The
// opening bonus of 52,100 cents stays the only row: with a limit of 1 there is no next page.
test('money is shown to nobody else, and only what has moved is booked', async () => {
  const phone = await TestPhone.signUp()
  try {
    await phone.call('POST /v1/wechat-wallet/open-card')
    const { messageId } = await phone.call<{ messageId: string }>('POST /local/wallet/give', { amount: 8.88 })
    await phone.call('POST /local/wallet/expire')
    const detailFor = (account: string | undefined) =>
      phone.call(`GET /v1/wechat-wallet/messages/${messageId}?forVirtualAccountId=${account}`)
    expect(await detailFor('somebody')).toMatchObject({ error: 'identity_not_owned' })
    expect(await detailFor(phone.chatId.split(':')[1])).toMatchObject({
      detail: { amount: 888, status: 'expired_refunded', sentByUser: false },
    })
    expect(await phone.call('GET /v1/wechat-wallet/ledger?limit=1')).toMatchObject({
      items: [{ title: '开卡奖励', amount: 52_100 }],
      nextOffset: null,
    })
    const { items } = await phone.call<{ items: object[] }>('GET /v1/wechat-wallet/ledger/summaries')
    expect(items).toMatchObject([{ expense: 0, income: 52_100 }])
  } finally {
    // Runs even if an expectation fails.
    phone.close()
  }
})
