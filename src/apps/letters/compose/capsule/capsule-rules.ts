/** To whom a capsule goes: the recipient as they were, are, or will be. */
export type CapsuleMode = 'past' | 'now' | 'future'
export type AgeRange = readonly [min: number, max: number]

const OLDEST = 100_000
const YEARS_AHEAD = 1000

/**
 * Gives the ages strictly on the chosen side of the current one: from 30, 'past' gives [1, 29] and
 * 'future' [31, 100000]. Null means there is nothing to choose: the mode is 'now', the age is
 * missing, fractional or out of bounds, or the side is empty, as 'past' from 1 makes [1, 0].
 */
export function capsuleAgeRange(mode: CapsuleMode, currentAge: number | null | undefined): AgeRange | null {
  if (mode === 'now' || !Number.isInteger(currentAge)) return null
  const age = currentAge as number
  if (age < 1 || age > OLDEST) return null
  const [min, max] = mode === 'past' ? [1, age - 1] : [age + 1, OLDEST]
  return min > max ? null : [min, max]
}

/**
 * Number.isInteger turns down null, undefined and NaN, which is what makes the two `age!` sound.
 * Both ends of the range count as inside.
 */
export function isTargetAgeInRange(age: number | null | undefined, range: AgeRange | null): age is number {
  return range !== null && Number.isInteger(age) && age! >= range[0] && age! <= range[1]
}

/** So far ahead a capsule may open. */
function latestOpening(now: number): Date {
  const latest = new Date(now)
  latest.setUTCFullYear(latest.getUTCFullYear() + YEARS_AHEAD)
  return latest
}

/** Empty when a capsule can open then. `text` is a local time, YYYY-MM-DDTHH:mm. */
export function openingTimeProblem(text: string, now = Date.now()): string {
  if (!text) return '请选择开启时间'
  const time = new Date(text).getTime()
  // A text that can't be read gives NaN, and NaN fails this comparison and the next one, so it
  // ends at the last message instead of passing.
  if (time <= now) return '开启时间已过，请重新选择'
  return time <= latestOpening(now).getTime() ? '' : '请选择未来的开启时间'
}

export const isOpeningTimeValid = (text: string, now = Date.now()): boolean =>
  openingTimeProblem(text, now) === ''

export interface DateParts {
  year: number
  month: number
  day: number
  hour: number
  minute: number
}

/** Each depends on those before it. */
export const TIME_WHEEL_FIELDS = ['year', 'month', 'day', 'hour', 'minute'] as const
type TimeField = (typeof TIME_WHEEL_FIELDS)[number]

const CEILINGS = { month: 12, hour: 23, minute: 59 }

export function datePartsOf(date: Date): DateParts {
  return {
    year: date.getFullYear(),
    month: date.getMonth() + 1,
    day: date.getDate(),
    hour: date.getHours(),
    minute: date.getMinutes(),
  }
}

export function timeOfParts({ year, month, day, hour, minute }: DateParts): Date {
  // A year below 100 isn't meant for the last century.
  const date = new Date(2000, 0, 1, hour, minute)
  date.setFullYear(year, month - 1, day)
  return date
}

const padded = (value: number, length = 2): string => String(value).padStart(length, '0')

export function toLocalDateTimeText(time: string | number | Date): string {
  const date = new Date(time)
  if (Number.isNaN(date.getTime())) return ''
  const { year, month, day, hour, minute } = datePartsOf(date)
  return `${padded(year, 4)}-${padded(month)}-${padded(day)}T${padded(hour)}:${padded(minute)}`
}

/** The same time tomorrow. */
export function defaultOpeningTime(now = Date.now()): string {
  const date = new Date(now)
  // setDate carries over month and year: from 31 December 2026, 23:30, this gives
  // 2027-01-01T23:30.
  date.setDate(date.getDate() + 1)
  return toLocalDateTimeText(date)
}

export interface TimeBounds {
  lower: DateParts
  upper: DateParts
}

/**
 * The lower bound is the start of the current year, not the current minute, so the wheels can show
 * a time that is over; openingTimeProblem is what turns it down.
 */
export function openingTimeBounds(now = Date.now()): TimeBounds {
  const lower = { year: new Date(now).getFullYear(), month: 1, day: 1, hour: 0, minute: 0 }
  return { lower, upper: datePartsOf(latestOpening(now)) }
}

/**
 * Day 0 of the following month is the last day of this one: February 2027 asks for month 3, day 0,
 * and gets 28. For December, month 13 rolls into the next year and back to the 31st.
 */
const daysIn = ({ year, month }: DateParts): number =>
  timeOfParts({ year, month: month + 1, day: 0, hour: 0, minute: 0 }).getDate()

export function timeWheelRange(
  field: TimeField,
  parts: DateParts,
  { lower, upper }: TimeBounds,
): readonly [min: number, max: number] {
  if (field === 'year') return [lower.year, upper.year]
  const before = TIME_WHEEL_FIELDS.slice(0, TIME_WHEEL_FIELDS.indexOf(field))
  // A bound limits a field only when every coarser field equals that bound. With an upper bound of
  // 10 May 3026, May 3026 ends at day 10 while April 3026 keeps its 30 days.
  const standsAt = (bound: DateParts) => before.every((each) => parts[each] === bound[each])
  const floor = field === 'month' || field === 'day' ? 1 : 0
  const ceiling = field === 'day' ? daysIn(parts) : CEILINGS[field]
  return [standsAt(lower) ? lower[field] : floor, standsAt(upper) ? Math.min(ceiling, upper[field]) : ceiling]
}

export function clampDateParts(parts: DateParts, bounds: TimeBounds): DateParts {
  const clamped = { ...parts }
  // Goes from year to minute, because each range is worked out from the fields already clamped.
  // 2027-02-31 with hour NaN and minute 61 becomes 2027-02-28 00:59.
  for (const field of TIME_WHEEL_FIELDS) {
    const [min, max] = timeWheelRange(field, clamped, bounds)
    const value = clamped[field]
    clamped[field] = Number.isInteger(value) ? Math.min(max, Math.max(min, value)) : min
  }
  // A local time that the clocks skip comes back from Date with other parts: where 02:00 jumps to
  // 03:00, 02:30 returns as 03:30. That shifted time is used unless it lies outside the bounds.
  const time = timeOfParts(clamped)
  const real = datePartsOf(time)
  if (TIME_WHEEL_FIELDS.every((field) => real[field] === clamped[field])) return clamped
  // The clocks skip this hour.
  if (time < timeOfParts(bounds.lower)) return bounds.lower
  return time > timeOfParts(bounds.upper) ? bounds.upper : real
}

/** The rows of a long wheel that are drawn. */
export function wheelRenderWindow(count: number, index: number): { start: number; end: number } {
  // Both ends are inclusive, so at most 17 rows are drawn; an empty wheel gives end -1.
  return { start: Math.max(0, index - 8), end: Math.min(count - 1, index + 8) }
}
