/*
 * Checks the calendar's edges: days that would roll over into another month, the Monday start of
 * the grid, and shifts across a year's end.
 */
import { expect, test } from 'vitest'
import { buildMonthGrid, monthLabel, parseLocalDate, shiftMonthKey } from './calendar-month'

test('only days that exist are days', () => {
  expect(parseLocalDate('2024-02-29')).toBe(new Date(2024, 1, 29).getTime())
  expect(['2023-02-29', '2024-2-3', '2024-13-01', ''].map(parseLocalDate)).toEqual([null, null, null, null])
})

test('a month stands in six weeks from Monday on', () => {
  const today = new Date(2024, 8, 30)
  // 1 September 2024 is a Sunday, for which getDay gives 0, so (0 + 6) % 7 puts six days of August
  // before it.
  const september = buildMonthGrid('2024-09', today)
  expect(september).toHaveLength(42)
  expect(september[0]).toEqual({ value: '2024-08-26', day: 26, inMonth: false, isToday: false })
  expect(september.find(({ isToday }) => isToday)?.value).toBe('2024-09-30')
  expect(buildMonthGrid('2024-07', today)[0]?.value).toBe('2024-07-01')
  expect([shiftMonthKey('2024-01', -1), shiftMonthKey('2024-12', 1)]).toEqual(['2023-12', '2025-01'])
  expect([monthLabel('2024-03'), monthLabel('2024-3')]).toEqual(['2024年3月', ''])
})
