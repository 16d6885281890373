const DAY_MS = 86_400_000

/** The day on which two became friends counts as the first. */
export function friendshipDaysLabel(establishedAt: string, now = Date.now()): string {
  const days = Math.floor((now - Date.parse(establishedAt)) / DAY_MS)
  if (Number.isNaN(days)) return ''
  return days <= 0 ? '今天成为好友' : `成为好友${days + 1}天`
}
