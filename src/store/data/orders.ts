/*
 * Creates, lists and reads battery orders, and asks the server to verify payments made through
 * Apple or WeChat. Requests go through batteryStoreFetch, which rejects without an access token or
 * on a refusal. Two answers are checked before they are handed on: a new Apple order must hold a
 * valid account token, and an Apple verification must plainly say that the purchase is delivered.
 */
import type { ApiCall } from '@/platform/call-api'
import { isDictionary } from '@/platform/read-values'
import { batteryStoreFetch } from './battery-store-http'

export type PayChannel = 'WECHAT' | 'ALIPAY'

export interface BatteryOrder {
  orderNo: string
  bundleId: string
  productId: string
  /** In the answer to a new order; a listed one says `paymentChannel`. */
  channel?: string
  paymentChannel?: string
  scene?: string
  status?: string
  /** In hundredths of the currency. */
  totalAmount?: number
  currency?: string
  createTime?: string
  paidTime?: string | null
  /** What the channel needs in order to take the money. */
  payParams?: unknown
  /** Ties an App Store purchase to this user and order. */
  appAccountToken?: string
}

export interface BatteryOrderOptions {
  appleUserUuidCheckout?: number
  alipayAppPayAvailable?: boolean
  channel?: PayChannel | 'APPLE_IAP'
  scene?: 'APP' | 'H5'
  purchaseCampaignProductId?: string
  androidVersionCode?: number | null
}

/**
 * Both flags are the literal true, so this type cannot describe an undelivered purchase; that case
 * is a rejection.
 */
export interface AppleVerifyResult {
  ok: true
  /** May be an earlier order, to which the purchase belongs. */
  orderNo: string
  finishAllowed: true
  transactionId: string
}

const ORDERS = '/v1/battery-store/orders'
/**
 * Checks only the grouping of 8, 4, 4, 4 and 12 hex digits in either case, not the version digit.
 */
const UUID = /^[\da-f]{8}(?:-[\da-f]{4}){3}-[\da-f]{12}$/i

export const isCanonicalUuid = (value: unknown): value is string =>
  typeof value === 'string' && UUID.test(value)

const post = (body: object): ApiCall => ({ method: 'POST', body })
/** Asked again after a lost answer, it is still the same order. */
const create = (body: object): ApiCall => ({ ...post(body), once: true })

export async function listBatteryOrders(status?: string): Promise<BatteryOrder[]> {
  const query = status ? `?${new URLSearchParams({ status })}` : ''
  const { items } = await batteryStoreFetch<{ items?: BatteryOrder[] }>(ORDERS + query)
  return items ?? []
}

export async function getBatteryOrder(orderNo: string, call?: ApiCall): Promise<BatteryOrder> {
  const path = `${ORDERS}/${encodeURIComponent(orderNo)}`
  return (await batteryStoreFetch<{ order: BatteryOrder }>(path, call)).order
}

export async function createBatteryOrder(
  bundleId: string,
  options: BatteryOrderOptions = {},
): Promise<BatteryOrder> {
  const { appleUserUuidCheckout, alipayAppPayAvailable, channel, scene, androidVersionCode } = options
  // An empty channel or scene, an Alipay flag other than true and a version that is not finite all
  // become undefined; a version of 12.7 becomes 12.
  const order = await batteryStoreFetch<BatteryOrder>(
    ORDERS,
    create({
      bundleId,
      appleUserUuidCheckout,
      alipayAppPayAvailable: alipayAppPayAvailable === true || undefined,
      channel: channel || undefined,
      scene: scene || undefined,
      purchaseCampaignProductId: options.purchaseCampaignProductId || undefined,
      androidVersionCode: Number.isFinite(androidVersionCode) ? Math.trunc(androidVersionCode!) : undefined,
    }),
  )
  // No channel means Apple, so leaving it out also makes the token mandatory.
  const isAppleOrder = !channel || channel === 'APPLE_IAP'
  // The server has already answered by now, so the order may exist there although the caller gets
  // an error.
  if (isAppleOrder && !isCanonicalUuid(order.appAccountToken)) throw new Error('apple_account_token_required')
  return order
}

/** Resolves only when the server has credited the purchase and allows it to be finished. */
export async function verifyAppleTransaction(purchase: {
  orderNo: string
  transactionJws: string
  transactionId: string
}): Promise<AppleVerifyResult> {
  const { orderNo, transactionJws, transactionId } = purchase
  const answer = await batteryStoreFetch<unknown>(
    '/v1/battery-store/apple/verify',
    post({ orderNo, transactionJws, transactionId }),
  )
  // All of this must hold because the App Store stops presenting a transaction once it is
  // finished, and finishing before the credit could lose the purchase. The order number may differ
  // from the one asked about, but the transaction must match unless the request left its id empty.
  const isDelivered =
    isDictionary(answer) &&
    answer.ok === true &&
    answer.finishAllowed === true &&
    isIdOfAtMost(64, answer.orderNo) &&
    isIdOfAtMost(128, answer.transactionId) &&
    (!transactionId || answer.transactionId === transactionId)
  if (!isDelivered) throw new Error('apple_delivery_not_ready')
  return {
    ok: true,
    finishAllowed: true,
    orderNo: String(answer.orderNo),
    transactionId: String(answer.transactionId),
  }
}

/**
 * Length is measured before trimming, so spaces at the ends count towards the limit.
 */
const isIdOfAtMost = (length: number, value: unknown) =>
  typeof value === 'string' && value.trim() !== '' && value.length <= length

export function verifyWechatPayment(orderNo: string): Promise<unknown> {
  return batteryStoreFetch('/v1/battery-store/wechat/verify', post({ orderNo }))
}
