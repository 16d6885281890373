import { verifyAppleTransaction } from '../data/orders'
import {
  findPendingOrder,
  patchPendingOrder,
  removePendingOrder,
  type PendingBatteryOrder,
  type PendingOrderStage,
} from '../data/pending-orders'
import { BATTERY_STORE_ERROR_CODES, errorText } from '../data/store-diagnostics'
import { storeOrderFields } from '../data/store-telemetry'
import { finishStoreKitTransaction, type StoreKitTransaction } from '../data/storekit-bridge'
import { storeErrorFields } from './store-errors'
import type { StorePage } from './store-page'

export const EARLIER_PURCHASE_TEXT = '历史购买已恢复，请重新购买'
export const DELIVERY_OPEN_TEXT = '支付已完成，验单处理中，请稍后重新进入小电池商城'

type OrderReference = Pick<PendingBatteryOrder, 'orderNo' | 'bundleId' | 'productId' | 'channel'>

/** Resolves with the order that the server has credited. */
export type DeliverTransaction = (
  order: OrderReference,
  transaction: StoreKitTransaction | undefined,
) => Promise<string>

interface Delivery {
  orderNo: string
  /** The App Store knows of it as well. Otherwise it is tried again. */
  isFinished: boolean
}

/** Purchases that are being delivered or were; several parts hear of the same one. */
const deliveries = new Map<string, Promise<Delivery>>()
const told = new Set<string>()

/** True for the first who wants to tell the user how a purchase has come out. */
export function mayTell(transaction: StoreKitTransaction | undefined, outcome: 'credited' | 'open'): boolean {
  if (!transaction) return true
  const news = `${transaction.transactionId}:${outcome}`
  const isNew = !told.has(news)
  told.add(news)
  return isNew
}

/**
 * Lets the server check and credit a purchase before the App Store may forget it. Whatever fails on the way
 * is left to the next visit, by the list of pending orders and by the App Store itself.
 */
export function createAppleDelivery(page: StorePage): DeliverTransaction {
  return async function verifyAndFinishTransaction(order, transaction) {
    const { transactionId, signedTransactionInfo: transactionJws } = transaction ?? {}
    if (!transactionId || !transactionJws) throw new Error('battery_transaction_jws_missing')
    const delivery = deliveries.get(transactionId) ?? run(page, order, { transactionId, transactionJws })
    deliveries.set(transactionId, delivery)
    try {
      const { orderNo, isFinished } = await delivery
      if (!isFinished) deliveries.delete(transactionId)
      return orderNo
    } catch (error) {
      deliveries.delete(transactionId)
      throw error
    }
  }
}

async function run(
  page: StorePage,
  { orderNo, bundleId, productId, channel }: OrderReference,
  purchase: { transactionId: string; transactionJws: string },
): Promise<Delivery> {
  const track = (event: string, stage: string, more: object = {}) => {
    const { transactionId } = purchase
    const fields = storeOrderFields({ orderNo, bundleId, productId, transactionId, channel, stage })
    page.track(`battery_store.${event}`, { ...fields, ...more })
  }
  const reach = (stage: PendingOrderStage, fields: Partial<PendingBatteryOrder> = {}) => {
    note(() => patchPendingOrder(orderNo, { ...fields, lastStage: stage }))
    track(stage, stage)
  }
  const { FINISH_FAILED, VERIFY_FAILED } = BATTERY_STORE_ERROR_CODES

  reach('verify_started', purchase)
  const verified = await verifyAppleTransaction({ orderNo, ...purchase }).catch((error: unknown) => {
    const stage = findPendingOrder(orderNo)?.lastStage ?? 'verify_failed'
    note(() => patchPendingOrder(orderNo, { lastStage: stage, lastError: errorText(error) }))
    track('verify_failed', stage, { errorCode: VERIFY_FAILED, ...storeErrorFields(error) })
    throw error
  })
  reach('verify_succeeded')
  reach('finish_started')
  try {
    await finishStoreKitTransaction(verified.transactionId)
  } catch (error) {
    // The user has what they paid for.
    note(() => patchPendingOrder(orderNo, { lastError: errorText(error) }))
    track('finish_failed', 'finish_failed', { errorCode: FINISH_FAILED, ...storeErrorFields(error) })
    return { orderNo: verified.orderNo, isFinished: false }
  }
  track('finish_succeeded', 'finish_succeeded')
  note(() => removePendingOrder(verified.orderNo))
  if (verified.orderNo !== orderNo) note(() => awaitPurchase(orderNo))
  return { orderNo: verified.orderNo, isFinished: true }
}

/** Once money has moved a full storage stops nothing. */
export function note(write: () => void): void {
  try {
    write()
  } catch (error) {
    console.warn('[cw-store] a pending order is not written down', error)
  }
}

/** The purchase belonged to an earlier order; this one has none yet. */
function awaitPurchase(orderNo: string): void {
  patchPendingOrder(orderNo, {
    transactionId: undefined,
    transactionJws: undefined,
    lastStage: 'order_created',
    lastError: undefined,
  })
}
