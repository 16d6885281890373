const EIGHT_HOURS_MS = 8 * 60 * 60_000

/** The calendar day that the street lives in, whatever the phone's time zone. */
export function reviewDate(createdAt: string | undefined): string {
  const time = Date.parse(createdAt ?? '')
  return Number.isNaN(time) ? '' : new Date(time + EIGHT_HOURS_MS).toISOString().slice(0, 10)
}
