import { nextMidnight, parseLocalDate, shiftMonthKey } from '@/core/calendar-month'

export interface DayQueryWindow {
  from: string
  to: string
  utcOffsetMinutes: number
}

const PROBE_MS = 6 * 60 * 60 * 1000

/** From the day's midnight to the next one. */
export function dayWindow(dayKey: string): { from: string; to: string } {
  const start = parseLocalDate(dayKey)
  if (start === null) throw new Error('invalid_browse_day')
  return { from: new Date(start).toISOString(), to: new Date(nextMidnight(start)).toISOString() }
}

const localOffset = (time: number): number => -new Date(time).getTimezoneOffset()

/** The month in pieces of one offset from UTC each: a change of the clocks would move days otherwise. */
export function monthDayQueryWindows(monthKey: string, offsetAt = localOffset): DayQueryWindow[] {
  const first = parseLocalDate(`${monthKey}-01`)
  if (first === null) throw new Error('invalid_browse_month')
  const end = parseLocalDate(`${shiftMonthKey(monthKey, 1)}-01`)
  if (end === null || first >= end) throw new Error('invalid_browse_window')
  let start = first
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
