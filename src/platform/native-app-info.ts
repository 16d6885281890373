/*
 * Learns which native app surrounds the page and publishes its version as read-only Vue refs. A
 * load asks the plugin, falls back to what the page has injected, and ends in remember(), which
 * updates lastKnown and the version ref together. The gate refresh also sets the minimum flag,
 * while the plain refresh lets overlapping callers share one load. The waiting functions come from
 * a separate cache that holds its own version.
 */
import { readonly, ref } from 'vue'
import { detectPlatformRuntime, getPlugin } from './bridge'
import { reportNativeAppInfoFailure } from './client-diagnostics'
import { readInjectedAppInfo, type NativeAppInfo } from './injected-app-info'
import { createNativeVersionCache } from './native-version-cache'
import { isVersionAtLeast, nativeVersionAtLeast } from './version-compare'

interface NativeAppInfoPlugin {
  getInfo(): Promise<Partial<Record<keyof NativeAppInfo, unknown>>>
}

export const NATIVE_VERSION_MIN_BASE = [1, 10, 0]
export const UNIFIED_ARCHIVE_MIN_VERSION = [1, 10, 7]

export const WEB_APP_INFO: NativeAppInfo = {
  platform: 'web',
  nativeAppVersion: '',
  nativeAppBuildNumber: '',
  bundleIdentifier: '',
}

let lastKnown: NativeAppInfo | null = null

/** Asks the phone anew each time; fails when neither it nor the page can tell. */
export async function loadNativeAppInfo(): Promise<NativeAppInfo> {
  if (!detectPlatformRuntime().nativeShell) return remember(readInjectedAppInfo() ?? WEB_APP_INFO)
  const startedAt = Date.now()
  const fallBack = (kind: 'bridge_error' | 'empty_version', error?: unknown) => {
    const injected = readInjectedAppInfo()
    // Read before remember() replaces it, so the report carries what was known until now.
    reportNativeAppInfoFailure({ kind, error, injected, previous: lastKnown, startedAt })
    return injected
  }
  let answer: NativeAppInfo
  try {
    answer = appInfoFrom(await getPlugin<NativeAppInfoPlugin>('NativeAppInfo').getInfo())
  } catch (error) {
    const injected = fallBack('bridge_error', error)
    if (!injected) throw error
    return remember(injected)
  }
  // A blank version is reported but doesn't fail the load: with nothing injected, the answer is
  // kept for its other fields.
  return remember(answer.nativeAppVersion.trim() ? answer : (fallBack('empty_version') ?? answer))
}

/** The best that is known without asking. */
export function currentNativeAppInfo(): NativeAppInfo | null {
  // A remembered answer with a blank version gives way to the injected one. Null means a native
  // shell in which nothing has been learned yet.
  if (lastKnown?.nativeAppVersion.trim()) return lastKnown
  return readInjectedAppInfo() ?? (detectPlatformRuntime().nativeShell ? lastKnown : WEB_APP_INFO)
}

/**
 * Runs while the module loads, so lastKnown has to be declared above; reading it earlier would
 * throw.
 */
const version = ref(currentNativeAppInfo()?.nativeAppVersion.trim() ?? '')
const meetsMinimum = ref<boolean | null>(null)

/** '' until it is known. */
export const nativeAppVersion = readonly(version)
/** Whether the phone app can do what the shop needs; null until it is known. */
export const nativeAppVersionMeetsMinimum = readonly(meetsMinimum)

/**
 * The second try follows the first at once. The last resort bypasses remember(), so two failures
 * leave lastKnown and the version ref as they were.
 */
export async function refreshNativeVersionGate(): Promise<string> {
  const info = await loadNativeAppInfo()
    .catch(loadNativeAppInfo)
    .catch(() => WEB_APP_INFO)
  meetsMinimum.value = isVersionAtLeast(info.nativeAppVersion, NATIVE_VERSION_MIN_BASE)
  return info.nativeAppVersion
}

let refreshing: Promise<string> | null = null

export function refreshNativeAppVersion(): Promise<string> {
  refreshing ??= loadNativeAppInfo()
    .catch(() => undefined) // the version known before stays
    .then(() => {
      // Cleared after success and failure alike, so that the next call asks the phone again.
      refreshing = null
      return version.value
    })
  return refreshing
}

/** From this version on the phone app has one way to create characters. */
export function isUnifiedArchiveNativeVersion(): boolean {
  return nativeVersionAtLeast(version.value, UNIFIED_ARCHIVE_MIN_VERSION)
}

export const {
  setKnownNativeAppVersion,
  startNativeAppVersionLookup,
  waitForNativeAppVersion,
  knownNativeAppVersion,
  isNativeAppVersionLookupSettled,
} = createNativeVersionCache()

function remember(info: NativeAppInfo): NativeAppInfo {
  lastKnown = info
  // A blank version never erases a known one: after '1.10.7', an answer with '' changes lastKnown,
  // but the ref stays at '1.10.7'.
  version.value = info.nativeAppVersion.trim() || version.value
  return info
}

/**
 * Anything but a string becomes '', so a build number sent as the number 42 is dropped. A null
 * answer gives 'web' and blanks, even inside the shell.
 */
function appInfoFrom(answer: Partial<Record<keyof NativeAppInfo, unknown>> | null): NativeAppInfo {
  const text = (value: unknown) => (typeof value === 'string' ? value : '')
  const platform = answer?.platform
  return {
    platform: platform === 'ios' || platform === 'android' ? platform : 'web',
    nativeAppVersion: text(answer?.nativeAppVersion),
    nativeAppBuildNumber: text(answer?.nativeAppBuildNumber),
    bundleIdentifier: text(answer?.bundleIdentifier),
  }
}
