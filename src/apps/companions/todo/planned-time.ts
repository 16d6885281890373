import { pickedTimeOf, timeOnDay, type PickedTime } from '@/core/reminder-time'

/**
 * With h23 midnight is 00 and not 24.
 */
const clock: Intl.DateTimeFormatOptions = { hour: '2-digit', minute: '2-digit', hourCycle: 'h23' }

const timeOf = (planned: string | null | undefined): Date | null => {
  const time = planned ? new Date(planned) : null
  return time && !Number.isNaN(time.getTime()) ? time : null
}

/** As in "12/19 20:00"; '' without a valid time. */
export function plannedTimeText(planned: string | null | undefined): string {
  const time = timeOf(planned)
  return time ? `${time.getMonth() + 1}/${time.getDate()} ${time.toLocaleTimeString('zh-CN', clock)}` : ''
}

/** Today only the hour and minute. */
export function shortPlannedTimeText(planned: string | null | undefined, now = new Date()): string {
  const time = timeOf(planned)
  // Without a valid time the left side is undefined, so this branch is taken too and gives ''.
  if (time?.toDateString() !== now.toDateString()) return plannedTimeText(planned)
  return time.toLocaleTimeString('zh-CN', clock)
}

export const seedOf = (planned: string | null | undefined, now = new Date()): PickedTime =>
  pickedTimeOf(timeOf(planned) ?? timeOnDay(now, 20))

/**
 * The Date constructor carries days over month ends: day 0 is the last of the month before.
 */
export const addDays = (day: Date, days: number): Date =>
  new Date(day.getFullYear(), day.getMonth(), day.getDate() + days)

/** Six weeks, from the Sunday on or before the first of the month. */
export function calendarDays(month: Date): Date[] {
  const first = new Date(month.getFullYear(), month.getMonth(), 1)
  // When the first is a Tuesday, getDay() is 2 and the days start at offset -2.
  return Array.from({ length: 42 }, (_, index) => addDays(first, index - first.getDay()))
}
