import { computed, onBeforeUnmount, reactive, ref, shallowRef, type Ref } from 'vue'
import { dismissAllDialogs, useDialog } from '@/ui/dialog/use-dialog'
import { useToast } from '@/ui/input/use-toast'
import type { PayChannel } from '../data/orders'
import type { BatteryProduct, PurchaseCampaign } from '../data/products'
import {
  newStorePageSessionId,
  trackButtonState,
  trackStoreEvent,
  trackTapAttempt,
  type DisabledReason,
  type StoreVisit,
} from '../data/store-telemetry'
import { isStoreKitAvailable } from '../data/storekit-bridge'

/** The payment that was handed to a pay app, and what is known of it. */
export interface AppPayState {
  orderNo: string
  channel: PayChannel
  isCreating: boolean
  /** The pack for which the user chooses a pay app. */
  sheetProduct: BatteryProduct | null
  /** Chosen in the sheet, while its payment starts or waits. */
  pendingChannel: PayChannel | null
  wasLaunchedFromSheet: boolean
  isRequestInFlight: boolean
  /** The pay app has the order, and nothing has come of it yet. */
  isCashierPending: boolean
  launchedAt: number
  launchedPrepayId: string
  isResultBindable: boolean
  wasHiddenSinceLaunch: boolean
  paidOrderNo: string
  isConfirming: boolean
  /** The outcome is open: the user should not pay a second time. */
  isNoticeOn: boolean
  maySilentlyCheck: boolean
  hasLeftDuringPay: boolean
  hasReturned: boolean
}

/** What the parts of the store's page share; lives as long as the page. */
export interface StorePage {
  visit: StoreVisit
  isMounted: () => boolean
  /** In the order of the server. */
  products: Ref<BatteryProduct[]>
  campaigns: Ref<PurchaseCampaign[]>
  /** Whose purchase is being started, '' for none. */
  busyProductId: Ref<string>
  isPriceLoading: Ref<boolean>
  isCampaignPriceSettled: Ref<boolean>
  appPay: AppPayState
  isPurchasing: Readonly<Ref<boolean>>
  toast: Readonly<Ref<string>>
  showToast: (text: string) => void
  /** One of the page's own dialogs; prices that arrive and leaving the page close it. */
  alert: (title: string, message: string, confirmText?: string) => Promise<void>
  closeOwnDialog: () => void
  disabledReason: (product: BatteryProduct) => DisabledReason
  track: (eventName: string, payload?: Record<string, unknown>) => void
  trackButtons: (context: string) => void
  trackTap: (product: BatteryProduct) => void
}

const TOAST_MS = 1800

export function createStorePage(): StorePage {
  const visit = { pageSessionId: newStorePageSessionId(), usesAppleIap: isStoreKitAvailable() }
  const products = shallowRef<BatteryProduct[]>([])
  const campaigns = shallowRef<PurchaseCampaign[]>([])
  const busyProductId = ref('')
  const isPriceLoading = ref(visit.usesAppleIap)
  const isCampaignPriceSettled = ref(!visit.usesAppleIap)
  const appPay = reactive(untouchedAppPay())
  const isPurchasing = computed(
    () => appPay.isConfirming || appPay.pendingChannel !== null || busyProductId.value !== '',
  )
  const { toastMsg: toast, showToast: showPageToast } = useToast(TOAST_MS)
  const dialog = useDialog()
  let isMounted = true
  let hasOwnDialog = false

  function disabledReason(product: BatteryProduct): DisabledReason {
    if (isPurchasing.value) return 'purchasing'
    const waitsForPrice = !product.purchaseCampaignProductId && visit.usesAppleIap && isPriceLoading.value
    return waitsForPrice && !product.storeKitDisplayPrice ? 'price_loading' : 'none'
  }

  function tracked(product: BatteryProduct) {
    const { bundleId, productId, assetType, assetAmount, storeKitAvailability } = product
    const disabled = disabledReason(product)
    return { bundleId, productId, assetType, assetAmount, storeKitAvailability, disabledReason: disabled }
  }

  function closeOwnDialog(): void {
    if (hasOwnDialog) dismissAllDialogs()
  }

  async function alert(title: string, message: string, confirmText?: string): Promise<void> {
    hasOwnDialog = true
    await dialog.alert({ title, message, ...(confirmText ? { confirmText } : {}) })
    hasOwnDialog = false
  }

  onBeforeUnmount(() => {
    isMounted = false
    closeOwnDialog()
  })

  return {
    visit,
    isMounted: () => isMounted,
    products,
    campaigns,
    busyProductId,
    isPriceLoading,
    isCampaignPriceSettled,
    appPay,
    isPurchasing,
    toast,
    showToast: (text) => (window.__cw_toast ?? showPageToast)(text),
    alert,
    closeOwnDialog,
    disabledReason,
    track: (eventName, payload) => trackStoreEvent({ ...visit, eventName, payload }),
    trackButtons: (context) => trackButtonState(visit, context, products.value.map(tracked)),
    trackTap: (product) => trackTapAttempt(visit, tracked(product)),
  }
}

function untouchedAppPay(): AppPayState {
  return {
    orderNo: '',
    channel: 'WECHAT',
    isCreating: false,
    sheetProduct: null,
    pendingChannel: null,
    wasLaunchedFromSheet: false,
    isRequestInFlight: false,
    isCashierPending: false,
    launchedAt: 0,
    launchedPrepayId: '',
    isResultBindable: true,
    wasHiddenSinceLaunch: false,
    paidOrderNo: '',
    isConfirming: false,
    isNoticeOn: false,
    maySilentlyCheck: true,
    hasLeftDuringPay: false,
    hasReturned: false,
  }
}
