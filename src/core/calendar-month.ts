/** Days are written as YYYY-MM-DD, months as YYYY-MM, by the phone's clock: both stand in order as texts. */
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
  return `${String(date.getFullYear()).padStart(4, '0')}-${padded(date.getMonth() + 1)}`
}

/** Midnight where the phone is; null for a day that doesn't exist. */
export function parseLocalDate(text: string): number | null {
  const parts = /^(\d{4})-(\d{2})-(\d{2})$/.exec(text)
  if (!parts) return null
  const date = dayOf(Number(parts[1]), Number(parts[2]) - 1, Number(parts[3]))
  return localDateKey(date) === text ? date.getTime() : null
}

/** Days aren't all as long as each other. */
export function nextMidnight(time: number): number {
  const date = new Date(time)
  return dayOf(date.getFullYear(), date.getMonth(), date.getDate() + 1).getTime()
}

/** Years below 100 mean themselves. */
function dayOf(year: number, month: number, day: number): Date {
  const date = new Date(2000, 0, 1)
  date.setFullYear(year, month, day)
  return date
}

function firstDayOf(month: string): Date | null {
  const first = parseLocalDate(`${month}-01`)
  return first === null ? null : new Date(first)
}

export function shiftMonthKey(month: string, by: number): string {
  const first = firstDayOf(month)
  return monthKey(first ? dayOf(first.getFullYear(), first.getMonth() + by, 1) : undefined)
}

export function monthLabel(month: string): string {
  const first = firstDayOf(month)
  return first ? `${first.getFullYear()}年${first.getMonth() + 1}月` : ''
}

/** Six weeks from the Monday on or before the first, so that every month is equally high. */
export function buildMonthGrid(month: string, today = new Date()): CalendarCell[] {
  const first = firstDayOf(month) ?? dayOf(today.getFullYear(), today.getMonth(), 1)
  const before = (first.getDay() + 6) % 7
  const shown = monthKey(first)
  const todayKey = localDateKey(today)
  return Array.from({ length: CELLS }, (_, index) => {
    const date = dayOf(first.getFullYear(), first.getMonth(), 1 - before + index)
    const value = localDateKey(date)
    return { value, day: date.getDate(), inMonth: monthKey(date) === shown, isToday: value === todayKey }
  })
}
