/** Months and days are named in the reader's own calendar: "2026-03" and "2026-03-09". */

export interface DayQueryWindow {
  from: string
  to: string
  utcOffsetMinutes: number
}

export interface CalendarDay {
  key: string
  day: number
  isInMonth: boolean
}

const PROBE_MS = 6 * 60 * 60 * 1000
const CELLS = 42

const two = (value: number): string => String(value).padStart(2, '0')

export const monthKeyOf = (date: Date): string =>
  `${String(date.getFullYear()).padStart(4, '0')}-${two(date.getMonth() + 1)}`

const dayKeyOf = (date: Date): string => `${monthKeyOf(date)}-${two(date.getDate())}`

function firstDayOf(monthKey: string): Date {
  const [, year, month] = /^(\d{4})-(0[1-9]|1[0-2])$/.exec(monthKey) ?? []
  if (!year || !month) throw new Error('invalid_browse_month')
  return new Date(Number(year), Number(month) - 1, 1)
}

export function monthLabel(monthKey: string): string {
  const first = firstDayOf(monthKey)
  return `${first.getFullYear()}年${first.getMonth() + 1}月`
}

export function shiftMonth(monthKey: string, months: number): string {
  const first = firstDayOf(monthKey)
  return monthKeyOf(new Date(first.getFullYear(), first.getMonth() + months, 1))
}

/** Six whole weeks from the Monday on or before the first, so that every month is equally high. */
export function monthCells(monthKey: string): CalendarDay[] {
  const first = firstDayOf(monthKey)
  const lead = (first.getDay() + 6) % 7
  return Array.from({ length: CELLS }, (_, at) => {
    const date = new Date(first.getFullYear(), first.getMonth(), 1 + at - lead)
    return { key: dayKeyOf(date), day: date.getDate(), isInMonth: date.getMonth() === first.getMonth() }
  })
}

/** From the day's midnight to the next one. */
export function dayWindow(dayKey: string): { from: string; to: string } {
  const [year, month, day] = dayKey.split('-').map(Number)
  const start = new Date(year!, month! - 1, day)
  if (Number.isNaN(start.getTime()) || dayKeyOf(start) !== dayKey) throw new Error('invalid_browse_day')
  const end = new Date(year!, month! - 1, day! + 1)
  return { from: start.toISOString(), to: end.toISOString() }
}

const localOffset = (time: number): number => -new Date(time).getTimezoneOffset()

/** The month in pieces of one offset from UTC each: a change of the clocks would move days otherwise. */
export function monthDayQueryWindows(monthKey: string, offsetAt = localOffset): DayQueryWindow[] {
  const end = firstDayOf(shiftMonth(monthKey, 1)).getTime()
  let start = firstDayOf(monthKey).getTime()
  if (!(start < end)) throw new Error('invalid_browse_window')
  const windows: DayQueryWindow[] = []
  const close = (until: number): void => {
    windows.push({
      from: new Date(start).toISOString(),
      to: new Date(until).toISOString(),
      utcOffsetMinutes: offsetAt(start),
    })
    start = until
  }
  let probe = start
  while (probe + PROBE_MS < end) {
    const next = probe + PROBE_MS
    if (offsetAt(next) === offsetAt(start)) {
      probe = next
    } else {
      probe = firstChange(probe, next, offsetAt)
      close(probe)
    }
  }
  close(end)
  return windows
}

/** The first millisecond between the two at which the offset is another one. */
function firstChange(from: number, to: number, offsetAt: (time: number) => number): number {
  const offset = offsetAt(from)
  let [low, high] = [from, to]
  while (high - low > 1) {
    const middle = Math.floor((low + high) / 2)
    if (offsetAt(middle) === offset) low = middle
    else high = middle
  }
  return high
}
