/*
 * Watches whether the App Store names at least one price, and otherwise tracks the failure and
 * shows a dialog that offers a retry. The caller marks the start with begin, passes on what each
 * lookup found with remember, and calls check around the lookups. A check reports at once or sets
 * a timer for the time that is left. Any price that arrives ends the wait.
 */
import { useTimer } from '@/ui/preview/use-timer'
import {
  evaluatePayDisplayFailure,
  hasAnyStoreKitPrice,
  isStoreKitRetryAction,
  PAY_DISPLAY_FAILED_SCENE,
  remainingPriceWaitMs,
  type PayDisplayFailure,
} from '../data/price-rules'
import type { StoreKitLookupResult } from '../data/storekit-products'
import { showStoreDialog } from './show-store-dialog'
import type { StorePage } from './store-page'

type Recheck = (productIds: string[], trigger: string) => Promise<unknown>

/** Gives the App Store a while to name its prices; without any it tells the user, once a visit. */
export function usePayDisplayWatch(page: StorePage, recheck: Recheck) {
  const deadline = useTimer()
  let startedAt = 0
  let isReported = false
  let nativeDiagnostics: unknown
  let storeKitError: unknown

  const hasPrice = () => hasAnyStoreKitPrice(page.products.value)
  // Zero stands for a wait that hasn't begun, and then no time has passed.
  const elapsedMs = () => (startedAt ? Date.now() - startedAt : 0)

  function begin(): void {
    startedAt = Date.now()
  }

  function remember(result: Partial<StoreKitLookupResult> | null): void {
    // A field that a result leaves undefined keeps its earlier value, so the report carries the
    // last that was known.
    if (typeof result?.nativeDiagnostics === 'object') nativeDiagnostics = result.nativeDiagnostics
    storeKitError = result?.storeKitError ?? storeKitError
  }

  function check(storeKitThrew: boolean): void {
    if (!page.visit.usesAppleIap || !page.isMounted() || isReported) return
    const { evaluate, reason } = evaluatePayDisplayFailure({
      usesAppleIap: true,
      hasAnyPrice: hasPrice(),
      storeKitThrew,
      elapsedMs: elapsedMs(),
    })
    // Each check replaces the deadline, and the new one is reckoned from startedAt, so repeated
    // checks don't make the wait longer.
    deadline.stop()
    if (evaluate) void report(reason)
    else if (!hasPrice()) {
      deadline.start(remainingPriceWaitMs(startedAt, Date.now()), () => void report('timeout_empty'))
    }
  }

  async function report(reason: PayDisplayFailure | undefined): Promise<void> {
    // Asked again here, because a price may have come or the page may have gone before the timer
    // fired.
    if (isReported || !page.isMounted() || hasPrice()) return
    // Set before the dialog is awaited, so that a check made while it is open returns at once.
    isReported = true
    const products = page.products.value
    page.track('battery_store.pay_display_failed', {
      reason,
      sceneId: PAY_DISPLAY_FAILED_SCENE,
      requestedProductIds: products.map(({ productId }) => productId),
      storeKitDisplayPrices: products
        .filter(({ storeKitDisplayPrice }) => storeKitDisplayPrice)
        .map(({ productId, storeKitDisplayPrice: displayPrice }) => ({ productId, displayPrice })),
      elapsedMs: elapsedMs(),
      nativeDiagnostics,
      storeKitError,
    })
    const action = await showStoreDialog(page, PAY_DISPLAY_FAILED_SCENE, () => !hasPrice())
    // Prices can arrive while the dialog is open, and then there is nothing left to retry.
    if (page.isMounted() && isStoreKitRetryAction(action) && !hasPrice()) await retry()
  }

  async function retry(): Promise<void> {
    const ids = page.products.value.map(({ productId }) => productId).filter(Boolean)
    if (!ids.length) return
    page.isPriceLoading.value = true
    // The flag is cleared on the next line, so recheck must not reject. The one from
    // useStoreKitPrices answers null when it fails.
    await recheck(ids, 'pay_display_failed_retry')
    page.isPriceLoading.value = false
  }

  function pricesHaveCome(): void {
    deadline.stop()
    page.closeOwnDialog()
  }

  return { begin, remember, check, pricesHaveCome }
}
