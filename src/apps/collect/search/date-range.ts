/**
 * Builds a range of days tap by tap and words it in Chinese; days are YYYY-MM-DD strings, so
 * comparing text compares dates, and an empty string means not chosen.
 */
export function stepDateRange(start: string, end: string, picked: string): { start: string; end: string } {
  if (!start || end) return { start: picked, end: '' }
  return picked < start ? { start: picked, end: start } : { start, end: picked }
}

/** "3月5日" */
export function dayLabel(date: string): string {
  const [, month, day] = date.split('-').map(Number)
  return month && day ? `${month}月${day}日` : ''
}

export function dateRangeLabel(start: string, end: string): string {
  if (!start) return ''
  return end && end !== start ? `${dayLabel(start)}–${dayLabel(end)}` : dayLabel(start)
}
