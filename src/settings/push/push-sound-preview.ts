/*
 * Plays and stops a notification sound through the native plugin. Elsewhere both calls finish
 * without doing anything, so callers needn't check the platform; an error from the plugin does
 * reach them.
 */
import { detectPlatformRuntime, getPlugin } from '@/platform/bridge'

interface PushNotificationSoundPlugin {
  play(options: { soundId: string }): Promise<unknown>
  stop(): Promise<unknown>
}

/** Only the iPhone app brings sounds of its own. */
function sounds(): PushNotificationSoundPlugin | null {
  const { nativeShell, platform } = detectPlatformRuntime()
  return nativeShell && platform === 'ios' ? getPlugin('PushNotificationSound') : null
}

export async function previewPushSound(soundId: string): Promise<void> {
  await sounds()?.play({ soundId })
}

export async function stopPushSoundPreview(): Promise<void> {
  await sounds()?.stop()
}
