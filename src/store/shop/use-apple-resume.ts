import { onBeforeUnmount } from 'vue'
import { listPendingOrders, patchPendingOrder, type PendingBatteryOrder } from '../data/pending-orders'
import { storeOrderFields } from '../data/store-telemetry'
import {
  getUnfinishedTransactions,
  onStoreKitPurchaseUpdated,
  type StoreKitTransaction,
} from '../data/storekit-bridge'
import { uniqueIds } from '../data/storekit-products'
import { EARLIER_PURCHASE_TEXT, type DeliverTransaction } from './deliver-apple-transaction'
import { storeErrorFields } from './store-errors'
import type { StorePage } from './store-page'
import type { StoreRefresh } from './store-refresh'

/** An order may be written down this much later than its purchase is dated. */
const CLOCK_DIFFERENCE_MS = 30_000

/** Brings purchases to their end that an earlier visit could not. */
export function useAppleResume(page: StorePage, refresh: StoreRefresh, deliver: DeliverTransaction) {
  let stopListening: (() => void) | null = null

  async function resumePendingAppleOrders(): Promise<void> {
    const orders = listPendingOrders().filter(({ channel }) => !channel || channel === 'APPLE_IAP')
    if (!orders.length) return
    const productIds = uniqueIds([...page.products.value, ...orders].map(({ productId }) => productId))
    const about = { pendingCount: orders.length, productIds }
    const started = 'pending_resume_started'
    page.track(`battery_store.${started}`, { stage: started, ...about })
    let unfinished: StoreKitTransaction[]
    try {
      unfinished = await getUnfinishedTransactions(productIds)
    } catch (error) {
      const stage = 'pending_resume_unfinished_fetch_failed'
      page.track('battery_store.pending_resume_failed', { stage, ...about, ...storeErrorFields(error) })
      return
    }
    let credited = 0
    for (const order of orders) if (await resume(order, unfinished)) credited += 1
    if (!page.isMounted()) return
    await refresh.refreshBalances()
    if (credited) await refresh.refreshInviteBanner()
  }

  async function resume(
    order: PendingBatteryOrder,
    unfinished: StoreKitTransaction[],
  ): Promise<string | null> {
    const { orderNo, bundleId, productId, channel, transactionJws } = order
    const unfinishedCount = unfinished.length
    const track = (stage: string, more: object, transactionId = order.transactionId) => {
      const fields = storeOrderFields({ orderNo, bundleId, productId, transactionId, channel, stage })
      page.track(`battery_store.${stage}`, { ...fields, ...more, unfinishedCount })
    }
    const candidate = transactionJws
      ? { productId, transactionId: order.transactionId ?? '', signedTransactionInfo: transactionJws }
      : unfinished.find((transaction) => transaction.productId === productId)
    if (!candidate?.transactionId || !candidate.signedTransactionInfo) {
      patchPendingOrder(orderNo, { lastStage: 'pending_resume_skipped' })
      const reason = transactionJws
        ? 'local_pending_transaction_id_missing'
        : 'storekit_unfinished_not_matched'
      track('pending_resume_skipped', { reason })
      return null
    }
    const source = transactionJws ? 'local_pending_jws' : 'storekit_unfinished'
    track('pending_resume_matched', { source }, candidate.transactionId)
    try {
      return await deliver(order, candidate)
    } catch (error) {
      track('pending_resume_failed', storeErrorFields(error), candidate.transactionId)
      return null
    }
  }

  async function handlePurchaseUpdate(transaction: StoreKitTransaction): Promise<void> {
    const purchasedAt = Date.parse(transaction.purchaseDate ?? '')
    const order = listPendingOrders().find(
      ({ productId, createdAt }) =>
        productId === transaction.productId && !(createdAt > purchasedAt + CLOCK_DIFFERENCE_MS),
    )
    if (!order) return
    try {
      const credited = await deliver(order, transaction)
      if (!credited || !page.isMounted()) return
      page.busyProductId.value = ''
      page.showToast(credited === order.orderNo ? '购买记录已同步' : EARLIER_PURCHASE_TEXT)
      await Promise.all([refresh.refreshBalances(), refresh.refreshInviteBanner()])
    } catch {
      page.showToast('支付已完成，验单处理中，请稍后重新进入小电池商城')
    }
  }

  async function listenForPurchases(): Promise<void> {
    try {
      const listener = await onStoreKitPurchaseUpdated(
        (transaction) => void handlePurchaseUpdate(transaction),
      )
      if (page.isMounted()) stopListening = listener?.remove ?? null
      else listener?.remove()
    } catch (error) {
      console.warn('[cw-store] purchases from outside are not heard of', error)
    }
  }

  onBeforeUnmount(() => stopListening?.())

  return { resumePendingAppleOrders, handlePurchaseUpdate, listenForPurchases }
}
