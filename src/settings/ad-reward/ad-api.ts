/*
 * Holds the ad feature's requests to the server and the phone facts they carry. Posts go through
 * postAd, and reportAd wraps it for reports that may get lost without harm. loadAdEntrySummary
 * chains the rest: given a platform and an access token, it fetches the configuration for the
 * version code and picks two texts out of it.
 */
import { getAccessToken } from '@/core/session/access'
import { detectPlatformRuntime } from '@/platform/bridge'
import { callApi, type ApiAnswer, type ApiCall } from '@/platform/call-api'
import { loadNativeAppInfo } from '@/platform/native-app-info'
import { fieldsOf, textOf } from '@/platform/read-values'

const MAX_VERSION_CODE = 2_000_000_000

export type AdPlatform = 'android' | 'ios'

export function adPlatform(): AdPlatform | null {
  const { platform } = detectPlatformRuntime()
  return platform === 'web' ? null : platform
}

/**
 * Method and body are spread last, so the options can add a signal or `keepalive` but can't
 * replace either.
 */
export const postAd = (path: string, body: object, options: ApiCall = {}): Promise<ApiAnswer> =>
  callApi(path, { ...options, method: 'POST', body })

/** Tells the server something that changes nothing for the user, also when the page goes away. */
export async function reportAd(path: string, body: object): Promise<void> {
  await postAd(path, body, { keepalive: true }).catch((error: unknown) =>
    console.debug('[cw-ads] report lost', path, error),
  )
}

/**
 * Throws on an answer that isn't ok, unlike reportAd, so callers must catch.
 */
export async function fetchAdConfig(platform: AdPlatform, versionCode: number): Promise<unknown> {
  const { ok, status, json } = await callApi('/v1/ad/config', { query: { platform, versionCode } })
  if (!ok) throw new Error(`ad_config_http_${status}`)
  return json
}

/**
 * Gives 0 for a build number that can't be loaded, is no whole number, is negative or exceeds the
 * limit; '19' gives 19.
 */
export async function adVersionCode(): Promise<number> {
  const info = await loadNativeAppInfo().catch(() => null)
  const code = Number(info?.nativeAppBuildNumber || NaN)
  return Number.isInteger(code) && code >= 0 && code <= MAX_VERSION_CODE ? code : 0
}

export interface AdEntrySummary {
  lead: string
  remain: string
}

/** The words beside the entry; empty when there is nothing to say. */
export async function loadAdEntrySummary(): Promise<AdEntrySummary> {
  const platform = adPlatform()
  const nothing = { lead: '', remain: '' }
  if (!platform || !getAccessToken()) return nothing
  try {
    const config = await fetchAdConfig(platform, await adVersionCode())
    const { lead, remain } = fieldsOf(fieldsOf(config).summary)
    return { lead: textOf(lead), remain: textOf(remain) }
  } catch {
    return nothing
  }
}
