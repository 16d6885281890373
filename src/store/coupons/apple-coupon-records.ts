/*
 * Checks what the server says about coupons for the App Store and builds typed records from it.
 * Each reader takes an unknown value, picks its fields and passes its conditions to
 * `requireOfferCode`, so a breach ends in one and the same error and no half-read record gets out.
 * A coupon is read in two steps: first its products, then the choice among them, which has to
 * match one of those products. The readers for a use and for a secret also compare the answer with
 * what was asked.
 */
import { fieldsOf, isDictionary, isWholeNumber, oneOf, textOf } from '@/platform/read-values'
import { isDecimalId } from './marketing-records'

export interface AppleOfferCodeProduct {
  mappingId: string
  productId: string
  appId: string
  bundleId: string
  environment: 'SANDBOX' | 'PRODUCTION'
}

export interface AppleOfferCodeCoupon {
  id: string
  templateId: string
  appId: string
  allowedProducts: AppleOfferCodeProduct[]
  /** Null until a code belongs to the coupon; from then on the product is fixed. */
  codeId: string | null
  /**
   * Null together with `codeId`; otherwise this and the mapping come from one entry of
   * `allowedProducts`.
   */
  selectedProductId: string | null
  selectedMappingId: string | null
  status: string
  validFrom: string
  validUntil: string
}

export interface AppleOfferCodeUseResult {
  codeId: string
  productId: string
  mappingId: string
}

export interface AppleOfferCodeSecret {
  codeId: string
  couponId: string
  productId: string
  code: string
  environment: AppleOfferCodeProduct['environment']
  validUntil: string
}

/**
 * The first group holds the time down to seconds; a fraction may have one to nine digits, and the
 * Z is required.
 */
const UTC_TIME = /^(\d{4}-\d\d-\d\dT\d\d:\d\d:\d\d)(\.\d{1,9})?Z$/
const isControlCharacter = (character: string) => character < ' ' || character === '\x7f'

/**
 * As an assertion it also narrows types: after the call the compiler takes the checked fields for
 * texts or ids.
 */
export function requireOfferCode(isSound: boolean): asserts isSound {
  if (!isSound) throw new Error('apple_offer_code_contract_invalid')
}

const isText = (value: unknown): value is string => typeof value === 'string' && value !== ''

function readEnvironment(value: unknown): AppleOfferCodeProduct['environment'] {
  const environment = oneOf(['SANDBOX', 'PRODUCTION'], value)
  requireOfferCode(environment !== undefined)
  return environment
}

function readProduct(value: unknown): AppleOfferCodeProduct {
  const { mappingId, productId, appId, bundleId, environment } = fieldsOf(value)
  requireOfferCode(isDecimalId(mappingId) && isText(productId) && isText(appId) && isText(bundleId))
  return { mappingId, productId, appId, bundleId, environment: readEnvironment(environment) }
}

function readProducts(value: unknown, appId: string): AppleOfferCodeProduct[] {
  // The list must hold 1 to 200 products; an empty one would leave nothing to choose.
  requireOfferCode(Array.isArray(value) && value.length >= 1 && value.length <= 200)
  const products = value.map(readProduct)
  // Counts distinct values: two products that share mapping 8 give 1 instead of 2, and the list is
  // refused.
  const countOf = (field: 'mappingId' | 'productId') => new Set(products.map((each) => each[field])).size
  requireOfferCode(products.every((product) => product.appId === appId))
  requireOfferCode(countOf('mappingId') === products.length && countOf('productId') === products.length)
  return products
}

/** A product belongs to the coupon from the moment on in which a code does, and not before. */
function readChoice(coupon: Record<string, unknown>, products: AppleOfferCodeProduct[]) {
  const { codeId, selectedProductId, selectedMappingId } = coupon
  // Only null means that there is no code. A missing `codeId` is undefined, goes on to the id
  // check below and fails there.
  if (codeId === null) {
    requireOfferCode(selectedProductId === null && selectedMappingId === null)
    return { codeId, selectedProductId, selectedMappingId }
  }
  // Product and mapping must match in the same entry. With a/8 and c/9 allowed, c with 8 finds
  // nothing.
  const chosen = products.find(
    ({ productId, mappingId }) => productId === selectedProductId && mappingId === selectedMappingId,
  )
  requireOfferCode(isDecimalId(codeId) && chosen !== undefined)
  return { codeId, selectedProductId: chosen.productId, selectedMappingId: chosen.mappingId }
}

export function readAppleCoupon(value: unknown): AppleOfferCodeCoupon {
  const coupon = fieldsOf(value)
  const { id, templateId, templateVersion, appId, validFrom } = coupon
  requireOfferCode(isDecimalId(id) && isDecimalId(templateId) && isText(appId))
  // The version is checked but not handed on.
  requireOfferCode(isWholeNumber(templateVersion) && templateVersion > 0)
  // Read before the choice, which is looked up in this list.
  const allowedProducts = readProducts(coupon.allowedProducts, appId)
  return {
    id,
    templateId,
    appId,
    allowedProducts,
    ...readChoice(coupon, allowedProducts),
    status: textOf(coupon.status),
    validFrom: textOf(validFrom),
    validUntil: textOf(coupon.validUntil),
  }
}

export function readAppleCouponPage(value: unknown) {
  requireOfferCode(isDictionary(value) && Array.isArray(value.records))
  const { records, nextAfterId } = value
  // Null ends the list; a missing cursor is refused, so it can't pass for the end.
  requireOfferCode(nextAfterId === null || isDecimalId(nextAfterId))
  // One bad record refuses the whole page.
  return { records: (records as unknown[]).map(readAppleCoupon), nextAfterId }
}

export function readUseResult(value: unknown, of: { couponId: string; productId: string }) {
  const { requestId, couponId, codeId } = fieldsOf(value)
  // The answer is flat: the product's fields stand beside the ids, so app, bundle and environment
  // are required here too.
  const { productId, mappingId } = readProduct(value)
  requireOfferCode(isDecimalId(requestId) && isDecimalId(codeId))
  requireOfferCode(couponId === of.couponId && productId === of.productId)
  return { codeId, productId, mappingId } satisfies AppleOfferCodeUseResult
}

export function readSecret(value: unknown, ofCouponId: string): AppleOfferCodeSecret {
  const { codeId, couponId, productId, code, environment, redeemUrl, validUntil } = fieldsOf(value)
  requireOfferCode(isDecimalId(codeId) && couponId === ofCouponId && isText(productId))
  // A code may have up to 512 UTF-16 units and no control character, such as a line break.
  requireOfferCode(isText(code) && code.length <= 512 && ![...code].some(isControlCharacter))
  // `redeemUrl` has to be there and be null; leaving it out is a breach as well.
  requireOfferCode(redeemUrl === null && isUtcTime(validUntil))
  return {
    codeId,
    couponId: ofCouponId,
    productId,
    code,
    environment: readEnvironment(environment),
    validUntil,
  }
}

/** Printed back it is the same, which the 30th of February isn't. */
function isUtcTime(value: unknown): value is string {
  // The fraction is cut off, so a time with nine digits of it is judged by its seconds alone.
  const [, seconds] = UTC_TIME.exec(textOf(value)) ?? []
  if (!seconds) return false
  const time = new Date(`${seconds}Z`)
  // An engine may call 2030-02-30 invalid or roll it over to 2 March; the first check catches the
  // one, the comparison the other.
  return !Number.isNaN(time.getTime()) && time.toISOString().startsWith(seconds)
}
