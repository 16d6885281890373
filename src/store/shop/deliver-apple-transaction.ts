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

type OrderReference = Pick<PendingBatteryOrder, 'orderNo' | 'bundleId' | 'productId' | 'channel'>

/** Resolves with the order that the server credited, null when nothing was left to do. */
export type DeliverTransaction = (
  order: OrderReference,
  transaction: StoreKitTransaction | undefined,
) => Promise<string | null>

/** Purchases that are being verified; the App Store tells every open store of the same one. */
const running = new Set<string>()

/**
 * Lets the server check and credit a purchase before the App Store may forget it. Whatever fails on the way
 * leaves the order in the list of pending ones, for the next visit.
 */
export function createAppleDelivery(page: StorePage): DeliverTransaction {
  return async function verifyAndFinishTransaction(order, transaction) {
    const { orderNo } = order
    if (!findPendingOrder(orderNo)) return null
    const { transactionId, signedTransactionInfo: transactionJws } = transaction ?? {}
    if (!transactionId || !transactionJws) throw new Error('battery_transaction_jws_missing')
    if (running.has(transactionId)) return null
    running.add(transactionId)

    const { bundleId, productId, channel } = order
    const track = (event: string, stage: string, more: object = {}) => {
      const fields = storeOrderFields({ orderNo, bundleId, productId, transactionId, channel, stage })
      page.track(`battery_store.${event}`, { ...fields, ...more })
    }
    const reach = (stage: PendingOrderStage, fields: Partial<PendingBatteryOrder> = {}) => {
      patchPendingOrder(orderNo, { ...fields, lastStage: stage })
      track(stage, stage)
    }

    try {
      reach('verify_started', { transactionId, transactionJws })
      const verified = await verifyAppleTransaction({ orderNo, transactionJws, transactionId })
      reach('verify_succeeded')
      reach('finish_started')
      await finishStoreKitTransaction(verified.transactionId)
      track('finish_succeeded', 'finish_succeeded')
      removePendingOrder(verified.orderNo)
      if (verified.orderNo !== orderNo) awaitPurchase(orderNo)
      return verified.orderNo
    } catch (error) {
      const stage = findPendingOrder(orderNo)?.lastStage ?? 'verify_failed'
      patchPendingOrder(orderNo, { lastStage: stage, lastError: errorText(error) })
      const { FINISH_FAILED, VERIFY_FAILED } = BATTERY_STORE_ERROR_CODES
      const more = storeErrorFields(error)
      if (stage === 'finish_started') {
        track('finish_failed', 'finish_failed', { errorCode: FINISH_FAILED, ...more })
      } else {
        track('verify_failed', stage, { errorCode: VERIFY_FAILED, ...more })
      }
      throw error
    } finally {
      running.delete(transactionId)
    }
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
