const DAY_MS = 86_400_000

/** When a photo was asked for, as short as it stays clear; '' for no time. */
export function recordTimeLabel(createdAt: string, now = new Date()): string {
  const time = new Date(createdAt)
  if (Number.isNaN(time.getTime())) return ''
  const clock = time.toLocaleTimeString('zh-CN', { hour: '2-digit', minute: '2-digit', hour12: false })
  const dayOf = (date: Date) => Date.UTC(date.getFullYear(), date.getMonth(), date.getDate()) / DAY_MS
  const daysAgo = dayOf(now) - dayOf(time)
  if (daysAgo === 0) return `今天 ${clock}`
  if (daysAgo === 1) return `昨天 ${clock}`
  const date = `${time.getMonth() + 1}月${time.getDate()}日`
  return time.getFullYear() === now.getFullYear() ? date : `${time.getFullYear()}年${date}`
}
