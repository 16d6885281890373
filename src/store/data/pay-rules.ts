/*
 * Holds the decisions around WeChat and Alipay payments as functions of their arguments, without
 * requests or stored state. Before a launch they check versions and payment data and pick the
 * method. Afterwards bindWechatPayResult ties a result to the launched payment, and
 * classifyWechatPayResult turns its code into the next step. The last two functions settle what
 * late news or an order's status may still change.
 */
import { parsePositiveInteger } from '@/characters/data/number-text'
import { isDictionary, trimmedId } from '@/platform/read-values'
import type { PayChannel } from './orders'

export interface WechatPayParams {
  appId: string
  partnerId: string
  prepayId: string
  packageValue: string
  nonceStr: string
  timeStamp: string
  sign: string
}

export type PayResultAction =
  'cancel' | 'incomplete' | 'poll' | 'notice' | 'recover' | 'silent-check' | 'ignore'
export type OrderStatusAction = 'paid' | 'paid-other' | 'cancelled' | 'keep'

export const WECHAT_CONFIRM_POLL_INTERVAL_MS = 2000
export const WECHAT_CANCELLED = -2

/** Under which WeChat knows this app. */
const WECHAT_APP_ID = String(import.meta.env.VITE_WECHAT_APP_ID || 'wx0000000000000000')
const ALIPAY_ORDER_LENGTH = 32_768
/**
 * Spellings are tried from left to right, and the first one that yields a nonempty id wins.
 */
const PARAM_KEYS: Readonly<Record<keyof WechatPayParams, string[]>> = {
  appId: ['appId', 'appid'],
  partnerId: ['partnerId', 'partnerid', 'partner_id'],
  prepayId: ['prepayId', 'prepayid', 'prepay_id'],
  packageValue: ['packageValue', 'package', 'package_value'],
  nonceStr: ['nonceStr', 'noncestr', 'nonce_str'],
  timeStamp: ['timeStamp', 'timestamp', 'time_stamp'],
  sign: ['sign'],
}

/** Null unless everything is there and meant for this app. */
export function normalizeWechatPayParams(value: unknown, ownAppId = WECHAT_APP_ID): WechatPayParams | null {
  // A text that is not JSON becomes null here and is turned away by the next check.
  const source = typeof value === 'string' ? parsedJson(value) : value
  if (!isDictionary(source)) return null
  const entries = Object.entries(PARAM_KEYS).map(([field, keys]) => [
    field,
    keys.map((key) => trimmedId(source[key])).find(Boolean) ?? '',
  ])
  const params = Object.fromEntries(entries) as WechatPayParams
  // One empty field spoils the whole set, and the app id must match exactly, so data issued for
  // another app never reaches a launch.
  return Object.values(params).every(Boolean) && params.appId === ownAppId ? params : null
}

function parsedJson(text: string): unknown {
  try {
    return JSON.parse(text)
  } catch {
    return null
  }
}

/** The order text itself when Alipay can take it, else null. */
export function isValidAlipayOrderString(value: unknown): string | null {
  if (typeof value !== 'string' || !value || value.length > ALIPAY_ORDER_LENGTH) return null
  const query = new URLSearchParams(value)
  const isWhole = ['method', 'app_id', 'sign', 'biz_content'].every((key) => {
    // getAll reveals repeated keys, where get would quietly return the first: two sign values make
    // a length of 2 and fail.
    const values = query.getAll(key)
    return values.length === 1 && values[0]
  })
  // The text goes back untouched, because building it anew from the parsed query could change its
  // encoding and break the signature.
  return isWhole && query.get('method') === 'alipay.trade.app.pay' ? value : null
}

export function resolvePayMethodChoice(open: {
  wechatOpen: boolean
  alipayOpen: boolean
}): 'sheet' | PayChannel | 'unavailable' {
  if (open.wechatOpen) return open.alipayOpen ? 'sheet' : 'WECHAT'
  return open.alipayOpen ? 'ALIPAY' : 'unavailable'
}

/** Only a cancel is believed; everything else is asked of the server. */
export const alipayResultAction = (resultStatus: unknown): 'cancel' | 'confirm' =>
  String(resultStatus ?? '') === '6001' ? 'cancel' : 'confirm'

export function isWechatAppPayEnabled(state: {
  wechatAppPayEnabled: unknown
  minAndroidVersionCode: unknown
  nativeAndroidVersionCode: unknown
}): boolean {
  const minimum = parsePositiveInteger(state.minAndroidVersionCode)
  const own = parsePositiveInteger(state.nativeAndroidVersionCode)
  // Both versions must be known: an own 300 passes a minimum of 300, 299 does not, and a missing
  // one closes WeChat.
  return state.wechatAppPayEnabled === true && minimum !== null && own !== null && own >= minimum
}

function sameNonEmptyId(one: string | undefined, other: string | undefined): boolean {
  const id = one?.trim()
  // Two missing ids would be equal too, so the id must also be nonempty to count as a match.
  return Boolean(id) && id === other?.trim()
}

function isResultAfterLaunch(receivedAtMs: number | undefined, launchedAtMs: number | undefined): boolean {
  // Without a launch time there is nothing to compare with, and the result passes.
  if (!launchedAtMs) return true
  return Number.isFinite(receivedAtMs) && receivedAtMs! > 0 && receivedAtMs! >= launchedAtMs
}

/** The result's code when it belongs to the payment that was launched, else null. */
export function bindWechatPayResult(result: {
  bindable?: boolean
  errCode?: number
  launchedOrderNo?: string
  launchedPrepayId?: string
  resultOrderNo?: string
  resultPrepayId?: string
  receivedAtMs?: number
  launchedAtMs?: number
}): number | null {
  const { errCode, launchedOrderNo, launchedPrepayId } = result
  // Only an explicit false blocks the binding; leaving bindable out allows it.
  if (result.bindable === false || typeof errCode !== 'number') return null
  // Once either launched id is known, ids alone decide and the time is not consulted, so a result
  // that names no id is refused. One match is enough: prepay id 'pre' on both sides binds even if
  // the order numbers differ. The time serves only when neither id is known.
  const isOwn =
    launchedOrderNo?.trim() || launchedPrepayId?.trim()
      ? sameNonEmptyId(result.resultOrderNo, launchedOrderNo) ||
        sameNonEmptyId(result.resultPrepayId, launchedPrepayId)
      : isResultAfterLaunch(result.receivedAtMs, result.launchedAtMs)
  return isOwn ? errCode : null
}

export function classifyWechatPayResult(result: {
  orderNo: string
  errCode?: number | null
  cashierPending: boolean
}): PayResultAction {
  const { errCode, cashierPending } = result
  const hasOrder = result.orderNo.trim() !== ''
  // Cancel and failure come before the look at the order, so they are reported even without an
  // order number. Code 0 leads to polling, not straight to paid. With no code at all,
  // cashierPending chooses between recover and silent-check.
  if (errCode === WECHAT_CANCELLED) return 'cancel'
  if (typeof errCode === 'number' && errCode !== 0) return 'incomplete'
  if (errCode === 0) return hasOrder ? 'poll' : 'notice'
  if (!hasOrder) return 'ignore'
  return cashierPending ? 'recover' : 'silent-check'
}

/** Whatever comes late about an order that is paid already. */
export function isSuppressedAfterPaid(late: {
  orderNo: string
  paidOrderNo: string
  action: PayResultAction
}): boolean {
  const { orderNo, paidOrderNo, action } = late
  // News without an order number is taken to concern the paid order, while news that names a
  // different order passes.
  const isAboutIt = paidOrderNo !== '' && (orderNo === '' || orderNo === paidOrderNo)
  // Poll, recover and silent-check stay allowed after payment.
  return isAboutIt && ['notice', 'cancel', 'incomplete'].includes(action)
}

export function decideOrderStatusAction(order: {
  orderNo: string
  currentOrderNo: string
  status?: string
  failed?: boolean
}): OrderStatusAction {
  const orderNo = order.orderNo.trim()
  // With failed set the status is not read at all, so even PAID gives keep.
  if (!orderNo || order.failed === true) return 'keep'
  const isCurrent = orderNo === order.currentOrderNo.trim()
  const status = order.status?.trim().toUpperCase()
  // A payment is reported for whichever order it belongs to, but a cancellation counts only for
  // the current one. Otherwise late news of an old order could end the purchase in progress.
  if (status === 'PAID') return isCurrent ? 'paid' : 'paid-other'
  return status === 'CANCELLED' && isCurrent ? 'cancelled' : 'keep'
}
