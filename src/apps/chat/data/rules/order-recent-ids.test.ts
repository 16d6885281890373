/*
 * Checks the trimming, the removal of blanks and repeats, and the limit.
 */
import { expect, test } from 'vitest'
import { orderRecentIds } from './order-recent-ids'

test('the current one comes first when it is among the first eight', () => {
  const ids = ['a', ' b ', 'a', '', 'c', 'd', 'e', 'f', 'g', 'h', 'i']
  expect(orderRecentIds(ids, 'c').join('')).toBe('cabdefgh')
  // 'i' is the ninth different id, so it isn't moved up.
  expect(orderRecentIds(ids, 'i').join('')).toBe('abcdefgh')
})
