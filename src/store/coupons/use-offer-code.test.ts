/*
 * Checks that an offer code is held only while the page is visible and only when it belongs to the
 * coupon. One `useOfferCode` is taken through three steps: a code already shown, a code still
 * being read, and a code for the wrong product. The steps build on each other, so their order
 * matters.
 */
import { afterEach, expect, test, vi } from 'vitest'
import { effectScope, ref, shallowRef } from 'vue'
import { getAppleOfferCodeSecret } from './apple-coupon-api'
import type { AppleOfferCodeCoupon, AppleOfferCodeSecret } from './apple-coupon-records'
import { useOfferCode } from './use-offer-code'

vi.mock('./apple-coupon-api')

const product = {
  mappingId: '8',
  productId: 'a',
  appId: 'x',
  bundleId: 'b',
  environment: 'SANDBOX',
} as const
/**
 * Agrees with `secret` in code, selected product and environment; without that the first `view`
 * would end in the error text.
 */
const coupon = { id: '5', codeId: '7', selectedProductId: 'a', allowedProducts: [product] }
const secret: AppleOfferCodeSecret = {
  codeId: '7',
  couponId: '5',
  productId: 'a',
  code: 'ABC',
  environment: 'SANDBOX',
  validUntil: '2999-01-01T00:00:00Z',
}
/**
 * The composable needs a scope for its clean-up: stopping it takes the visibility listener off the
 * document again.
 */
const scope = effectScope()
afterEach(() => {
  scope.stop()
  vi.restoreAllMocks()
})

test('a code goes with the app into the background, also one that is still on its way', async () => {
  const hidden = vi.spyOn(document, 'hidden', 'get').mockReturnValue(false)
  const hide = (isHidden: boolean) => {
    hidden.mockReturnValue(isHidden)
    document.dispatchEvent(new Event('visibilitychange'))
  }
  const errorText = ref('')
  const code = scope.run(() =>
    useOfferCode({
      coupon: shallowRef(coupon as AppleOfferCodeCoupon),
      isBusy: ref(false),
      isAvailable: ref(true),
      errorText,
    }),
  )!
  vi.mocked(getAppleOfferCodeSecret).mockResolvedValue(secret)
  await code.view()
  expect(code.secret.value?.code).toBe('ABC')
  hide(true)
  expect(code.secret.value).toBeNull()

  hide(false)
  // Not awaited, so the page is hidden while the read is under way. Being visible again before the
  // answer comes must not bring the code back.
  const late = code.view()
  hide(true)
  hide(false)
  await late
  expect([code.secret.value, code.isLoadingCode.value]).toEqual([null, false])

  // 'another' is not the coupon's `selectedProductId` 'a', so the answer is rejected and only the
  // error text is left.
  vi.mocked(getAppleOfferCodeSecret).mockResolvedValue({ ...secret, productId: 'another' })
  await code.view()
  expect([code.secret.value, errorText.value]).toEqual([null, '优惠码暂不可查看，请刷新券详情后重试'])
})
