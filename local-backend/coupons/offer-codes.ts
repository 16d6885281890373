/*
 * Handles coupons that are redeemed with an App Store offer code. A coupon's template lists packs;
 * `assignCode` binds the coupon to one of them and makes a code, `secretOf` hands that code out,
 * and `redeemCode` uses it up and gives the pack's contents to the owner. The binding lives in
 * `coupon.offer`, which the steps share, so a code has to be assigned before it can be shown or
 * redeemed.
 */
import { randomBytes } from 'node:crypto'
import { signPurchase } from '../battery/apple'
import { giveAsset } from '../battery/assets'
import { SHELF } from '../battery/shelf'
import type { Backend } from '../context'
import { ApiFailure } from '../http'
import { allCoupons, nextCouponId, statusOf, templateOf, type StoredCoupon } from './records'

const APP = { appId: '6400000001', bundleId: 'app.velmora', environment: 'SANDBOX' }
/** How many codes the App Store has made for each product. */
const CODES_PER_PACK = 500

/**
 * A pack id that is not on the shelf gives undefined in spite of the `!`, and the callers throw as
 * they read from it.
 */
const packOf = (packId: string) => SHELF.find(({ bundleId }) => bundleId === packId)!

const productsOf = (coupon: StoredCoupon) =>
  (templateOf(coupon).packs ?? []).map((packId, at) => ({
    packId,
    mappingId: `${coupon.templateId}0${at + 1}`,
    productId: packOf(packId).productId,
    ...APP,
  }))

const chosenProduct = (coupon: StoredCoupon) =>
  productsOf(coupon).find(({ packId }) => packId === coupon.offer?.packId)

/**
 * Tests whether the list exists, not whether it has items: an empty one still makes an Apple
 * coupon, with no products to choose.
 */
export const isAppleCoupon = (coupon: StoredCoupon): boolean => Boolean(templateOf(coupon).packs)

export function appleCouponForClient(coupon: StoredCoupon) {
  const { couponId: id, templateId, validFrom, validUntil, offer } = coupon
  const chosen = chosenProduct(coupon)
  return {
    id,
    templateId,
    templateVersion: templateOf(coupon).version,
    appId: APP.appId,
    allowedProducts: productsOf(coupon).map(({ packId: _pack, ...product }) => product),
    codeId: offer?.codeId ?? null,
    selectedProductId: chosen?.productId ?? null,
    selectedMappingId: chosen?.mappingId ?? null,
    status: statusOf(coupon),
    validFrom,
    validUntil,
  }
}

/** Ties the coupon to a product for good; asked again, it answers the same. */
export function assignCode(backend: Backend, coupon: StoredCoupon, productId: string) {
  // Checked before anything else, so a repeated request is answered just as long as the coupon is
  // still available.
  if (statusOf(coupon) !== 'AVAILABLE') throw new ApiFailure(409, 'COUPON_UNAVAILABLE')
  const product = productsOf(coupon).find((each) => each.productId === productId)
  if (!product) throw new ApiFailure(409, 'APPLE_CODE_CONTEXT_CONFLICT')
  const { packId, ...about } = product
  // Asking for another product of the same template is refused once a code exists, while the same
  // product passes on to the stored answer.
  if (coupon.offer && coupon.offer.packId !== packId) throw new ApiFailure(409, 'APPLE_CODE_PRODUCT_LOCKED')
  if (!coupon.offer) {
    // Used and expired coupons keep their `offer` and go on counting against the 500.
    const given = allCoupons(backend).filter(({ offer }) => offer?.packId === packId)
    if (given.length >= CODES_PER_PACK) throw new ApiFailure(409, 'APPLE_CODE_STOCK_UNAVAILABLE')
    // Nine random bytes make 18 hexadecimal digits.
    const code = randomBytes(9).toString('hex').toUpperCase()
    coupon.offer = { codeId: nextCouponId(backend), requestId: nextCouponId(backend), packId, code }
    backend.state.changed()
  }
  const { requestId, codeId } = coupon.offer
  // The code itself is left out of the answer; `secretOf` returns it.
  return { requestId, codeId, couponId: coupon.couponId, ...about }
}

export function secretOf(coupon: StoredCoupon) {
  const product = chosenProduct(coupon)
  // The missing code is reported first, so an expired coupon that never had one answers
  // `APPLE_CODE_NOT_ALLOCATED`.
  if (!coupon.offer || !product) throw new ApiFailure(409, 'APPLE_CODE_NOT_ALLOCATED')
  if (statusOf(coupon) !== 'AVAILABLE') throw new ApiFailure(409, 'COUPON_UNAVAILABLE')
  const { codeId, code } = coupon.offer
  const { couponId, validUntil } = coupon
  const { productId, environment } = product
  return { codeId, couponId, productId, code, environment, redeemUrl: null, validUntil }
}

/**
 * Plays the App Store: a code works once. It tells this server itself, which gives the goods out at once, so that
 * nothing is left for the app to finish.
 */
export function redeemCode(backend: Backend, code: string) {
  // Searches the coupons of all users, since the code is all there is to go by. The goods go to
  // the coupon's owner.
  const coupon = allCoupons(backend).find(({ offer }) => offer?.code === code)
  if (!coupon?.offer || statusOf(coupon) !== 'AVAILABLE') {
    throw new ApiFailure(404, 'offer_code_invalid', '优惠代码无效或已被使用')
  }
  // From here on `statusOf` answers `USED`, which is what makes a second try with the same code
  // fail above.
  coupon.fate = 'USED'
  const { productId, displayName, contents } = packOf(coupon.offer.packId)
  for (const { itemType: assetType, quantity: amount } of contents) {
    giveAsset(backend, coupon.userId, { assetType, amount, kind: 'reward', title: `兑换${displayName}` })
  }
  backend.state.changed()
  return signPurchase(backend, productId, '')
}
