import { detectPlatformRuntime } from '@/platform/bridge'
import { loadNativeAppInfo } from '@/platform/native-app-info'

type CatalogHeaders = Partial<Record<'x-personality-catalog' | 'x-native-app-version', string>>

const OVERRIDE_KEY = 'cw.debug.personality_catalog'
const DEBUG_UNLOCKED_KEY = 'cw_debug_fab_unlocked_v1'

const override = readOverride()

/** Older phone apps can't show every personality, so the server wants to know who asks. */
export async function personalityCatalogHeaders(): Promise<CatalogHeaders & Record<string, string>> {
  if (override === 'legacy') return {}
  if (override === 'full' || !detectPlatformRuntime().nativeShell) return { 'x-personality-catalog': 'full' }
  const version = await loadNativeAppInfo().then(
    ({ nativeAppVersion }) => nativeAppVersion.trim(),
    () => '',
  )
  return version ? { 'x-native-app-version': version } : {}
}

/** For developers who have unlocked their tools in a build that has them. */
function readOverride(): string | null {
  if (import.meta.env.VITE_DEBUG_TOOLS !== '1') return null
  try {
    return localStorage.getItem(DEBUG_UNLOCKED_KEY) === '1' ? localStorage.getItem(OVERRIDE_KEY) : null
  } catch {
    return null // a page without storage has nothing to override
  }
}
