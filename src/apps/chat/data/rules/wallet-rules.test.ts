/*
 * Pins down the wallet's rules for amounts, typed input, times and periods with fixed examples.
 * Most checks run a list of inputs through one function and compare the whole list, so each
 * expected value belongs to the input at the same position.
 */
import { expect, test } from 'vitest'
import {
  formatOrvilAmount,
  formatOrvilAmountCompact,
  formatOrvilAmountOrZero,
  formatOrvilCardNumber,
  orvilCentsToUnits,
} from './orvil-amounts'
import { isRedPacketAmountAllowed, normalizeOrvilAmountText, parseOrvilAmountCents } from './orvil-input'
import { addWalletDays, walletPeriodEnd, walletPeriodLabel } from './wallet-periods'
import { formatWalletDateTime, formatWalletShortTime, walletDateKey } from './wallet-times'

test('amounts are shown as money, whatever comes', () => {
  // Plain numbers are cents, and so are numeric texts: '12' is 0.12. Negative and unreadable input
  // shows as zero.
  expect([1234, 5, -300, '12', 'x', ''].map(formatOrvilAmount)).toEqual([
    '12.34',
    '0.05',
    '0.00',
    '0.12',
    '0.00',
    '0.00',
  ])
  // The compact form drops the decimals only when both are zero: 52,100 cents are 521, but 350 are
  // 3.50.
  expect([52_100, 350, 1230, 200_000].map(formatOrvilAmountCompact)).toEqual(['521', '3.50', '12.30', '2000'])
  // Unlike formatOrvilAmount, this one takes no texts: '12' gives zero where the number 12 gives
  // 0.12.
  expect(['12', NaN, 12].map(formatOrvilAmountOrZero)).toEqual(['0.00', '0.00', '0.12'])
  expect([1250, 0, -5, Infinity].map(orvilCentsToUnits)).toEqual([12.5, 0, 0, 0])
  expect(['1234-5678-9012-3456', '123456789012345'].map(formatOrvilCardNumber)).toEqual([
    '1234 5678 9012 3456',
    '',
  ])
})

test('an amount is read exactly or not at all', () => {
  // Typed text is in units, so '.5' is 50 cents. A third decimal, a zero, a lone point and
  // seventeen digits are refused, not rounded.
  const read = ['0012.5', '.5', '12.345', '0', '1.2.3', '.', '', '9'.repeat(17)]
  expect(read.map(parseOrvilAmountCents)).toEqual([1250, 50, null, null, null, null, null, null])
  // Decimals are filled up only once a point has been typed: '12.' becomes 12.00 and '12' stays.
  expect(['12.', '12.5', '12', '1.234'].map(normalizeOrvilAmountText)).toEqual(['12.00', '12.50', '12', null])
  // The limit itself is still allowed; one cent more, zero and fractions of a cent are not.
  expect([200_000, 200_001, 0, 12.5, null].map(isRedPacketAmountAllowed)).toEqual([
    true,
    false,
    false,
    false,
    false,
  ])
})

test('times and periods keep the calendar of Shanghai', () => {
  // Shanghai is eight hours ahead of UTC, so these two are 23:50 on 28 February and 00:30 on 1
  // March: the same UTC day, but two wallet days.
  const lateLastEvening = '2026-02-28T15:50:00Z'
  const afterMidnight = Date.parse('2026-02-28T16:30:00Z')
  expect(formatWalletShortTime(lateLastEvening, afterMidnight)).toBe('2月28日 23:50')
  expect(formatWalletShortTime(afterMidnight, afterMidnight)).toBe('00:30')
  expect(formatWalletDateTime(afterMidnight)).toBe('2026年03月01日 00:30:00')
  expect([walletDateKey('nonsense'), formatWalletDateTime(null)]).toEqual(['', ''])

  expect(walletPeriodLabel('week', '2026-02-26')).toBe('2月26日–3月4日')
  expect(walletPeriodLabel('month', '2026-02-01')).toBe('2026年2月')
  expect([walletPeriodEnd('2026-02-01', 'month'), walletPeriodEnd('2026-12-28', 'week')]).toEqual([
    '2026-02-28',
    '2027-01-03',
  ])
  // A day that doesn't exist and a word that is no date both come back untouched.
  expect([walletPeriodLabel('month', '2026-02-30'), addWalletDays('soon', 2)]).toEqual(['2026-02-30', 'soon'])
})
