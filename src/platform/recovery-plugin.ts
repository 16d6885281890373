import { detectPlatformRuntime, getPlugin, isPluginAvailable } from './bridge'

export interface StartupRecoveryPlugin {
  notifyMilestone(milestone: { name: string; payload: Record<string, unknown> }): Promise<unknown>
  getDeviceSnapshot(): Promise<unknown>
  consumeSafeStart(): Promise<{ safeStart?: unknown } | null>
  /** Hands out each event once. */
  consumePendingEvents(): Promise<{ events?: unknown } | null>
  /** Android: the page runs as an older copy, on a phone that can't do better. */
  isLegacyWwwEnabled(): Promise<{ enabled?: unknown } | null>
}

/** The phone's watch over the page's start; null in a browser and in phones without it. */
export function recoveryPlugin(): { platform: 'ios' | 'android'; plugin: StartupRecoveryPlugin } | null {
  const { nativeShell, platform } = detectPlatformRuntime()
  if (!nativeShell || platform === 'web' || !isPluginAvailable('StartupRecovery')) return null
  return { platform, plugin: getPlugin<StartupRecoveryPlugin>('StartupRecovery') }
}
