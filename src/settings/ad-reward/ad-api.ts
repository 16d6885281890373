import { getAccessToken } from '@/core/session/access'
import { apiUrl } from '@/platform/api-origin'
import { detectPlatformRuntime } from '@/platform/bridge'
import { loadNativeAppInfo } from '@/platform/native-app-info'

const MAX_VERSION_CODE = 2_000_000_000

export type AdPlatform = 'android' | 'ios'

export function adPlatform(): AdPlatform | null {
  const { platform } = detectPlatformRuntime()
  return platform === 'web' ? null : platform
}

export function adRequest(path: string, options: RequestInit = {}): Promise<Response> {
  const headers: Record<string, string> = { Authorization: `Bearer ${getAccessToken()}` }
  if (options.body) headers['Content-Type'] = 'application/json'
  return fetch(apiUrl(path), { ...options, headers })
}

export const postAd = (path: string, body: object, options: RequestInit = {}): Promise<Response> =>
  adRequest(path, { ...options, method: 'POST', body: JSON.stringify(body) })

/** Tells the server something that changes nothing for the user, also when the page goes away. */
export async function reportAd(path: string, body: object): Promise<void> {
  await postAd(path, body, { keepalive: true }).catch((error: unknown) =>
    console.debug('[cw-ads] report lost', path, error),
  )
}

export async function fetchAdConfig(platform: AdPlatform, versionCode: number): Promise<unknown> {
  const response = await adRequest(`/v1/ad/config?platform=${platform}&versionCode=${versionCode}`)
  if (!response.ok) throw new Error(`ad_config_http_${response.status}`)
  return response.json()
}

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
    const { summary } = Object(config) as { summary?: unknown }
    const { lead, remain } = Object(summary) as Record<string, unknown>
    const text = (value: unknown) => (typeof value === 'string' ? value : '')
    return { lead: text(lead), remain: text(remain) }
  } catch {
    return nothing
  }
}
