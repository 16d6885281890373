/*
 * Checks the texts for packs and for the wallet, often by mapping a function over several inputs
 * and comparing with a list in the same order. The dates carry no time zone and so are read as
 * local time, which lets the expected texts hold wherever the tests run.
 */
import { expect, test } from 'vitest'
import { bundleContentsText, campaignTimeText, isCustomBadge, purchaseLimitText } from './product-texts'
import {
  callDurationText,
  chatCoinDisplayBalance,
  limitedRewardText,
  walletSecondaryLines,
} from './wallet-texts'

test('what a pack says about itself', () => {
  expect(['推荐', ' 新品 ', '', '限时'].map(isCustomBadge)).toEqual([false, false, false, true])
  expect([3, '2', 0, 2.5, undefined, null, ''].map(purchaseLimitText)).toEqual([
    '限购3次',
    '限购2次',
    '',
    '',
    '',
    '',
    '',
  ])
  // The item with quantity 0 doesn't count, which leaves one part, too few for a contents text.
  expect(
    bundleContentsText([
      { itemType: 'COIN', quantity: 5 },
      { itemType: 'COIN', quantity: 0 },
    ]),
  ).toBe('')
  // The type is found in spite of the space and the small letters.
  expect(
    bundleContentsText([
      { itemType: ' chat_coin', quantity: 5 },
      { itemType: 'VOICE_CARD', quantity: 1 },
    ]),
  ).toBe('包含：5 聊天电池、1 音色卡')
  const [start, end] = ['2026-03-05T09:30:00', '2026-12-06T21:05:00']
  expect(campaignTimeText('range', start, end)).toBe('3-05 09:30 至 12-06 21:05')
  // An unreadable start leaves the end on its own, without the joining word.
  expect(campaignTimeText('range', 'soon', end)).toBe('12-06 21:05')
  expect(campaignTimeText('end_at', start, end)).toBe('至 12-06 21:05')
})

test('what the wallet says', () => {
  const limited = { total: 20, expiringRemaining: 5, expireAt: '2026-03-05T08:04:09' }
  expect(limitedRewardText(limited)).toBe('含限时电池 20 个，其中 5 个将于 3月5日 08:04:09 到期')
  // Without a readable expiry the whole second clause goes, not just the date.
  expect(limitedRewardText({ ...limited, expireAt: 'soon' })).toBe('含限时电池 20 个')
  expect(limitedRewardText({ total: 0 })).toBe('')
  // Text with a number is accepted, and fractions are cut: 125.9 is 2 minutes and 5 seconds.
  expect([0, 59, 60, '61', 125.9, -1, '', null].map(callDurationText)).toEqual([
    '0秒',
    '59秒',
    '1分钟',
    '1分钟1秒',
    '2分钟5秒',
    '',
    '',
    '',
  ])
  expect(walletSecondaryLines(0, 0)).toEqual([])
  // 61 seconds are split into two values, 1 minute and 1 second.
  expect(walletSecondaryLines('2', 61).map(({ value, value2 }) => [value, value2])).toEqual([
    ['2', undefined],
    ['1', '1'],
  ])
  expect([
    chatCoinDisplayBalance(0, false),
    chatCoinDisplayBalance(0, true),
    chatCoinDisplayBalance(3, true),
  ]).toEqual([null, 12, 3])
})
