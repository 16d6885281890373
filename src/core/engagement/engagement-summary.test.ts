/*
 * Checks that a summary is refused as a whole for one bad part, and where the launcher's number
 * comes from.
 */
import { expect, test } from 'vitest'
import { readEngagementSummary } from './engagement-summary'

const badge = (scope: string, value: unknown) => ({ scope, value, updatedAt: '2026-12-22' })
const summary = (badges: unknown, more: object = {}) => ({ unreadCount: 1, badges, ...more })
const partner = badge('settings.partner-program', 5)

test.each([
  [{ iosHomeBadgeCount: 7.9 }, 7],
  [{ iosHomeBadgeCount: -3 }, 0],
  [{ iosHomeBadgeCount: null }, 2],
])('with %o the launcher shows %i', (more, count) => {
  // Without a usable count the sum is 2: the later wechat badge replaces the 9 once its scope is
  // trimmed, and the partner programme's 5 isn't among the launcher's scopes.
  const badges = [badge('shell.app.wechat', 9), partner, badge(' shell.app.wechat ', 2)]
  expect(readEngagementSummary(summary(badges, more)).iosHomeBadgeCount).toBe(count)
})

// null is read as an object without fields, so the missing unreadCount is what gets reported.
test.each([
  [null, 'unread_count'],
  [summary({}), 'badges'],
  [summary([partner, badge('shell.app.wechat', '3')]), 'badge_value'],
  [summary([badge(' ', 3)]), 'badge_scope'],
])('%j is refused as a whole for its %s', (answer, problem) => {
  expect(() => readEngagementSummary(answer)).toThrow(`engagement_summary_invalid_${problem}`)
})
