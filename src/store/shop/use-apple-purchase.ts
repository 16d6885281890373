/*
 * Sells a pack through StoreKit: it creates an order on the server, writes it to the pending
 * orders, opens the App Store's payment and passes a successful transaction to deliver.
 * busyProductId is held from the first step to the last and keeps a second purchase out. The
 * pending record has to exist before payment, because delivery updates it and a later visit relies
 * on it. Errors are shown to the user here and not thrown on, with a different text once the App
 * Store has reported success.
 */
import { ref } from 'vue'
import { createBatteryOrder, type BatteryOrder } from '../data/orders'
import { upsertPendingOrder, removePendingOrder } from '../data/pending-orders'
import type { BatteryProduct } from '../data/products'
import { BATTERY_STORE_ERROR_CODES, errorText } from '../data/store-diagnostics'
import { storeOrderFields } from '../data/store-telemetry'
import {
  ensureAppleCheckoutSupported,
  purchaseStoreKitProduct,
  type StoreKitPurchaseResult,
} from '../data/storekit-bridge'
import {
  DELIVERY_OPEN_TEXT,
  EARLIER_PURCHASE_TEXT,
  mayTell,
  note,
  type DeliverTransaction,
} from './deliver-apple-transaction'
import { asksForUpgrade, storeErrorFields } from './store-errors'
import type { StorePage } from './store-page'
import type { StoreRefresh } from './store-refresh'

const APPLE = { channel: 'APPLE_IAP' } as const
const UPGRADE_TEXT = '请升级Velmora App 后再购买'
const FAILED_TEXT = '购买失败，请稍后重试'

/** One purchase at a time: order, payment at the App Store, credit by the server, and only then its end. */
export function useApplePurchase(page: StorePage, refresh: StoreRefresh, deliver: DeliverTransaction) {
  // True from the opening of the App Store's payment through delivery and refresh, but not yet
  // while the order is created.
  const isAppleOpening = ref(false)

  async function startApplePurchase(product: BatteryProduct): Promise<void> {
    if (page.busyProductId.value) return
    // Claimed before any wait, so that a quick second tap returns at the check above.
    page.busyProductId.value = product.productId
    try {
      page.trackButtons('purchase_started')
      const order = await createOrder(product)
      // Whoever has left meanwhile isn't asked for money any more.
      if (order && page.isMounted()) await pay(product, order)
    } finally {
      isAppleOpening.value = false
      page.busyProductId.value = ''
    }
  }

  async function createOrder(product: BatteryProduct): Promise<BatteryOrder | null> {
    const { bundleId, productId, purchaseCampaignProductId } = product
    const startedAt = performance.now()
    // A function, so that elapsedMs is measured when the event is sent and not when the order was
    // begun.
    const about = () => ({
      bundleId,
      productId,
      ...APPLE,
      scene: 'APP',
      elapsedMs: Math.round(performance.now() - startedAt),
    })
    try {
      // Runs before the order is created, so an app that can't check out leaves no order on the
      // server.
      await ensureAppleCheckoutSupported()
      const order = await createBatteryOrder(bundleId, {
        purchaseCampaignProductId,
        appleUserUuidCheckout: 1,
      })
      page.track('battery_store.order_created', { orderNo: order.orderNo, ...about() })
      // Not wrapped in note: if the record can't be written, the catch below ends the purchase
      // while no money has moved.
      upsertPendingOrder({
        orderNo: order.orderNo,
        bundleId: order.bundleId,
        productId: order.productId,
        ...APPLE,
        createdAt: Date.now(),
        lastStage: 'order_created',
      })
      return order
    } catch (error) {
      const errorCode = BATTERY_STORE_ERROR_CODES.ORDER_CREATE_FAILED
      page.track('battery_store.order_failed', { ...storeErrorFields(error), errorCode, ...about() })
      if (asksForUpgrade(error)) page.showToast(UPGRADE_TEXT)
      else refresh.showOrderError(error, FAILED_TEXT)
      // The user has been told by now, so null just tells startApplePurchase to stop.
      return null
    }
  }

  async function pay(product: BatteryProduct, order: BatteryOrder): Promise<void> {
    const { orderNo } = order
    const { bundleId, productId } = product
    const startedAt = performance.now()
    const elapsedMs = () => Math.round(performance.now() - startedAt)
    const errorCode = BATTERY_STORE_ERROR_CODES.IAP_FAILED
    // Declared outside the try so that the catch can see whether the App Store had already
    // reported success.
    let result: StoreKitPurchaseResult | undefined
    isAppleOpening.value = true
    try {
      // Product and account token come from the server's order, not from the pack shown on the
      // page.
      result = await purchaseStoreKitProduct(order.productId, order.appAccountToken)
      const { status, transaction, diagnostics, storeKitError } = result
      const transactionId = transaction?.transactionId
      const fields = { orderNo, bundleId, productId, transactionId, ...APPLE, stage: 'iap_result' }
      page.track('battery_store.iap_result', {
        ...storeOrderFields(fields),
        status,
        elapsedMs: elapsedMs(),
        nativeDiagnostics: diagnostics,
        storeKitError,
        ...(status === 'failed' ? { errorCode } : {}),
      })
      if (status === 'userCancelled') {
        // Nothing was paid, so no later visit needs the record.
        note(() => removePendingOrder(orderNo))
        page.showToast('支付未完成')
      } else if (status === 'pending') {
        // The record stays, since a pending purchase may still be approved later.
        page.showToast('购买待确认')
      } else if (status === 'success') {
        const reference = { orderNo, bundleId: order.bundleId, productId: order.productId, ...APPLE }
        // Resolves with the order the server credited, which may be an earlier one than this. The
        // text then says that the old purchase was restored and this one has to be bought again.
        const credited = await deliver(reference, transaction)
        // Several parts may share one delivery, and the first to ask shows the toast; the refresh
        // below happens either way.
        if (mayTell(transaction, 'credited')) {
          page.showToast(credited === orderNo ? '购买成功' : EARLIER_PURCHASE_TEXT)
        }
        await refreshAfter(product)
      } else {
        page.showToast(FAILED_TEXT)
      }
    } catch (error) {
      const fields = { orderNo, bundleId, productId, ...APPLE, stage: 'iap_exception' }
      page.track('battery_store.iap_result', {
        ...storeOrderFields(fields),
        errorCode,
        status: 'failed',
        elapsedMs: elapsedMs(),
        error: errorText(error),
      })
      // Without a reported success the purchase counts as failed. After one, money has moved, so
      // the text speaks of a delivery still open and doesn't invite a second payment.
      if (result?.status !== 'success') page.showToast(asksForUpgrade(error) ? UPGRADE_TEXT : FAILED_TEXT)
      else if (mayTell(result.transaction, 'open')) page.showToast(DELIVERY_OPEN_TEXT)
    }
  }

  async function refreshAfter(product: BatteryProduct): Promise<void> {
    const isCampaignPack = Boolean(product.purchaseCampaignProductId)
    // For a pack outside a campaign the third entry is false, which Promise.all accepts as a
    // finished value.
    await Promise.all([
      refresh.refreshBalances({ silent: true }),
      refresh.refreshInviteBanner(),
      isCampaignPack && refresh.loadCampaigns(),
    ])
  }

  return { isAppleOpening, startApplePurchase }
}
