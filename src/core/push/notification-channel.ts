import { detectPlatformRuntime } from '@/platform/bridge'
import { isWebPushSupported } from './web-push'

/** How this page can be reached while it is closed. */
export type NotificationChannelKind =
  'ios-native' | 'android-native' | 'ios-web-needs-pwa' | 'web-push' | 'unsupported'

export function detectNotificationChannelKind(): NotificationChannelKind {
  const { nativeShell, platform } = detectPlatformRuntime()
  if (nativeShell && platform !== 'web') return `${platform}-native`
  if (/ipad|iphone|ipod/i.test(navigator.userAgent) && !isStandalone()) return 'ios-web-needs-pwa'
  return isWebPushSupported() ? 'web-push' : 'unsupported'
}

/** Opened from the phone's home screen, not from a browser. */
function isStandalone(): boolean {
  return matchMedia('(display-mode: standalone)').matches || Object(navigator).standalone === true
}

/** The phone app offers more settings than a page. */
export function isNativePushShell(): boolean {
  return detectPlatformRuntime().nativeShell
}

export function isAndroidNativePushShell(): boolean {
  return detectNotificationChannelKind() === 'android-native'
}
