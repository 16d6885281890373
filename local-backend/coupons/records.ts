/*
 * Stores the coupons of all users in one slice of the state, together with a counter for ids.
 * `giveCoupon` creates them from a template, the lookups find them again, and `statusOf` works out
 * their state on each call from `fate` and the clock. No timer is needed for a coupon to start or
 * expire.
 */
import type { Backend } from '../context'
import { ApiFailure } from '../http'
import { COUPON_ACTIVITIES, type CouponTemplate } from '../people/coupon-activities'

const DAY_MS = 24 * 60 * 60 * 1000

/** The code under which the App Store gives one product away. */
export interface OfferCode {
  codeId: string
  code: string
  packId: string
  requestId: string
}

export interface StoredCoupon {
  couponId: string
  userId: string
  templateId: string
  /**
   * `giveCoupon` stores the caller's `key` here unchanged and checks no duplicates.
   */
  claim: { key: string; requestId: string; batchId: string }
  validFrom: string
  validUntil: string
  /** What became of it, unless only time decides. */
  fate: 'RESERVED' | 'USED' | 'VOIDED' | 'REFUND_HELD' | null
  /**
   * Null until a product is chosen.
   */
  offer: OfferCode | null
}

const couponsIn = (backend: Backend) =>
  backend.state.slice<{ lastId: number; all: StoredCoupon[] }>('coupons', () => ({ lastId: 0, all: [] }))

/** Longer than a number of the client's language can hold exactly. */
export function nextCouponId(backend: Backend): string {
  // Coupons, claims and offers draw on one counter, so an id is not repeated among them. The first
  // is "74" plus fifteen zeros and a 1, 18 digits in all and beyond 2^53, so it must stay a
  // string. The caller reports the change.
  const coupons = couponsIn(backend)
  coupons.lastId += 1
  return `74${String(coupons.lastId).padStart(16, '0')}`
}

export const allCoupons = (backend: Backend): readonly StoredCoupon[] => couponsIn(backend).all

/** The newest first. */
export const couponsOf = (backend: Backend, userId: string): StoredCoupon[] =>
  allCoupons(backend)
    .filter((coupon) => coupon.userId === userId)
    .toReversed()

export function ownCoupon(backend: Backend, userId: string, couponId: string): StoredCoupon {
  const coupon = couponsOf(backend, userId).find((each) => each.couponId === couponId)
  // A coupon of somebody else gets the same answer as one that doesn't exist.
  if (!coupon) throw new ApiFailure(404, 'NOT_FOUND_OR_NOT_OWNED')
  return coupon
}

/**
 * The `!` hides a miss: a stored coupon whose template was taken out of the activities gives
 * undefined here.
 */
export function templateOf({ templateId }: { templateId: string }): CouponTemplate {
  const templates = COUPON_ACTIVITIES.flatMap((activity) => activity.templates)
  return templates.find((template) => template.templateId === templateId)!
}

export function giveCoupon(
  backend: Backend,
  userId: string,
  template: CouponTemplate,
  key: string,
  fate: StoredCoupon['fate'] = null,
): StoredCoupon {
  // The ids are drawn in the order written: in an empty store the coupon gets number 1, the
  // request 2 and the batch 3.
  const coupon: StoredCoupon = {
    couponId: nextCouponId(backend),
    userId,
    templateId: template.templateId,
    claim: { key, requestId: nextCouponId(backend), batchId: nextCouponId(backend) },
    validFrom: new Date().toISOString(),
    validUntil: new Date(Date.now() + template.daysValid * DAY_MS).toISOString(),
    fate,
    offer: null,
  }
  couponsIn(backend).all.push(coupon)
  backend.state.changed()
  return coupon
}

export function dropCouponsOf(backend: Backend, userId: string): void {
  const coupons = couponsIn(backend)
  // Puts a new array in place of the old, so arrays fetched earlier still show the dropped
  // coupons. `lastId` stays, and no id is given out twice.
  coupons.all = coupons.all.filter((coupon) => coupon.userId !== userId)
  backend.state.changed()
}

/**
 * A fate outweighs the dates: a used coupon stays `USED` after it has run out. The times are
 * compared as strings, which works because `toISOString` writes them all in UTC and with the same
 * width. The end is exclusive: at exactly `validUntil` the coupon is `EXPIRED`.
 */
export function statusOf({ fate, validFrom, validUntil }: StoredCoupon): string {
  const now = new Date().toISOString()
  if (fate) return fate
  if (now < validFrom) return 'NOT_YET_ACTIVE'
  return now < validUntil ? 'AVAILABLE' : 'EXPIRED'
}
