/*
 * Talks to the WeChat and Alipay plugins of the native Android app. Each call first checks that
 * the shell, the platform and the plugin are there. Questions about capabilities and pending
 * results go through `ask`, which turns a missing or failing plugin into null. Starting a payment
 * doesn't, so its errors reach the caller.
 */
import { detectPlatformRuntime, getPlugin, isPluginAvailable } from '@/platform/bridge'
import type { WechatPayParams } from './pay-rules'

export interface WechatPayResult {
  hasResult: boolean
  /** 0 paid, -2 cancelled, anything else not completed; as WeChat says. */
  errCode?: number
  orderNo?: string
  prepayId?: string
  receivedAtMs?: number
}

interface WechatPayPlugin {
  getCapabilities(): Promise<{ available?: unknown; installed?: unknown; supported?: unknown }>
  sendPayRequest(request: WechatPayParams & { orderNo: string }): Promise<{ accepted?: unknown }>
  consumePendingResult(): Promise<WechatPayResult | undefined>
}

interface AlipayPlugin {
  getCapabilities(): Promise<{ available?: unknown; installed?: unknown }>
  pay(order: { orderString: string }): Promise<{ resultStatus?: string }>
}

/**
 * Looked up at each call, so that merely importing this module asks nothing of the bridge.
 */
const wechatPay = () => getPlugin<WechatPayPlugin>('WeChatPay')
const alipay = () => getPlugin<AlipayPlugin>('Alipay')

function isOnAndroid(plugin: string): boolean {
  const { nativeShell, platform } = detectPlatformRuntime()
  return nativeShell && platform === 'android' && isPluginAvailable(plugin)
}

export const isWechatPayUsable = (): boolean => isOnAndroid('WeChatPay')
export const isAlipayUsable = (): boolean => isOnAndroid('Alipay')

export async function getWechatPayCapabilities() {
  const answer = await ask(isWechatPayUsable(), () => wechatPay().getCapabilities())
  // Only a real `true` counts. A missing field, a 1 or no answer at all gives false.
  return {
    available: answer?.available === true,
    installed: answer?.installed === true,
    supported: answer?.supported === true,
  }
}

/** True when WeChat takes over. */
export async function sendWechatPayRequest(params: WechatPayParams, orderNo: string): Promise<boolean> {
  if (!isWechatPayUsable()) return false
  // A rejection is passed on here, while false means that the plugin can't be used or didn't
  // accept the request.
  const answer = await wechatPay().sendPayRequest({ ...params, orderNo: orderNo.trim() })
  return answer?.accepted === true
}

/** What WeChat has said since it was last asked; given out once. */
export async function consumeWechatPayResult(): Promise<WechatPayResult | null> {
  const result = await ask(isWechatPayUsable(), () => wechatPay().consumePendingResult())
  // The plugin may answer without having a result; that is null too, so callers have one case to
  // check. A result must be kept by whoever gets it.
  return result?.hasResult === true ? result : null
}

export async function getAlipayCapabilities() {
  const answer = await ask(isAlipayUsable(), () => alipay().getCapabilities())
  // Unlike WeChat, a missing `available` counts as yes: `{ installed: true }` gives both true. No
  // answer gives both false.
  return { available: Boolean(answer) && answer?.available !== false, installed: answer?.installed === true }
}

export async function payWithAlipay(orderString: string): Promise<{ resultStatus?: string }> {
  // Throws where the WeChat call returns false, as there is no `resultStatus` to hand back.
  if (!isAlipayUsable()) throw new Error('alipay_app_pay_unavailable')
  return alipay().pay({ orderString })
}

/** A phone that can't answer has nothing to say. */
async function ask<Answer>(isUsable: boolean, call: () => Promise<Answer>): Promise<Answer | null> {
  // The call comes in as a function, so the plugin isn't even looked up when it can't be used.
  if (!isUsable) return null
  try {
    return await call()
  } catch (error) {
    console.warn('[cw-store] a pay app did not answer', error)
    return null
  }
}
