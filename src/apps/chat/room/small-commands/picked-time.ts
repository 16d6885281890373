import {
  defaultReminderTime,
  isPastMinute,
  isPastTimeOnDay,
  pickedTimeOf,
  REMINDER_MINUTE_STEP,
  timeOnDay,
  type PickedTime,
} from '@/core/reminder-time'

export const HOURS = Array.from({ length: 24 }, (_, hour) => hour)
export const MINUTES = Array.from(
  { length: 60 / REMINDER_MINUTE_STEP },
  (_, step) => step * REMINDER_MINUTE_STEP,
)

export const dateOf = ({ day, hour, minute }: PickedTime): Date => timeOnDay(day, hour, minute)

/** Over once its last minute to choose is. */
export const isPastHour = (day: Date, hour: number, now: Date): boolean =>
  isPastTimeOnDay(day, hour, 60 - REMINDER_MINUTE_STEP, now)

/** Where the picker stands for a time; for none or a past one on what it suggests. */
export function startingTime(wanted: Date | null, now: Date): PickedTime {
  const isUsable = wanted && !Number.isNaN(wanted.getTime()) && !isPastMinute(wanted, now)
  const picked = pickedTimeOf(isUsable ? wanted : defaultReminderTime(now))
  return chooseMinute(picked, picked.minute, now)
}

/** Hour and minute stay, unless they are over on that day. */
export function chooseDay(picked: PickedTime, day: Date, now: Date): PickedTime {
  const next = { ...picked, day }
  return isPastMinute(dateOf(next), now) ? startingTime(null, now) : next
}

/** Of past hours and minutes, the first that is still to come. */
export function chooseHour(picked: PickedTime, wanted: number, now: Date): PickedTime {
  const { day, minute } = picked
  const isOver = (hour: number) => isPastHour(day, hour, now)
  const hour = isOver(wanted) ? HOURS.find((each) => !isOver(each)) : wanted
  return hour === undefined ? picked : chooseMinute({ ...picked, hour }, minute, now)
}

export function chooseMinute(picked: PickedTime, wanted: number, now: Date): PickedTime {
  const isOver = (minute: number) => isPastTimeOnDay(picked.day, picked.hour, minute, now)
  const minute = isOver(wanted) ? (MINUTES.find((each) => !isOver(each)) ?? picked.minute) : wanted
  return { ...picked, minute }
}
