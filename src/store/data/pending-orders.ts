/*
 * Keeps a list of unfinished purchases in local storage, under a key that depends on the API
 * origin. Each change reads the whole list, derives a new one and writes it back. Exported readers
 * see the entries of the signed-in user, while changes work on the full list and so leave other
 * users' orders in place.
 */
import { getSessionUserId } from '@/core/session/access'
import { isDictionary } from '@/platform/read-values'
import { LocalStorageAdapter } from '@/platform/storage'
import { perApiOrigin } from './origin-key'

export type PendingOrderStage =
  | 'order_created'
  | 'verify_started'
  | 'verify_succeeded'
  | 'finish_started'
  | 'pending_resume_skipped'
  | 'verify_failed'

/** An order at Apple that isn't paid, credited and finished yet. */
export interface PendingBatteryOrder {
  /** Who ordered; the phone may have another user by now. */
  userId?: string
  orderNo: string
  bundleId: string
  productId: string
  channel?: string
  createdAt: number
  updatedAt?: number
  lastStage?: PendingOrderStage
  transactionId?: string
  transactionJws?: string
  lastError?: string
}

const storage = new LocalStorageAdapter()
const storageKey = () => perApiOrigin('cw:battery-store:pending-orders')

/** Those of the signed-in user. */
export function listPendingOrders(): PendingBatteryOrder[] {
  // An entry without a userId belongs to nobody in particular and is shown to whoever is signed
  // in.
  return readAll().filter(({ userId }) => !userId || userId === getSessionUserId())
}

function readAll(): PendingBatteryOrder[] {
  try {
    // Broken JSON or a value that isn't an array reads as an empty list. Entries that fail the
    // check are dropped, and as each change starts from this list, its write drops them from
    // storage too.
    const stored: unknown = JSON.parse(storage.getItem(storageKey()) ?? '[]')
    return Array.isArray(stored) ? stored.filter(isPendingOrder) : []
  } catch {
    return []
  }
}

function isPendingOrder(value: unknown): value is PendingBatteryOrder {
  if (!isDictionary(value) || typeof value.createdAt !== 'number') return false
  return [value.orderNo, value.bundleId, value.productId].every((each) => typeof each === 'string')
}

export function findPendingOrder(orderNo: string): PendingBatteryOrder | undefined {
  return listPendingOrders().find((order) => order.orderNo === orderNo)
}

export function upsertPendingOrder(order: PendingBatteryOrder): void {
  // The order number is the key: an entry with the same one is replaced and moves to the end of
  // the list.
  const others = readAll().filter(({ orderNo }) => orderNo !== order.orderNo)
  // The order is spread last, so its own updatedAt and userId win over these two.
  write([...others, { updatedAt: Date.now(), userId: getSessionUserId(), ...order }])
}

/** A field given as undefined is removed. */
export function patchPendingOrder(orderNo: string, fields: Partial<PendingBatteryOrder>): void {
  // Here updatedAt comes after the fields, so the caller can't set it. An unknown order number
  // leaves the list's content as it was.
  write(
    readAll().map((order) =>
      order.orderNo === orderNo ? { ...order, ...fields, updatedAt: Date.now() } : order,
    ),
  )
}

export function removePendingOrder(orderNo: string): void {
  write(readAll().filter((order) => order.orderNo !== orderNo))
}

function write(orders: PendingBatteryOrder[]): void {
  storage.setItem(storageKey(), JSON.stringify(orders))
}
