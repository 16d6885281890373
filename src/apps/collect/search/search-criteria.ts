/*
 * Turns the days of a search into moments: local dates become millisecond bounds, and those become
 * ISO strings, with null for a side left open.
 */
import { nextMidnight, parseLocalDate } from '@/core/calendar-month'

export interface SearchCriteria {
  query: string
  start: string
  end: string
}

/** In milliseconds; the end is exclusive. */
export function dateRangeBounds({ start, end }: Omit<SearchCriteria, 'query'>) {
  const from = parseLocalDate(start)
  const to = parseLocalDate(end)
  if (from === null && to === null) return null
  return { start: from ?? -Infinity, end: to === null ? Infinity : nextMidnight(to) }
}

export function occurredBounds(criteria: Omit<SearchCriteria, 'query'>) {
  const bounds = dateRangeBounds(criteria)
  // Missing bounds fall to the default, so no range and an open side both end as null; toISOString
  // would throw on Infinity.
  const isoOf = (time = Infinity) => (Number.isFinite(time) ? new Date(time).toISOString() : null)
  return { occurredFrom: isoOf(bounds?.start), occurredTo: isoOf(bounds?.end) }
}

export function hasSearchCriteria(criteria: SearchCriteria): boolean {
  return criteria.query.trim() !== '' || dateRangeBounds(criteria) !== null
}
