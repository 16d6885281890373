/*
 * Pairs StoreKit transactions that were never finished with the orders they paid for, and hands
 * each pair to the shared deliver function. Two ways lead there: the full pass goes through the
 * locally pending orders first and then through what StoreKit still holds, while a purchase update
 * takes the one transaction that the listener reports and falls back to the full pass when no
 * local order fits. Both refresh balances, invite banner and campaigns afterwards, the full pass
 * only when something was credited. The listener lives until the component unmounts.
 */
import { onBeforeUnmount } from 'vue'
import { listBatteryOrders, type BatteryOrder } from '../data/orders'
import { listPendingOrders, patchPendingOrder, type PendingBatteryOrder } from '../data/pending-orders'
import { storeOrderFields } from '../data/store-telemetry'
import {
  getUnfinishedTransactions,
  isStoreKitAvailable,
  onStoreKitPurchaseUpdated,
  type StoreKitTransaction,
} from '../data/storekit-bridge'
import { uniqueIds } from '../data/storekit-products'
import {
  DELIVERY_OPEN_TEXT,
  EARLIER_PURCHASE_TEXT,
  mayTell,
  note,
  type DeliverTransaction,
} from './deliver-apple-transaction'
import { storeErrorFields } from './store-errors'
import type { StorePage } from './store-page'
import type { StoreRefresh } from './store-refresh'

/** An order may be written down this much later than its purchase is dated. */
const CLOCK_DIFFERENCE_MS = 30_000
const CHANNEL = 'APPLE_IAP'

/**
 * An order without a channel counts as Apple's as well: undefined and 'APPLE_IAP' pass, 'WECHAT'
 * does not.
 */
const isApple = (channel: string | undefined) => !channel || channel === CHANNEL

/** Brings purchases to their end that an earlier visit, or another phone, could not. */
export function useAppleResume(page: StorePage, refresh: StoreRefresh, deliver: DeliverTransaction) {
  // Stays null until a listener has been registered, so unmounting before that calls nothing.
  let stopListening: (() => void) | null = null

  async function resumePendingAppleOrders(): Promise<void> {
    if (!isStoreKitAvailable()) return
    // Each purchase has its order at the server, also when this phone knows nothing of it.
    const placed = (await listBatteryOrders().catch(() => [])).filter(
      ({ paymentChannel }) => paymentChannel === CHANNEL,
    )
    const pending = listPendingOrders().filter(({ channel }) => isApple(channel))
    // Ids from both lists are joined, because an order known only to the server needs its product
    // asked for too. A server list that failed counts as empty, so local orders alone can carry
    // the pass.
    const productIds = uniqueIds([...pending, ...placed].map(({ productId }) => productId))
    if (!productIds.length) return
    const about = { pendingCount: pending.length, productIds }
    const started = 'pending_resume_started'
    page.track(`battery_store.${started}`, { stage: started, ...about })
    let unfinished: StoreKitTransaction[]
    try {
      unfinished = await getUnfinishedTransactions(productIds)
    } catch (error) {
      const stage = 'pending_resume_unfinished_fetch_failed'
      page.track('battery_store.pending_resume_failed', { stage, ...about, ...storeErrorFields(error) })
      // What was written down here can be delivered all the same.
      unfinished = []
    }
    // Collects what each delivery returned: an order number, or null when nothing came of it. Null
    // is taken out further down, so the size tells whether there is anything to refresh for.
    const credited = new Set<string | null>()
    // Transactions already handed to an order. With two pending orders of one product and the
    // unfinished transactions t1 and t2, the first order takes t1 and the second t2, and the loop
    // over the leftovers then skips both.
    const tried = new Set<string>()
    // Local orders go before the leftovers, so every transaction they claim is in tried when the
    // next loop starts.
    for (const order of pending) credited.add(await resumeOrder(order, unfinished, tried))
    for (const transaction of unfinished) {
      if (tried.has(transaction.transactionId)) continue
      // A leftover has no local order, so the server's list has to supply one. Without an order of
      // that product the transaction is passed over.
      const order = orderOf(transaction, placed)
      if (order) credited.add(await resume(order, transaction, 'storekit_unfinished', unfinished.length))
    }
    credited.delete(null)
    if (!credited.size) return
    await Promise.all([
      refresh.refreshBalances({ silent: true }),
      refresh.refreshInviteBanner(),
      refresh.loadCampaigns(),
    ])
  }

  async function resumeOrder(
    order: PendingBatteryOrder,
    unfinished: StoreKitTransaction[],
    tried: Set<string>,
  ): Promise<string | null> {
    const { orderNo, bundleId, productId, transactionId, transactionJws, channel } = order
    // A JWS written down with the order goes before anything StoreKit reports. If its transaction
    // id is missing, the empty id fails the check below and the order ends in the skipped branch,
    // with a reason of its own.
    const candidate = transactionJws
      ? { productId, transactionId: transactionId ?? '', signedTransactionInfo: transactionJws }
      : unfinished.find((each) => each.productId === productId && !tried.has(each.transactionId))
    if (candidate?.transactionId && candidate.signedTransactionInfo) {
      // Marked before the delivery, so a transaction that fails here isn't delivered a second time
      // in the same pass.
      tried.add(candidate.transactionId)
      const source = transactionJws ? 'local_pending_jws' : 'storekit_unfinished'
      return resume(order, candidate, source, unfinished.length)
    }
    const stage = 'pending_resume_skipped'
    note(() => patchPendingOrder(orderNo, { lastStage: stage }))
    page.track(`battery_store.${stage}`, {
      ...storeOrderFields({ orderNo, bundleId, productId, transactionId, channel, stage }),
      reason: transactionJws ? 'local_pending_transaction_id_missing' : 'storekit_unfinished_not_matched',
      unfinishedCount: unfinished.length,
    })
    return null
  }

  // Turns a failed delivery into a tracked event and null, so that one bad order doesn't stop the
  // rest of the pass.
  async function resume(
    order: Pick<PendingBatteryOrder, 'orderNo' | 'bundleId' | 'productId' | 'channel'>,
    transaction: StoreKitTransaction,
    source: string,
    unfinishedCount: number,
  ): Promise<string | null> {
    const { orderNo, bundleId, productId, channel } = order
    const { transactionId } = transaction
    const track = (stage: string, more: object) => {
      const fields = storeOrderFields({ orderNo, bundleId, productId, transactionId, channel, stage })
      page.track(`battery_store.${stage}`, { ...fields, ...more, unfinishedCount })
    }
    track('pending_resume_matched', { source })
    try {
      return await deliver(order, transaction)
    } catch (error) {
      track('pending_resume_failed', storeErrorFields(error))
      return null
    }
  }

  async function handlePurchaseUpdate(transaction: StoreKitTransaction): Promise<void> {
    // A missing or unreadable date gives NaN, and a comparison with NaN is false, so the negated
    // test below then accepts an order of any age. With a date, an order created 20 s after the
    // purchase still fits and one created 40 s after it doesn't.
    const purchasedAt = Date.parse(transaction.purchaseDate ?? '')
    const order = listPendingOrders().find(
      ({ productId, createdAt }) =>
        productId === transaction.productId && !(createdAt > purchasedAt + CLOCK_DIFFERENCE_MS),
    )
    // The full pass also asks the server for orders, which this search in the local list doesn't.
    if (!order) return resumePendingAppleOrders()
    try {
      const credited = await deliver(order, transaction)
      page.busyProductId.value = ''
      if (mayTell(transaction, 'credited')) {
        // deliver can credit another order than the one found here, and then the user hears of an
        // earlier purchase instead.
        page.showToast(credited === order.orderNo ? '购买记录已同步' : EARLIER_PURCHASE_TEXT)
      }
      await Promise.all([
        refresh.refreshBalances({ silent: true }),
        refresh.refreshInviteBanner(),
        refresh.loadCampaigns(),
      ])
    } catch {
      if (mayTell(transaction, 'open')) page.showToast(DELIVERY_OPEN_TEXT)
    }
  }

  async function listenForPurchases(): Promise<void> {
    try {
      const listener = await onStoreKitPurchaseUpdated(
        (transaction) => void handlePurchaseUpdate(transaction),
      )
      // The page may have gone while the listener was being registered. The unmount hook has run
      // by then, so the listener has to be removed right here.
      if (page.isMounted()) stopListening = listener?.remove ?? null
      else listener?.remove()
    } catch (error) {
      console.warn('[cw-store] purchases from outside are not heard of', error)
    }
  }

  onBeforeUnmount(() => stopListening?.())

  return { resumePendingAppleOrders, handlePurchaseUpdate, listenForPurchases }
}

/** The newest order of the same product that waits for its payment, else the newest one at all. */
function orderOf({ productId }: StoreKitTransaction, placed: readonly BatteryOrder[]) {
  // Both picks below take the first match, so placed has to come newest first.
  const orders = placed.filter((order) => order.productId === productId)
  const order = orders.find(({ status }) => status === 'CREATED') ?? orders[0]
  // The server's orders carry paymentChannel while resume reads channel, so it is added here.
  // Without an order the result is undefined.
  return order && { ...order, channel: CHANNEL }
}
