import { trimmedText } from '@/platform/read-values'

/** What the phone app says of itself. */
export interface NativeAppInfo {
  platform: 'ios' | 'android' | 'web'
  /** Two to four numbers with dots between them; '' when the phone reports none. */
  nativeAppVersion: string
  nativeAppBuildNumber: string
  bundleIdentifier: string
}

const VERSION = /^\d+(\.\d+){1,3}$/
const BUILD_NUMBER = /^\d*$/
const BUNDLE_ID = /^[\w.-]{0,180}$/

/** The info that the phone put on the page before the app loaded; null unless every field is in order. */
export function readInjectedAppInfo(): NativeAppInfo | null {
  const stamp: unknown = Reflect.get(globalThis, '__VELMORA_NATIVE_APP_INFO__')
  if (typeof stamp !== 'object' || stamp === null) return null
  const { platform, ...texts } = stamp as Record<string, unknown>
  const nativeAppVersion = trimmedText(texts.nativeAppVersion)
  const nativeAppBuildNumber = trimmedText(texts.nativeAppBuildNumber)
  const bundleIdentifier = trimmedText(texts.bundleIdentifier)
  const valid =
    VERSION.test(nativeAppVersion) &&
    BUILD_NUMBER.test(nativeAppBuildNumber) &&
    BUNDLE_ID.test(bundleIdentifier)
  if (!valid || (platform !== 'ios' && platform !== 'android')) return null
  return { platform, nativeAppVersion, nativeAppBuildNumber, bundleIdentifier }
}
