/*
 * Checks how days are counted, which start date a friendship gets and what a card shows. Clock and
 * time zone are fixed around each test, because the count depends on today and on local midnight.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { defaultAnniversaryWidgets } from './anniversary-card'
import {
  anniversaryDaysSince,
  buildAnniversaryCardDisplay,
  formatAnniversaryDate,
  parseAnniversaryDate,
  resolveAnniversaryStartDate,
} from './anniversary-dates'

const zone = process.env.TZ
beforeEach(() => {
  process.env.TZ = 'America/New_York'
  vi.useFakeTimers({ now: new Date('2026-03-20T15:00:00-04:00') })
})
afterEach(() => {
  process.env.TZ = zone
  vi.useRealTimers()
})

// Day 1 is today, and a future or unreadable start gives null. From 1 to 20 March only 19 days
// less one hour pass, which rounds to 19 and so makes day 20.
test.each([
  ['2026-03-20', 1],
  ['2026-03-19T23:59:00-04:00', 2],
  ['2026-03-21', null],
  ['2026-03-01', 20], // the clocks went forward on the 8th
  ['someday', null],
])('since %s it is day %s', (start, day) => {
  expect(anniversaryDaysSince(parseAnniversaryDate(start))).toBe(day)
})

test('a start date set by hand counts only for the friendship it was set for', () => {
  // Overrides are kept by peer, so both friendships find this one; only the matching friendshipId
  // may use it.
  const overrides = { p: { date: '2024-06-05', used: 1, friendshipId: 'old', updatedAt: '' } }
  const start = (id: string) =>
    formatAnniversaryDate(
      resolveAnniversaryStartDate({ id, peerCharacterId: 'p', establishedAt: '2025-01-02' }, overrides),
    )
  expect([start('old'), start('new')]).toEqual(['2024-06-05', '2025-01-02'])
})

test('a card shows its count, or what is wrong with its date', () => {
  const [card] = defaultAnniversaryWidgets()
  expect(buildAnniversaryCardDisplay(card!, '2023-06-05')).toMatchObject({
    value: '1,020 天',
    foot: '起始日：2023-6-5',
  })
  expect(buildAnniversaryCardDisplay(card!, '')).toMatchObject({ value: '日期异常', foot: '' })
})
