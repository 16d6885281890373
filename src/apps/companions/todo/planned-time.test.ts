/*
 * Pins down how planned times are written, where the time picker opens and which days the calendar
 * shows. Dates are built in local time and now is passed in, so neither the zone nor the current
 * day matters.
 */
import { expect, test } from 'vitest'
import { pickedTimeOf } from '@/core/reminder-time'
import { calendarDays, plannedTimeText, seedOf, shortPlannedTimeText } from './planned-time'

/**
 * Months count from 0, so 11 is December.
 */
const now = new Date(2026, 11, 19, 9, 30)
const at = (day: number, hour: number, minute: number) => new Date(2026, 11, day, hour, minute)

test('a time is short today and dated on other days', () => {
  expect(shortPlannedTimeText(at(19, 20, 0).toISOString(), now)).toBe('20:00')
  expect(shortPlannedTimeText(at(20, 8, 5).toISOString(), now)).toBe('12/20 08:05')
  expect(plannedTimeText(at(19, 20, 0).toISOString())).toBe('12/19 20:00')
  expect([plannedTimeText('soon'), shortPlannedTimeText(null, now)]).toEqual(['', ''])
})

test('the picker opens on the nearest five minutes of the same hour', () => {
  const minuteOf = (minute: number) => pickedTimeOf(at(19, 10, minute)).minute
  // 58 would round up to 60, but stays at 55 to keep the hour.
  expect([0, 2, 3, 57, 58].map(minuteOf)).toEqual([0, 0, 5, 55, 55])
  // Without a planned time the picker opens on today at 20:00.
  expect(seedOf(null, now)).toEqual({ day: at(19, 0, 0), hour: 20, minute: 0 })
})

test('a month is shown as six weeks from a Sunday', () => {
  const days = calendarDays(at(19, 0, 0))
  expect([days.length, days[0]?.getDay()]).toEqual([42, 0])
  // 1 December 2026 is a Tuesday, so the Sunday before it is 29 November.
  expect(days[0]).toEqual(new Date(2026, 10, 29))
})
