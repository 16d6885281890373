import { isAndroidNativeRuntime } from '@/platform/back-button'
import { detectPlatformRuntime } from '@/platform/bridge'

/** Web views up to this version lose the caret of a text field. */
const LAST_VERSION = 83

export function isLegacyAndroidWebView(userAgent = navigator.userAgent): boolean {
  const version = Number(/Chrome\/(\d+)/.exec(userAgent)?.[1])
  return isAndroidNativeRuntime(detectPlatformRuntime()) && version >= 1 && version <= LAST_VERSION
}
