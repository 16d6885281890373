/*
 * Calls the server about marketing activities and coupons and returns records checked by the
 * readers of `marketing-records`. `marketingFetch` stands before each request: it needs an access
 * token and turns a failed answer into an error whose message can be shown to the user. Ids and
 * cursors are checked before a request is made, and a breach there or in an answer raises
 * `marketing_contract_invalid`.
 */
import { getAccessToken } from '@/core/session/access'
import { detectPlatformRuntime } from '@/platform/bridge'
import { callApi, type ApiCall } from '@/platform/call-api'
import { fieldsOf, textOf } from '@/platform/read-values'
import {
  isDecimalId,
  readActivityEntry,
  readCoupon,
  readMarketingPage,
  requireMarketing,
  type CouponClaimRequest,
  type PayChannel,
} from './marketing-records'

const PAGE_SIZE = 20
const ACTIVITIES = '/v1/marketing/activities'
const COUPONS = '/v1/marketing/coupons'

async function marketingFetch(path: string, call: ApiCall = {}): Promise<unknown> {
  if (!getAccessToken()) throw new Error('请重新登录')
  const { ok, status, json } = await callApi(path, { ...call, cache: 'no-store' })
  if (ok) return json
  const text = status === 401 ? '请重新登录' : '活动或优惠券暂不可用，请稍后重试'
  // Callers can read `status` from the error; the one for a missing token above has none, as
  // nothing was asked.
  throw Object.assign(new Error(text), { status })
}

function marketingPlatform(): 'IOS' | 'ANDROID' | 'H5' {
  const { nativeShell, platform } = detectPlatformRuntime()
  // A browser counts as H5 even on a phone; inside the native shell whatever isn't iOS counts as
  // ANDROID.
  if (!nativeShell) return 'H5'
  return platform === 'ios' ? 'IOS' : 'ANDROID'
}

export async function listMarketingActivities(channel: PayChannel, afterId?: string | null) {
  // No cursor is fine; one that isn't a decimal id stops here and isn't sent.
  requireMarketing(!afterId || isDecimalId(afterId))
  const query = { platform: marketingPlatform(), channel, limit: PAGE_SIZE, afterId }
  return readMarketingPage(await marketingFetch(ACTIVITIES, { query }), readActivityEntry)
}

export async function getMarketingActivity(activityId: string, channel: PayChannel) {
  // Checked first because the id becomes part of the path.
  requireMarketing(isDecimalId(activityId))
  const query = { platform: marketingPlatform(), channel }
  return readActivityEntry(await marketingFetch(`${ACTIVITIES}/${activityId}`, { query }))
}

export async function listMarketingCoupons(afterId: string | null, signal: AbortSignal) {
  requireMarketing(!afterId || isDecimalId(afterId))
  const query = { limit: PAGE_SIZE, afterId }
  return readMarketingPage(await marketingFetch(COUPONS, { query, signal }), readCoupon)
}

export async function getMarketingCoupon(couponId: string, signal: AbortSignal) {
  requireMarketing(isDecimalId(couponId))
  return readCoupon(await marketingFetch(`${COUPONS}/${couponId}`, { signal }))
}

/** Only the status `SUCCESS` says that the coupon is there; any other one that the server is still at it. */
export async function claimMarketingCoupon(request: CouponClaimRequest): Promise<string> {
  const answer = fieldsOf(await marketingFetch(`${COUPONS}/claim`, { method: 'POST', body: request }))
  const { requestId, batchId, couponIds, status } = answer
  // The ids are required but not returned: an answer without them isn't taken for a claim,
  // whatever its status says.
  requireMarketing(isDecimalId(requestId) && isDecimalId(batchId))
  // An empty list passes, because `every` holds for it, so a claim without coupons yet isn't an
  // error.
  requireMarketing(Array.isArray(couponIds) && couponIds.every(isDecimalId))
  return textOf(status)
}
