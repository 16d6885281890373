/*
 * Puts the parts of the store together around one shared page object and decides which of them
 * takes a tap on a pack. On mount the loads start side by side without waiting for each other,
 * except that the check of an app payment's result follows the pay mode. A tap is tracked and then
 * goes to app payment, the guide, a web order or Apple. The product load and the tap ask whether
 * the page is still mounted after they have waited, so a visit that has ended starts nothing new.
 */
import { onBeforeUnmount, onMounted, ref } from 'vue'
import { isAndroidNativeShell, isNonIosPlatform } from '@/core/compliance/battery-store-access'
import { addPluginListener } from '@/platform/bridge'
import { useShellNavigation } from '@/shell/navigation/use-shell-navigation'
import { listBatteryProducts, productFromRecord, type BatteryProduct } from '../data/products'
import { BATTERY_STORE_ERROR_CODES, errorText, reportStoreLoadFailed } from '../data/store-diagnostics'
import { createAppleDelivery } from './deliver-apple-transaction'
import { createStorePage } from './store-page'
import { createStoreRefresh } from './store-refresh'
import { useAppPay } from './use-app-pay'
import { useAppPayConfirmation } from './use-app-pay-confirmation'
import { useApplePurchase } from './use-apple-purchase'
import { useAppleResume } from './use-apple-resume'
import { useCampaigns } from './use-campaigns'
import { useMonthlyTrial } from './use-monthly-trial'
import { usePayMode } from './use-pay-mode'
import { useStoreKitPrices } from './use-storekit-prices'
import { useStoreWallet } from './use-store-wallet'
import { useWebOrder } from './use-web-order'

/** One visit to the store: what it shows and sells, and the road that a purchase takes on this device. */
export function useBatteryStore() {
  const page = createStorePage()
  const { usesAppleIap } = page.visit
  const { navigate } = useShellNavigation()
  const wallet = useStoreWallet(page)
  const trial = useMonthlyTrial(page)
  const prices = useStoreKitPrices(page)
  // The price wait comes from prices, so prices has to exist first. In the same way refresh is
  // built from the wallet and the campaigns, and the ways of paying below are built on refresh.
  const campaigns = useCampaigns(page, prices.startCampaignPriceWait)
  const refresh = createStoreRefresh(page, { ...wallet, ...campaigns })
  const deliver = createAppleDelivery(page)
  const apple = useApplePurchase(page, refresh, deliver)
  const resume = useAppleResume(page, refresh, deliver)
  const mode = usePayMode()
  const confirmation = useAppPayConfirmation(page, refresh)
  const appPay = useAppPay(page, refresh, mode, confirmation)
  const createWebOrder = useWebOrder(page, refresh, isNonIosPlatform())

  const shelf = ref<'loading' | 'ready' | 'failed'>('loading')

  async function loadProducts(): Promise<void> {
    shelf.value = 'loading'
    const startedAt = performance.now()
    const elapsedMs = () => Math.round(performance.now() - startedAt)
    try {
      const records = await listBatteryProducts()
      if (!page.isMounted()) return
      page.products.value = records.map((record) => productFromRecord(record, usesAppleIap))
      // Ready as soon as the products are listed, before the App Store has answered with prices.
      shelf.value = 'ready'
      // A StoreKit lookup that fails is dealt with inside, so it doesn't reach the catch below and
      // empty the shelf.
      await prices.applyStoreKitPrices()
      if (!page.isMounted()) return
      const isAvailable = ({ storeKitAvailability }: BatteryProduct) => storeKitAvailability === 'available'
      page.track('battery_store.products_loaded', {
        productCount: records.length,
        storeKitAvailableCount: page.products.value.filter(isAvailable).length,
        elapsedMs: elapsedMs(),
      })
      page.trackButtons('products_loaded')
    } catch (error) {
      if (!page.isMounted()) return
      page.products.value = []
      shelf.value = 'failed'
      // No price will come for an empty shelf, so the waiting for prices ends here too.
      page.isPriceLoading.value = false
      const errorCode = BATTERY_STORE_ERROR_CODES.PRODUCTS_LOAD_FAILED
      const failure = { errorCode, elapsedMs: elapsedMs(), error: errorText(error) }
      page.track('battery_store.products_failed', failure)
      reportStoreLoadFailed(failure)
      page.showToast('暂时无法获取电池商品')
    }
  }

  // Names the channel for tracking only; the road itself is chosen in handleProductTap. The first
  // match wins, so with both app payments open the name is 'WECHAT'.
  function channelName(): string {
    if (usesAppleIap) return 'APPLE_IAP'
    if (mode.wechatOpen.value) return 'WECHAT'
    if (mode.alipayOpen.value) return 'ALIPAY'
    if (mode.isGuideMode.value) return 'WECHAT_GUIDE'
    return isNonIosPlatform() ? 'WECHAT' : 'ALIPAY'
  }

  /** The pack is busy from the tap on, also while its price or the ways of paying are still asked for. */
  async function whileBusy<T>({ productId }: BatteryProduct, work: () => Promise<T>): Promise<T> {
    page.busyProductId.value = productId
    try {
      return await work()
    } finally {
      // Runs also when the work throws; otherwise the pack would stay busy.
      page.busyProductId.value = ''
    }
  }

  async function handleProductTap(product: BatteryProduct): Promise<void> {
    const disabledReason = page.disabledReason(product)
    // A disabled pack doesn't ask for the pay mode. It is still tracked with its reason and then
    // goes no further.
    if (disabledReason === 'none') await whileBusy(product, mode.ensurePayMode)
    if (!page.isMounted()) return
    const { bundleId, productId, assetType, assetAmount, storeKitAvailability } = product
    const { purchaseCampaignProductId } = product
    // Comes after the pay mode has been asked for, because channelName reads that mode.
    page.track('battery_store.product_tapped', {
      bundleId,
      productId,
      assetType,
      assetAmount,
      channel: channelName(),
      storeKitAvailability,
      disabledReason,
      ...(purchaseCampaignProductId ? { purchaseCampaignProductId } : {}),
    })
    if (disabledReason !== 'none') return
    // The order of these checks matters. The Android app comes first, so guide mode is looked at
    // only outside it, and Apple is reached only when nothing before it has taken the tap.
    if (isAndroidNativeShell()) return appPay.startAppPay(product)
    if (mode.isGuideMode.value) return navigate('settings', 'BatteryStoreAndroidPayGuide')
    if (!usesAppleIap) return createWebOrder(product)
    await buyFromApple(product)
  }

  async function buyFromApple(product: BatteryProduct): Promise<void> {
    // The busy mark covers this check alone and is gone again before startApplePurchase begins.
    const sold = await whileBusy(product, () => prices.ensureStoreKitProduct(product))
    if (!page.isMounted()) return
    if (sold) await apple.startApplePurchase(sold)
    else if (product.purchaseCampaignProductId)
      await prices.showPriceUnavailableDialog(campaigns.loadCampaigns)
    else page.showToast('该档位暂时无法购买，请稍后再试')
  }

  async function followVisibility(): Promise<void> {
    // Leaving is reported at once, returning only after the campaigns have been loaded anew.
    // loadCampaigns handles its own failures, so the return is reported then as well.
    if (document.visibilityState !== 'visible') return confirmation.onPageLeft()
    await campaigns.loadCampaigns()
    if (page.isMounted()) confirmation.onPageReturned()
  }

  // Undoes what listen and followPhone have registered; all of it runs on unmount.
  const removers: (() => void)[] = []
  function listen(target: EventTarget, event: string, handler: () => void): void {
    target.addEventListener(event, handler)
    removers.push(() => target.removeEventListener(event, handler))
  }

  /** A phone may put the app away without hiding its page. */
  async function followPhone(): Promise<void> {
    if (!confirmation.canPayInApp()) return
    try {
      const handler = ({ isActive }: { isActive: boolean }) =>
        isActive ? confirmation.onPageReturned() : confirmation.onPageLeft()
      const remove = await addPluginListener('App', 'appStateChange', handler)
      // The phone may answer after the unmount, when the removers have already run. A listener
      // that comes so late is removed at once instead of being stored.
      if (page.isMounted()) removers.push(remove)
      else remove()
    } catch (error) {
      console.warn('[cw-store] the phone does not say when the app is back', error)
    }
  }

  onMounted(() => {
    page.track('battery_store.viewed', { activeTab: 'recharge' })
    // A pay mode that fails to load still resolves, so the check for a payment result runs either
    // way.
    void mode.loadPayMode().then(confirmation.checkAppPayResult)
    void wallet.refreshBalances()
    void resume.resumePendingAppleOrders()
    void loadProducts()
    void campaigns.loadCampaigns()
    void trial.load()
    void wallet.refreshInviteBanner()
    wallet.startBannerDelay()
    void resume.listenForPurchases()
    void followPhone()
    listen(document, 'visibilitychange', () => void followVisibility())
    // Focus reports a return without waiting for the campaigns, so one return to the page can
    // reach onPageReturned twice, here and through followVisibility.
    listen(window, 'focus', confirmation.onPageReturned)
  })
  onBeforeUnmount(() => removers.forEach((remove) => remove()))

  return { page, shelf, wallet, trial, campaigns, apple, appPay, handleProductTap, loadProducts }
}
