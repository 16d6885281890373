/*
 * Holds the state of one App Store coupon for a page: it loads the coupon, keeps the chosen
 * product and fetches the code. The request to use the coupon stays in `pendingUse` until its
 * outcome is known, so a retry repeats it with the same key instead of starting another. After a
 * success the answer is shown at once, remembered in `used` and then confirmed by a fresh read.
 */
import { computed, ref, shallowRef } from 'vue'
import { newClientId } from '@/platform/client-ids'
import { AppleOfferCodeApiError, getAppleOfferCodeCoupon, useAppleOfferCodeCoupon } from './apple-coupon-api'
import type { AppleOfferCodeCoupon, AppleOfferCodeUseResult } from './apple-coupon-records'

const UNAVAILABLE = '当前优惠券不可使用，请刷新查看状态'
/** After these the choice is open again; whatever else went wrong, a code may have been given. */
const REFUSALS: Readonly<Record<string, string>> = {
  APPLE_CODE_STOCK_UNAVAILABLE: '该商品的优惠码已领完，优惠券仍保留，可以选择其他适用商品',
  APPLE_CODE_PRODUCT_LOCKED: '这张券已选定其他商品，请刷新查看',
  COUPON_UNAVAILABLE: UNAVAILABLE,
  NOT_FOUND_OR_NOT_OWNED: UNAVAILABLE,
  APPLE_CODE_CONTEXT_CONFLICT: UNAVAILABLE,
}

/** A coupon for the App Store: its product is chosen once, and with it comes the code. */
export function useAppleCoupon(couponId: string) {
  const coupon = shallowRef<AppleOfferCodeCoupon | null>(null)
  const chosenProductId = ref('')
  /** Sent again as it is until the server has said yes or no. */
  const pendingUse = shallowRef<{ productId: string; idempotencyKey: string } | null>(null)
  const isLoading = ref(false)
  const isFetching = ref(false)
  const errorText = ref('')
  // An open request counts as busy too, so `load` can't replace the coupon under it. `fetchCode`
  // looks at `isFetching` instead, or it could not be retried.
  const isBusy = computed(() => isLoading.value || isFetching.value || pendingUse.value !== null)
  const isAvailable = computed(() => coupon.value?.status === 'AVAILABLE')
  let used: AppleOfferCodeUseResult | null = null

  /** What the server has given stays given: an answer that knows nothing of it is an old one. */
  async function read(): Promise<AppleOfferCodeCoupon> {
    const fresh = await getAppleOfferCodeCoupon(couponId)
    const { codeId, selectedProductId, selectedMappingId } = fresh
    const isOld =
      used &&
      (codeId !== used.codeId || selectedProductId !== used.productId || selectedMappingId !== used.mappingId)
    // The throw keeps `show` from running, so the page goes on showing the newer state.
    if (isOld) throw new Error('apple_offer_code_coupon_outdated')
    return fresh
  }

  function show(next: AppleOfferCodeCoupon): void {
    const [only, ...others] = next.allowedProducts
    coupon.value = next
    // A fixed product wins; a lone product is chosen for the user; with several the choice stays
    // empty.
    chosenProductId.value = next.selectedProductId ?? (only && !others.length ? only.productId : '')
  }

  async function load(): Promise<void> {
    if (isBusy.value) return
    isLoading.value = true
    errorText.value = ''
    try {
      show(await read())
    } catch {
      errorText.value = 'Apple 优惠券详情暂不可用，请稍后重试'
    }
    isLoading.value = false
  }

  async function fetchCode(): Promise<void> {
    const owner = coupon.value
    if (isFetching.value || !owner || !isAvailable.value || !chosenProductId.value) return
    // Once a code belongs to the coupon, asking again is possible for its own product only.
    if (owner.codeId && owner.selectedProductId !== chosenProductId.value) return
    isFetching.value = true
    errorText.value = ''
    // `??=` keeps a request whose outcome is open. If product a timed out under one key, the next
    // call sends a with that key again, even if another product has been chosen since.
    pendingUse.value ??= { productId: chosenProductId.value, idempotencyKey: newClientId() }
    try {
      used = await useAppleOfferCodeCoupon(couponId, pendingUse.value)
      const { codeId, productId, mappingId } = used
      // Built from the answer, so the page knows of the code even if the refresh below fails.
      show({ ...owner, codeId, selectedProductId: productId, selectedMappingId: mappingId })
      pendingUse.value = null
      // It catches its own failure; otherwise a failed refresh would land below and be reported as
      // an unconfirmed use.
      await refresh()
    } catch (error) {
      const refusal = refusalText(error)
      // After a definite refusal the next try gets a new key and may name another product.
      // Otherwise the request is kept.
      if (refusal) pendingUse.value = null
      errorText.value = refusal ?? '优惠码获取结果暂未确认，请点击按钮继续确认'
    }
    isFetching.value = false
  }

  async function refresh(): Promise<void> {
    try {
      show(await read())
    } catch {
      errorText.value = '优惠码已获取，详情刷新失败，请稍后刷新；已选商品不会改变'
    }
  }

  // Loading starts as soon as the composable is called.
  void load()
  return {
    coupon,
    chosenProductId,
    pendingUse,
    isLoading,
    isFetching,
    isBusy,
    isAvailable,
    errorText,
    load,
    fetchCode,
  }
}

function refusalText(error: unknown): string | undefined {
  // A 502 is definite by its status, but its code has no entry in REFUSALS, so it still gives
  // undefined and the request stays open. A broken connection or a malformed answer isn't this
  // kind of error and ends the same way.
  const isDefinite = error instanceof AppleOfferCodeApiError && error.httpStatus >= 400
  return isDefinite ? REFUSALS[error.code] : undefined
}
