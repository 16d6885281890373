import { detectPlatformRuntime } from '@/platform/bridge'

/** Drawing them takes Android's web view too long. */
export function canDrawShadows(): boolean {
  const { nativeShell, platform } = detectPlatformRuntime()
  return !(nativeShell && platform === 'android')
}
