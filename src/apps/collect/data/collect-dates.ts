const DAY = { month: 'numeric', day: 'numeric' } as const
const CLOCK = { hour: '2-digit', minute: '2-digit', hourCycle: 'h23' } as const

/** "12/6 16:47", with the year when it isn't this one; empty for no time. */
export function formatCollectDateTime(iso: string | null | undefined, now = new Date()): string {
  return format(iso, { ...DAY, ...CLOCK }, now)
}

/** "12/6", with the year when it isn't this one. */
export function formatCollectDate(iso: string | null | undefined, now = new Date()): string {
  return format(iso, DAY, now)
}

function format(iso: string | null | undefined, parts: Intl.DateTimeFormatOptions, now: Date): string {
  const date = new Date(iso?.trim() || NaN)
  if (Number.isNaN(date.getTime())) return ''
  const isThisYear = date.getFullYear() === now.getFullYear()
  return date.toLocaleString('zh-CN', { ...(!isThisYear && { year: 'numeric' }), ...parts })
}
