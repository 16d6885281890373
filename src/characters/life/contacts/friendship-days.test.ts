/*
 * Checks the label on both sides of the 24-hour mark, for a date ahead, and for an empty one.
 */
import { expect, test } from 'vitest'
import { friendshipDaysLabel } from './friendship-days'

test.each([
  [-1, '今天成为好友'],
  [23, '今天成为好友'],
  [25, '成为好友2天'],
])('friends for %i hours', (hours, label) => {
  const now = Date.UTC(2026, 11, 22)
  expect(friendshipDaysLabel(new Date(now - hours * 3_600_000).toISOString(), now)).toBe(label)
  expect(friendshipDaysLabel('', now)).toBe('')
})
