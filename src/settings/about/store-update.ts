/*
 * Decides where a phone gets a newer app, in two steps. storeUpdateEntryFor turns platform, brand
 * and versions into a kind and a title to show; later resolveStoreUpdateAction turns that kind and
 * a brand into the address to open. An entry can be had at once from the user agent, or more
 * exactly by asking the native shell and the server. A failed lookup leads to a plainer title or
 * the website rather than to an error.
 */
import { detectPlatformRuntime } from '@/platform/bridge'
import { callApi } from '@/platform/call-api'
import { manufacturerFromSnapshot } from '@/platform/manufacturer-header'
import { loadNativeAppInfo } from '@/platform/native-app-info'
import {
  appStoreAppUrl,
  appStoreWebUrl,
  BRAND_ANDROID_APPLICATION_ID,
  BRAND_WEBSITE_URL,
} from '@/platform/operator-info'
import { trimmedText } from '@/platform/read-values'
import { getCachedDeviceSnapshot } from '@/platform/startup-recovery'

/**
 * Carries neither address nor brand, so the brand has to be supplied again when the entry is
 * resolved to an action.
 */
export interface StoreUpdateEntry {
  kind: 'site' | 'app_store' | 'android_store'
  title: string
}

export type StoreUpdateAction =
  | { action: 'ios_store'; httpsUrl: string; itmsUrl: string }
  | { action: 'android_scheme'; url: string }
  | { action: 'official_site'; url: string }

/**
 * The address must come without a query of its own, because `?id=` is appended as it is.
 */
const market = (address: string): string => `${address}?id=${BRAND_ANDROID_APPLICATION_ID}`

/** The app shops of the phones' makers. */
const ANDROID_MARKET_URLS: Readonly<Record<string, string>> = {
  huawei: market('appmarket://details'),
  honor: market('appmarket://details'),
  xiaomi: market('mimarket://details'),
  oppo: market('oppomarket://details'),
  oneplus: market('oppomarket://details'),
  vivo: market('vivomarket://details'),
  meizu: market('mstore://details'),
}

/** The first that fits; a maker's brands share its shop. */
const BRANDS: readonly [brand: string, names: RegExp][] = [
  ['honor', /honor/],
  ['huawei', /huawei|harmony/],
  ['xiaomi', /xiaomi|redmi|poco|blackshark|miui/],
  ['vivo', /vivo|iqoo|bbk/],
  ['oppo', /oppo|realme/],
  ['oneplus', /oneplus|one plus/],
  ['meizu', /meizu|mblu/],
]

/**
 * The patterns are all lowercase, so the text is lowercased first. Where several fit, the order of
 * BRANDS decides. Each brand named there needs a key in ANDROID_MARKET_URLS too, or its phones end
 * up at the website.
 */
export function androidMarketBrandOf(text: string): string | null {
  const words = text.toLowerCase()
  return BRANDS.find(([, names]) => names.test(words))?.[0] ?? null
}

/**
 * Outside a native Android shell the user agent is the only source. Inside it the maker's name
 * from the device snapshot wins, and the user agent's brand fills in when that name fits none.
 */
export async function detectAndroidMarketBrand(): Promise<string | null> {
  const { nativeShell, platform } = detectPlatformRuntime()
  const ofUserAgent = androidMarketBrandOf(navigator.userAgent)
  if (!nativeShell || platform !== 'android') return ofUserAgent
  const snapshot = await getCachedDeviceSnapshot().catch(() => ({}))
  return androidMarketBrandOf(manufacturerFromSnapshot(snapshot)) ?? ofUserAgent
}

/**
 * Accepts one to four groups of digits with spaces around them. A suffix such as '-beta' makes the
 * whole version unreadable instead of being cut off.
 */
function parseDottedVersion(version: string): number[] | null {
  return /^\d+(\.\d+){0,3}$/.test(version.trim()) ? version.trim().split('.').map(Number) : null
}

/** -1, 0 or 1; null when either can't be read. */
export function compareDottedVersions(a: string, b: string): number | null {
  const [left, right] = [parseDottedVersion(a), parseDottedVersion(b)]
  if (!left || !right) return null
  // Missing parts count as 0, so '1.11' equals '1.11.0'. For '1.10.0' against '1.11.0' the first
  // difference is at index 1, and the sign of 10 - 11 gives -1.
  const at = [0, 1, 2, 3].find((index) => (left[index] ?? 0) !== (right[index] ?? 0))
  // Index 0 is a valid find, as with '2.0' against '1.11.0', hence the comparison with undefined
  // and not a truthiness test.
  return at === undefined ? 0 : Math.sign((left[at] ?? 0) - (right[at] ?? 0))
}

interface KnownOfPhone {
  platform: 'ios' | 'android' | 'web'
  brand?: string | null
  nativeVersion?: string
  storeVersion?: string
}

/** Where this phone gets a newer app. */
export function storeUpdateEntryFor({
  platform,
  brand,
  nativeVersion = '',
  storeVersion = '',
}: KnownOfPhone): StoreUpdateEntry {
  if (platform === 'ios') {
    // An unreadable version compares as null, not -1, so the update wording appears only when both
    // versions are known and the installed one is lower.
    const isOlder = compareDottedVersions(nativeVersion, storeVersion) === -1
    return { kind: 'app_store', title: isOlder ? '去应用商店更新' : '前往应用商店' }
  }
  if (platform === 'android' && brand) return { kind: 'android_store', title: '前往应用商店' }
  return { kind: 'site', title: '访问官网' }
}

/**
 * A browser counts as 'web' even on an Android phone, so it is sent to the website and not to a
 * maker's shop.
 */
const updatePlatform = () => {
  const { nativeShell, platform } = detectPlatformRuntime()
  return nativeShell ? platform : 'web'
}

/** What can be said at once; the phone is asked for the rest. */
export const firstStoreUpdateEntry = (): StoreUpdateEntry =>
  storeUpdateEntryFor({ platform: updatePlatform(), brand: androidMarketBrandOf(navigator.userAgent) })

export async function findStoreUpdateEntry(): Promise<StoreUpdateEntry> {
  const platform = updatePlatform()
  if (platform === 'android')
    return storeUpdateEntryFor({ platform, brand: await detectAndroidMarketBrand() })
  if (platform === 'web') return firstStoreUpdateEntry()
  // Only iOS needs versions, so the two lookups wait until the other platforms have returned. They
  // run side by side, and a failed one gives empty text, which leaves the neutral title.
  const [nativeVersion, storeVersion] = await Promise.all([
    loadNativeAppInfo().then(
      (info) => info.nativeAppVersion.trim(),
      () => '',
    ),
    fetchStoreVersion(),
  ])
  return storeUpdateEntryFor({ platform, nativeVersion, storeVersion })
}

async function fetchStoreVersion(): Promise<string> {
  try {
    const { ok, fields } = await callApi('/v1/app-store-metadata', { token: null })
    return ok ? trimmedText(fields.storeVersion) : ''
  } catch {
    return ''
  }
}

/**
 * A brand that is null or has no shop address ends at the website, even for the kind
 * 'android_store'. This can happen because the brand is detected afresh after the entry was made.
 */
export function resolveStoreUpdateAction(
  kind: StoreUpdateEntry['kind'],
  brand: string | null,
): StoreUpdateAction {
  const marketUrl = brand && ANDROID_MARKET_URLS[brand]
  if (kind === 'app_store') {
    return { action: 'ios_store', httpsUrl: appStoreWebUrl(), itmsUrl: appStoreAppUrl() }
  }
  if (kind === 'android_store' && marketUrl) return { action: 'android_scheme', url: marketUrl }
  return { action: 'official_site', url: BRAND_WEBSITE_URL }
}
