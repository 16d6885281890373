import { localDateKey } from '@/core/calendar-month'

/** The day of an entry, where the phone is; today for one without a time. */
export function collectDateKeyOfIso(iso: string | null | undefined, now = new Date()): string {
  const date = new Date(iso || NaN)
  return localDateKey(Number.isNaN(date.getTime()) ? now : date)
}

/** An entry for an earlier day stands at that day's end. */
export function occurredAtForDateKey(key: string, now = new Date()): string {
  const parts = /^(\d{4})-(\d{2})-(\d{2})$/.exec(key)
  if (!parts || key === localDateKey(now)) return now.toISOString()
  const [year, month, day] = parts.slice(1).map(Number) as [number, number, number]
  return new Date(year, month - 1, day, 23, 59, 59, 999).toISOString()
}
