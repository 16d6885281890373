/*
 * Calls the server about coupons for the App Store and hands each answer to a reader that checks
 * it before a caller sees it. Requests go through `appleOfferCodeFetch`, which needs an access
 * token and turns a failed answer into an `AppleOfferCodeApiError`. An id or answer that breaks
 * the contract raises the plain error of `requireOfferCode` instead, so callers meet two kinds of
 * failure.
 */
import { getAccessToken } from '@/core/session/access'
import { callApi, type ApiCall } from '@/platform/call-api'
import { oneOf } from '@/platform/read-values'
import {
  readAppleCoupon,
  readAppleCouponPage,
  readSecret,
  readUseResult,
  requireOfferCode,
} from './apple-coupon-records'
import { isDecimalId } from './marketing-records'

const PAGE_SIZE = 20
const COUPONS = '/v1/marketing/apple-offer-code-coupons'
const REFUSALS = [
  'NOT_FOUND_OR_NOT_OWNED',
  'APPLE_CODE_STOCK_UNAVAILABLE',
  'APPLE_CODE_PRODUCT_LOCKED',
  'COUPON_UNAVAILABLE',
  'APPLE_CODE_NOT_ALLOCATED',
  'APPLE_CODE_CONTEXT_CONFLICT',
  'APPLE_CODE_CRYPTO_FAILED',
] as const

type FailureCode = 'unauthorized' | 'apple_offer_code_service_unavailable' | (typeof REFUSALS)[number]

export class AppleOfferCodeApiError extends Error {
  override readonly name = 'AppleOfferCodeApiError'

  constructor(
    readonly code: FailureCode,
    /** 0 when nothing was asked. */
    readonly httpStatus: number,
  ) {
    // The message is the same for each failure; callers tell them apart by `code` and
    // `httpStatus`.
    super('Apple 优惠券暂不可用，请稍后重试')
  }
}

async function appleOfferCodeFetch(path: string, call: ApiCall = {}): Promise<unknown> {
  if (!getAccessToken()) throw new AppleOfferCodeApiError('unauthorized', 0)
  const { ok, status, json, fields } = await callApi(COUPONS + path, { ...call, cache: 'no-store' })
  if (ok) return json
  // A known reason counts below 500 only: 409 with COUPON_UNAVAILABLE keeps that code, while 500
  // with the same reason becomes apple_offer_code_service_unavailable, which leaves the outcome
  // open.
  const refusal = status < 500 ? oneOf(REFUSALS, fields.error) : undefined
  throw new AppleOfferCodeApiError(refusal ?? 'apple_offer_code_service_unavailable', status)
}

export async function listAppleOfferCodeCoupons(afterId: string | null, signal: AbortSignal) {
  // Null or '' passes as no cursor; anything else has to be a decimal id.
  requireOfferCode(!afterId || isDecimalId(afterId))
  const query = { limit: PAGE_SIZE, afterId }
  return readAppleCouponPage(await appleOfferCodeFetch('', { query, signal }))
}

export async function getAppleOfferCodeCoupon(couponId: string) {
  // The id becomes part of the path, so it is checked before the request is built.
  requireOfferCode(isDecimalId(couponId))
  const coupon = readAppleCoupon(await appleOfferCodeFetch(`/${couponId}`))
  // An answer about another coupon is refused, even if it is well formed.
  requireOfferCode(coupon.id === couponId)
  return coupon
}

/** Ties the coupon to the product and gets it a code. */
export async function useAppleOfferCodeCoupon(
  couponId: string,
  request: { productId: string; idempotencyKey: string },
) {
  requireOfferCode(isDecimalId(couponId))
  const answer = await appleOfferCodeFetch(`/${couponId}/use`, { method: 'POST', body: request })
  // The answer must name the coupon and product that were asked for.
  return readUseResult(answer, { couponId, productId: request.productId })
}

export async function getAppleOfferCodeSecret(couponId: string) {
  requireOfferCode(isDecimalId(couponId))
  return readSecret(await appleOfferCodeFetch(`/${couponId}/secret`), couponId)
}
