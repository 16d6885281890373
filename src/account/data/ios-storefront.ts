import { detectPlatformRuntime, getPlugin, isPluginAvailable } from '@/platform/bridge'
import { within } from '@/platform/within'

const STOREFRONT_LOOKUP_TIMEOUT_MS = 2000
const PLUGIN = 'NativeAppInfo'

/** The country of the App Store that the phone uses, as in "CHN"; null when it can't be told. */
export async function fetchIosStorefrontCountry(): Promise<string | null> {
  if (!isPluginAvailable(PLUGIN)) return null
  try {
    const asked = getPlugin<{ getStorefront(): Promise<unknown> }>(PLUGIN).getStorefront()
    const { countryCode } = Object(await within(asked, STOREFRONT_LOOKUP_TIMEOUT_MS, null)) as {
      countryCode?: unknown
    }
    return typeof countryCode === 'string' ? countryCode.trim().toUpperCase() || null : null
  } catch {
    return null
  }
}

let lookup: Promise<string | null> | null = null

/** Asked once for as long as the app stays in front. */
export function getStorefrontCountryOnce(): Promise<string | null> {
  const { nativeShell, platform } = detectPlatformRuntime()
  if (!nativeShell || platform !== 'ios') return Promise.resolve(null)
  lookup ??= fetchIosStorefrontCountry()
  return lookup
}

/** The user may choose another country while the app is away. */
export function invalidateStorefrontLookup(): void {
  lookup = null
}
