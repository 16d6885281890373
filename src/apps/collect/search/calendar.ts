/** Days are written as YYYY-MM-DD, months as YYYY-MM: both stand in order as texts. */
export interface CalendarCell {
  value: string
  day: number
  inMonth: boolean
  isToday: boolean
}

const CELLS = 42

const padded = (value: number): string => String(value).padStart(2, '0')

export function localDateKey(date: Date): string {
  return `${monthKey(date)}-${padded(date.getDate())}`
}

export function monthKey(date = new Date()): string {
  // Padding the year to four digits keeps the keys in order as texts: 0099 sorts before 2024.
  return `${String(date.getFullYear()).padStart(4, '0')}-${padded(date.getMonth() + 1)}`
}

/** Midnight where the phone is; null for a day that doesn't exist. */
export function parseLocalDate(text: string): number | null {
  const parts = /^(\d{4})-(\d{2})-(\d{2})$/.exec(text)
  if (!parts) return null
  const date = dayOf(Number(parts[1]), Number(parts[2]) - 1, Number(parts[3]))
  // Impossible days roll over, so the key no longer matches: 2023-02-30 becomes 2023-03-02 and
  // yields null.
  return localDateKey(date) === text ? date.getTime() : null
}

/** Years below 100 mean themselves. */
function dayOf(year: number, month: number, day: number): Date {
  // The Date constructor reads years 0 to 99 as 1900 to 1999; setFullYear takes them literally.
  const date = new Date(2000, 0, 1)
  date.setFullYear(year, month, day)
  return date
}

function firstDayOf(month: string): Date | null {
  const parts = /^(\d{4})-(0[1-9]|1[0-2])$/.exec(month)
  return parts && dayOf(Number(parts[1]), Number(parts[2]) - 1, 1)
}

export function shiftMonthKey(month: string, by: number): string {
  const first = firstDayOf(month)
  // Months outside 0 to 11 roll into the next or previous year: 2024-01 shifted by -1 gives
  // 2023-12. An unreadable key gives the current month.
  return monthKey(first ? dayOf(first.getFullYear(), first.getMonth() + by, 1) : undefined)
}

export function monthLabel(month: string): string {
  const first = firstDayOf(month)
  return first ? `${first.getFullYear()}年${first.getMonth() + 1}月` : ''
}

/** Six weeks, from the Monday before the month begins. */
export function buildMonthGrid(month: string, today = new Date()): CalendarCell[] {
  const first = firstDayOf(month) ?? dayOf(today.getFullYear(), today.getMonth(), 1)
  // getDay starts with Sunday as 0; this counts the days since Monday. March 2024 begins on a
  // Friday, so four days come before it and the grid starts on 26 February.
  const before = (first.getDay() + 6) % 7
  const shown = monthKey(first)
  const todayKey = localDateKey(today)
  return Array.from({ length: CELLS }, (_, index) => {
    const date = dayOf(first.getFullYear(), first.getMonth(), 1 - before + index)
    const value = localDateKey(date)
    return { value, day: date.getDate(), inMonth: monthKey(date) === shown, isToday: value === todayKey }
  })
}

export function stepDateRange(start: string, end: string, picked: string): { start: string; end: string } {
  // The first pick, or one made after a full range, starts afresh. The second closes the range,
  // and an earlier day becomes its start.
  if (!start || end) return { start: picked, end: '' }
  return picked < start ? { start: picked, end: start } : { start, end: picked }
}

/** "3月5日" */
export function dayLabel(date: string): string {
  // An empty text leaves month and day undefined, which gives an empty label.
  const [, month, day] = date.split('-').map(Number)
  return month && day ? `${month}月${day}日` : ''
}

export function dateRangeLabel(start: string, end: string): string {
  if (!start) return ''
  // A range that starts and ends on the same day is written as that single day.
  return end && end !== start ? `${dayLabel(start)}–${dayLabel(end)}` : dayLabel(start)
}
