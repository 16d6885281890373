/*
 * Hands the icon's number to the native shell, and does nothing outside the shell or without the
 * plugin.
 */
import { detectPlatformRuntime, getPlugin, isPluginAvailable } from '@/platform/bridge'

interface NativeAppBadgePlugin {
  setBadgeCount(options: { count: number }): Promise<unknown>
}

const MOST = 99_999

/** The number on the app's icon among the phone's other apps. */
export function setNativeAppBadgeCount(count: number): void {
  if (!detectPlatformRuntime().nativeShell || !isPluginAvailable('NativeAppBadge')) return
  // The plugin gets a whole number from 0 to 99,999: 12.8 becomes 12, -1 becomes 0, and NaN or
  // Infinity becomes 0, not the maximum.
  const whole = Number.isFinite(count) ? Math.min(MOST, Math.max(0, Math.trunc(count))) : 0
  getPlugin<NativeAppBadgePlugin>('NativeAppBadge')
    .setBadgeCount({ count: whole })
    .catch((error: unknown) => console.warn('[native-app-badge] setBadgeCount failed', error))
}
