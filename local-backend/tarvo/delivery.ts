import type { Backend } from '../context'
import { announceSummary } from '../engagement/summary'
import { createBackendEvent } from '../backend-event'
import { tarvoIn, type OrderStatus, type StoredOrder } from './records'

const MINUTE_MS = 60_000
export const ACCEPT_MS = 6000

const orderMoved = createBackendEvent<[order: StoredOrder]>()
/** An order has been accepted, picked up or delivered. */
export const onOrderMoved = orderMoved.on

/** How long the rider needs to the shop, in minutes; the phone draws the way by the same rule. */
export const approachMinutes = (etaMinutes: number): number => Math.min(Math.max(etaMinutes * 0.3, 1), 4)

const NEXT: Partial<Record<OrderStatus, OrderStatus>> = {
  paid: 'accepted',
  accepted: 'delivering',
  delivering: 'completed',
}

function dueAt({ status, statusChangedAt, createdAt, etaMinutes }: StoredOrder): number {
  const since = Date.parse(statusChangedAt)
  if (status === 'paid') return since + ACCEPT_MS
  if (status === 'accepted') return since + approachMinutes(etaMinutes) * MINUTE_MS
  return Date.parse(createdAt) + etaMinutes * MINUTE_MS
}

export const isUnderWay = ({ status }: StoredOrder): boolean => NEXT[status] !== undefined

/** Brings the order on its way, a stage after the other. */
export function followOrder(backend: Backend, order: StoredOrder): void {
  if (!isUnderWay(order)) return
  const { status } = order
  backend.later(Math.max(0, dueAt(order) - Date.now()), () => {
    if (order.status === status) advanceOrder(backend, order)
  })
}

export function advanceOrder(backend: Backend, order: StoredOrder): void {
  const next = NEXT[order.status]
  if (!next || !tarvoIn(backend).orders.includes(order)) return
  order.status = next
  order.statusChangedAt = new Date().toISOString()
  backend.state.changed()
  orderMoved.emit(backend, order)
  announceSummary(backend, order.userId)
  followOrder(backend, order)
}
