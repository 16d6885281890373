/*
 * Turns an order's timestamps and promised minutes into the rider's share of the way and a line of
 * text. Both rest on the same estimates: the time to the shop, counted from the last status
 * change, and the arrival, counted from the payment. The moment is passed in, so the same order
 * and time give the same answer.
 */
import type { TarvoOrder } from '../data/tarvo-records'
import { normalizeOrderStatus } from '../display/order-display'

const MINUTE_MS = 60_000
const STEPS = ['paid', 'accepted', 'delivering', 'completed']

/**
 * Gives -1 when the normalised status is none of the steps.
 */
export const stepOf = ({ status }: Pick<TarvoOrder, 'status'>): number =>
  STEPS.indexOf(normalizeOrderStatus(status))

const timeOf = (text: string | undefined): number | null => {
  const time = Date.parse(text ?? '')
  return Number.isNaN(time) ? null : time
}
const clamp = (value: number, least: number, most: number) => Math.min(Math.max(value, least), most)

/** How long the rider needs to the shop. */
const approachMs = ({ etaMinutes }: TarvoOrder) => clamp((etaMinutes ?? 10) * 0.3, 1, 4) * MINUTE_MS

function promisedArrival({ paidAt, etaMinutes }: TarvoOrder): number | null {
  const paid = timeOf(paidAt)
  return paid === null || typeof etaMinutes !== 'number' ? null : paid + etaMinutes * MINUTE_MS
}

/**
 * Rounds up, and to one at least: 90 seconds are 2 minutes, 10 seconds are 1.
 */
const wholeMinutes = (ms: number) => Math.max(1, Math.ceil(ms / MINUTE_MS))

/** The share of the way that the rider has behind them. */
export function mapProgress(order: TarvoOrder | undefined, now: number, isJustDelivered: boolean): number {
  if (!order) return 0
  if (isJustDelivered) return 1
  const changed = timeOf(order.statusChangedAt)
  if (order.status === 'accepted') {
    return changed === null ? 0.5 : clamp((now - changed) / approachMs(order), 0.03, 1)
  }
  if (order.status !== 'delivering' || !order.paidAt || typeof order.etaMinutes !== 'number') return 0
  const arrival = promisedArrival(order)
  if (arrival === null) return 0.5
  // The assertion holds because an unreadable paidAt has already made the arrival null.
  const start = changed ?? timeOf(order.paidAt)!
  // The divisor is a minute at least, so a status change at or after the promised arrival can't
  // divide by zero or less. The cap of 0.97 leaves the full way to isJustDelivered.
  return clamp((now - start) / Math.max(arrival - start, MINUTE_MS), 0, 0.97)
}

/** What the rider says on the map. */
export function bubbleText(order: TarvoOrder, now: number): string {
  if (order.status === 'completed') return '已送达'
  if (order.status === 'delivering') {
    const arrival = promisedArrival(order)
    if (arrival === null) return '骑手正在送货'
    return arrival <= now ? '骑手即将送达' : `约 ${wholeMinutes(arrival - now)} 分钟送达`
  }
  if (order.status !== 'accepted') return '等待商家接单'
  const changed = timeOf(order.statusChangedAt)
  if (changed === null) return '约 1 分钟到达商家'
  const left = approachMs(order) - (now - changed)
  return left <= 0 ? '已到达商家' : `约 ${wholeMinutes(left)} 分钟到达商家`
}
