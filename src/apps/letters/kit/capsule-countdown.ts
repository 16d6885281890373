import type { Letter } from '../data/letter-records'

const MINUTE_MS = 60_000

export interface CapsuleCountdown {
  label: string
  /** In ms; infinite when the label stays. */
  nextChangeIn: number
}

/** Counts whole days of the calendar, so that a change of the clocks doesn't lose one. */
const dayNumber = (date: Date): number =>
  Date.UTC(date.getFullYear(), date.getMonth(), date.getDate()) / (24 * 60 * MINUTE_MS)

/** How long until a capsule opens. */
export function letterCapsuleCountdown({ deliverAt, refreshAt }: Letter, now: number): CapsuleCountdown {
  const opening = Date.parse(deliverAt ?? '')
  if (Number.isNaN(opening)) return { label: '未设置开启时间', nextChangeIn: Infinity }
  const left = (refreshAt ?? opening) - now
  if (left <= 0) return { label: '', nextChangeIn: Infinity }
  // The present by the clock that `deliverAt` was set by.
  const present = new Date(opening - left)
  const days = dayNumber(new Date(opening)) - dayNumber(present)
  if (days === 0) {
    return { label: `${Math.ceil(left / MINUTE_MS)}分钟后开启`, nextChangeIn: left % MINUTE_MS || MINUTE_MS }
  }
  const midnight = new Date(present)
  midnight.setHours(24, 0, 0, 0)
  const label = days <= 365 ? `${days}天后开启` : `${Math.round((days * 10) / 365) / 10}年后开启`
  return { label, nextChangeIn: midnight.getTime() - present.getTime() }
}
