/*
 * Passes the page's colour scheme to the `NativeDisplayMode` plugin of the native shell. The
 * plugin is looked up at each call, and without it the calls end quietly. Both exported actions go
 * through `ignoringFailure`, so a caller can await them without handling a rejection.
 */
import { detectPlatformRuntime, getPlugin, isPluginAvailable } from '@/platform/bridge'
import type { ColorSchemePreference, EffectiveColorScheme } from './color-scheme-preference'

export interface NativeDisplayModeRequest {
  preference: ColorSchemePreference
  effective: EffectiveColorScheme
  backgroundColor: string
  userId?: string | null
  persist?: boolean
}

export interface NativeDisplayModePlugin {
  apply(request: NativeDisplayModeRequest): Promise<unknown>
  clearCache(): Promise<unknown>
  navigationBarFollowsPage(options: { watchTopClear?: boolean }): Promise<unknown>
}

/** The phone's own side of the colour scheme, when it has one. */
export function nativeDisplayMode(): NativeDisplayModePlugin | null {
  const present = detectPlatformRuntime().nativeShell && isPluginAvailable('NativeDisplayMode')
  return present ? getPlugin<NativeDisplayModePlugin>('NativeDisplayMode') : null
}

export async function applyNativeDisplayMode(request: NativeDisplayModeRequest): Promise<void> {
  const { userId, persist = true, ...scheme } = request
  // `persist` is true unless the caller says otherwise. A null or empty `userId` is left out
  // altogether, so the plugin gets no such key.
  await ignoringFailure(nativeDisplayMode()?.apply({ ...scheme, persist, ...(userId && { userId }) }))
}

export async function clearNativeDisplayModeCache(): Promise<void> {
  await ignoringFailure(nativeDisplayMode()?.clearCache())
}

/** The page shows its scheme whatever the phone around it does. */
export async function ignoringFailure(call: Promise<unknown> | undefined): Promise<void> {
  // With no plugin `call` is undefined and this resolves at once; a rejection is logged and then
  // counts as done.
  await call?.catch((error: unknown) => console.debug('[cw-display] the phone refused', error))
}
