/*
 * Holds a reactive copy of the push settings, which starts from the client defaults, is filled by
 * `load` and changed one switch at a time by `set`. Both share the counter `latest`: what `load`
 * brings counts only while no newer load or change has begun.
 */
import { reactive } from 'vue'
import {
  defaultPushSettingsClient,
  fetchPushSettings,
  updatePushSettings,
  type PushSettings,
} from '@/core/engagement/push-settings-api'
import { detectPlatformRuntime } from '@/platform/bridge'
import { showCwGlobalToast } from '@/ui/toast/global-toast'

type Switch = 'showNativePushDetail' | 'iosPushSoundEnabled'

const SAVE_FAILED: Record<Switch, string> = {
  showNativePushDetail: '通知详情设置保存失败，请稍后再试',
  iosPushSoundEnabled: '通知提示音设置保存失败，请稍后再试',
}

/** How notifications look and sound; kept by the server for all of the user's phones. */
export function usePushPreferences() {
  // A copy, since `reactive` writes through to the object it wraps, and the shared defaults must
  // stay as they are.
  const preferences = reactive<PushSettings>({ ...defaultPushSettingsClient })
  let latest = 0

  async function load(): Promise<void> {
    // Outside the native shell nothing is fetched, and the defaults stay.
    if (!detectPlatformRuntime().nativeShell) return
    const request = ++latest
    try {
      const loaded = await fetchPushSettings()
      if (request === latest) Object.assign(preferences, loaded)
    } catch {
      if (request === latest) showCwGlobalToast('通知设置读取失败，请稍后再试')
    }
  }

  async function set(key: Switch, value: boolean): Promise<void> {
    const before = preferences[key]
    if (value === before) return
    // What the user just chose isn't overwritten by a load on its way.
    latest += 1
    // Shown at once, before the server has answered; a failed save puts `before` back.
    preferences[key] = value
    try {
      const saved = await updatePushSettings({ [key]: value })
      preferences[key] = saved[key]
      // The answer to the sound switch also carries the id of the sound, so both are taken over
      // together.
      if (key === 'iosPushSoundEnabled') preferences.iosPushSoundId = saved.iosPushSoundId
    } catch {
      preferences[key] = before
      showCwGlobalToast(SAVE_FAILED[key])
    }
  }

  return { preferences, load, set }
}
