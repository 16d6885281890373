/*
 * Fetches the Android payment settings and fills whatever comes back into a complete
 * AndroidPayMode. Missing or malformed fields get fixed defaults: switches off, minimum versions
 * 0, and the guide in place of H5. A failed request still rejects, since only the content of an
 * answer is normalized.
 */
import { isDictionary } from '@/platform/read-values'
import { batteryStoreFetch } from './battery-store-http'

/** How the server lets people pay outside the App Store. */
export interface AndroidPayMode {
  androidPayMode: 'wechat_h5' | 'wechat_oa_guide'
  androidAlipayAppPayEnabled: boolean
  androidAlipayAppPayMinVersionCode: number
  androidWechatAppPayEnabled: boolean
  androidWechatAppPayMinVersionCode: number
  updatedAt: unknown
}

export async function getAndroidPayMode(androidVersionCode?: number | null): Promise<AndroidPayMode> {
  // A version that is null, negative, zero or not finite is left out of the query.
  const isKnown = Number.isFinite(androidVersionCode) && androidVersionCode! > 0
  const query = isKnown ? `?androidVersionCode=${Math.trunc(androidVersionCode!)}` : ''
  const path = `/v1/battery-store/android-pay-mode${query}`
  return normalizePayMode((await batteryStoreFetch<{ config?: unknown } | undefined>(path))?.config)
}

export function normalizePayMode(value: unknown): AndroidPayMode {
  const config = isDictionary(value) ? value : {}
  // A text such as '300.9' ends as 300, and a missing or negative value as 0, a minimum with which
  // isWechatAppPayEnabled stays false.
  const wechatMinimum = Number(config.androidWechatAppPayMinVersionCode)
  return {
    androidPayMode: config.androidPayMode === 'wechat_h5' ? 'wechat_h5' : 'wechat_oa_guide',
    androidAlipayAppPayEnabled: config.androidAlipayAppPayEnabled === true,
    androidAlipayAppPayMinVersionCode: Number(config.androidAlipayAppPayMinVersionCode) || 0,
    androidWechatAppPayEnabled: config.androidWechatAppPayEnabled === true,
    androidWechatAppPayMinVersionCode:
      Number.isFinite(wechatMinimum) && wechatMinimum > 0 ? Math.trunc(wechatMinimum) : 0,
    updatedAt: config.updatedAt ?? null,
  }
}
