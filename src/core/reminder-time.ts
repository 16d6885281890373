export const REMINDER_MINUTE_STEP = 5
const DEFAULT_HOUR = 20

/** Where a time picker stands. */
export interface PickedTime {
  /** Midnight of the chosen day. */
  day: Date
  hour: number
  minute: number
}

/** On a step of five minutes, but never in the next hour. */
export function pickedTimeOf(time: Date): PickedTime {
  const minute = Math.min(
    Math.round(time.getMinutes() / REMINDER_MINUTE_STEP) * REMINDER_MINUTE_STEP,
    60 - REMINDER_MINUTE_STEP,
  )
  return { day: startOfDay(time), hour: time.getHours(), minute }
}

export function startOfDay(date: Date): Date {
  return timeOnDay(date, 0)
}

export function timeOnDay(day: Date, hour: number, minute = 0): Date {
  return new Date(day.getFullYear(), day.getMonth(), day.getDate(), hour, minute)
}

export function daysBetween(from: Date, to: Date): number {
  // A day of a clock change is an hour longer or shorter.
  return Math.round((startOfDay(to).getTime() - startOfDay(from).getTime()) / 86_400_000)
}

/** The current minute isn't past. */
export function isPastMinute(date: Date, now = new Date()): boolean {
  return floorToMinute(date) < floorToMinute(now)
}

export function isPastTimeOnDay(day: Date, hour: number, minute: number, now = new Date()): boolean {
  return isPastMinute(timeOnDay(day, hour, minute), now)
}

/** This evening, or as soon as can be chosen when that is over. */
export function defaultReminderTime(now = new Date()): Date {
  const evening = timeOnDay(now, DEFAULT_HOUR)
  return isPastMinute(evening, now) ? nextReminderSlot(now) : evening
}

function nextReminderSlot(now: Date): Date {
  const minute = Math.ceil(now.getMinutes() / REMINDER_MINUTE_STEP) * REMINDER_MINUTE_STEP
  return timeOnDay(now, now.getHours(), minute)
}

const floorToMinute = (date: Date): number => Math.floor(date.getTime() / 60_000)
