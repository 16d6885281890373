/*
 * Creates an order for one product and carries its payment data to the checkout page. The shared
 * `busyProductId` acts as the lock: it is set before the first wait and emptied in `finally`, so a
 * second call during that time returns at once. Success and failure are both tracked, and a
 * failure is shown through `refresh`.
 */
import { useShellNavigation } from '@/shell/navigation/use-shell-navigation'
import { createBatteryOrder } from '../data/orders'
import type { BatteryProduct } from '../data/products'
import { BATTERY_STORE_ERROR_CODES, errorText } from '../data/store-diagnostics'
import type { StorePage } from './store-page'
import type { StoreRefresh } from './store-refresh'

/** In a browser an order is paid on a page of its own. */
export function useWebOrder(page: StorePage, refresh: StoreRefresh, isNonIos: boolean) {
  const { navigate } = useShellNavigation()

  return async function createWebOrder(product: BatteryProduct): Promise<void> {
    if (page.busyProductId.value) return
    const { bundleId, productId, batteries, purchaseCampaignProductId } = product
    page.busyProductId.value = productId
    page.trackButtons('purchase_started')
    const startedAt = performance.now()
    const channel = isNonIos ? 'WECHAT' : 'ALIPAY'
    const scene = 'H5'
    // A function, not an object, so that `elapsedMs` is measured when an event is tracked and not
    // when the order starts.
    const about = () => ({
      bundleId,
      productId,
      channel,
      scene,
      elapsedMs: Math.round(performance.now() - startedAt),
    })
    try {
      const order = await createBatteryOrder(bundleId, { purchaseCampaignProductId, channel, scene })
      const { orderNo, payParams } = order
      page.track('battery_store.order_created', { orderNo, ...about(), hasPayParams: Boolean(payParams) })
      // The order exists by now and has been tracked, but somebody who has left the page is not
      // pulled into the checkout.
      if (!page.isMounted()) return
      navigate('settings', 'BatteryStoreCheckout', {
        orderNo,
        bundleId: order.bundleId,
        productId: order.productId,
        batteries,
        channel: order.channel || channel,
        scene,
        status: order.status || 'CREATED',
        totalAmount: order.totalAmount,
        currency: order.currency || 'CNY',
        createTime: order.createTime || new Date().toISOString(),
        payParams,
      })
    } catch (error) {
      const errorCode = BATTERY_STORE_ERROR_CODES.ORDER_CREATE_FAILED
      page.track('battery_store.order_failed', { errorCode, ...about(), error: errorText(error) })
      refresh.showOrderError(error, '暂时无法创建订单，请稍后重试')
    } finally {
      page.busyProductId.value = ''
    }
  }
}
