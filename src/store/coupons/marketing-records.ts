/*
 * Defines the records of activities and coupons and reads them from unknown answers. Ids, and the
 * shape of a page, are strict: `requireMarketing` throws if they are wrong. Texts are lenient and
 * go through `textOf`, so a missing description doesn't cost the user the coupon. `isDecimalId` is
 * the shared rule for ids and also serves the records for the App Store.
 */
import { fieldsOf, listOf, textOf } from '@/platform/read-values'

export type PayChannel = 'APPLE_IAP' | 'WECHAT' | 'ALIPAY'

export interface MarketingPage<T> {
  records: T[]
  hasMore: boolean
  /**
   * Set whenever `hasMore` is true; the next request continues after it.
   */
  nextAfterId: string | null
}

/** Versions go back to the server as they came. */
export interface CouponTemplateVersion {
  templateId: string
  version: unknown
}

export interface MarketingActivity {
  activityId: string
  /**
   * Kept unknown because it is only passed on, not read or compared here.
   */
  version: unknown
  claimAvailable: boolean
  title: string
  subtitle: string
  body: string
  templateVersions: CouponTemplateVersion[]
}

export interface MarketingActivityEntry {
  activity: MarketingActivity
  /** The user meets the activity's conditions. */
  matched: boolean
}

export interface Coupon {
  couponId: string
  templateId: string
  templateName: string
  description: string
  status: string
  validFrom: string
  validUntil: string
  isApple: boolean
  unavailableReason: string
}

export interface CouponClaimRequest {
  activityId: string
  activityVersion: unknown
  templateId: string
  templateVersion: unknown
  quantity: 1
  idempotencyKey: string
}

/**
 * 2^63 - 1, the largest signed 64-bit number.
 */
const LARGEST_ID = '9223372036854775807'

/** Ids are larger than a number can hold exactly, so they stay texts. */
export function isDecimalId(value: unknown): value is string {
  // The pattern refuses signs, zero and leading zeros and allows 19 digits. Texts of equal length
  // sort like their numbers, so a 19-digit id can be compared as text: one ending in 808 is above
  // the largest, which ends in 807.
  return (
    typeof value === 'string' &&
    /^[1-9]\d{0,18}$/.test(value) &&
    (value.length < LARGEST_ID.length || value <= LARGEST_ID)
  )
}

export function requireMarketing(isSound: boolean): asserts isSound {
  if (!isSound) throw new Error('marketing_contract_invalid')
}

export function readMarketingPage<T>(answer: unknown, read: (record: unknown) => T): MarketingPage<T> {
  const { records, hasMore, nextAfterId } = fieldsOf(answer)
  requireMarketing(Array.isArray(records) && typeof hasMore === 'boolean')
  // More to come needs a cursor, or a reader would start over or stand still. At the end the
  // cursor may be an id or null, but not missing.
  requireMarketing(isDecimalId(nextAfterId) || (nextAfterId === null && !hasMore))
  // If `read` throws for one record, the whole page fails.
  return { records: records.map(read), hasMore, nextAfterId }
}

export function readActivityEntry(value: unknown): MarketingActivityEntry {
  const { activity, eligibility } = fieldsOf(value)
  const { activityId, version, name, claimAvailable, display, rules } = fieldsOf(activity)
  // The id is the one field an activity can't do without; the rest falls back. The title, for one,
  // gives way to `name` when empty, and `claimAvailable` and `matched` count only when exactly
  // true.
  requireMarketing(isDecimalId(activityId))
  const { title, subtitle, body } = fieldsOf(display)
  const { templateVersions } = fieldsOf(fieldsOf(rules).couponSelection)
  return {
    activity: {
      activityId,
      version,
      claimAvailable: claimAvailable === true,
      title: textOf(title) || textOf(name),
      subtitle: textOf(subtitle),
      body: textOf(body),
      templateVersions: listOf(templateVersions).map((each) => {
        const template = fieldsOf(each)
        return { templateId: textOf(template.templateId), version: template.version }
      }),
    },
    matched: fieldsOf(eligibility).matched === true,
  }
}

export function readCoupon(value: unknown): Coupon {
  // The kind may stand on the coupon or in its rules; either place is enough to make it one for
  // the App Store.
  const coupon = fieldsOf(value)
  const { couponId, templateId } = coupon
  requireMarketing(isDecimalId(couponId) && isDecimalId(templateId))
  return {
    couponId,
    templateId,
    templateName: textOf(coupon.templateName),
    description: textOf(coupon.description),
    status: textOf(coupon.status),
    validFrom: textOf(coupon.validFrom),
    validUntil: textOf(coupon.validUntil),
    isApple: [coupon.couponKind, fieldsOf(coupon.rules).kind].includes('APPLE_OFFER_CODE'),
    unavailableReason: textOf(coupon.unavailableReason),
  }
}
