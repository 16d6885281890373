import { reactive } from 'vue'
import {
  getUserProactiveMessageSettings,
  patchUserProactiveMessageSettings,
  type ProactiveMessageSettings,
  type QuietHours,
} from '@/core/profile/proactive-settings'
import { settingsErrorText } from '@/core/profile/settings-http'
import { showCwGlobalToast } from '@/ui/toast/global-toast'
import { pickNativeTime } from './pick-native-time'

const SAME_TIMES = '开始与结束时间不能相同'

/** The hours in which no character stirs. Every choice is saved at once. */
export function useQuietHours(onSaved: (saved: ProactiveMessageSettings) => void) {
  const hours = reactive<QuietHours>({ start: '23:00', end: '06:00' })
  let hasChosen = false
  let isSaving = false

  async function load(): Promise<void> {
    try {
      const { quietHours, suggestedQuietHours } = await getUserProactiveMessageSettings()
      if (!hasChosen) Object.assign(hours, quietHours ?? suggestedQuietHours)
    } catch (error) {
      showCwGlobalToast(settingsErrorText(error))
    }
  }
  void load()

  async function pick(side: keyof QuietHours): Promise<void> {
    const picked = await pickNativeTime(hours[side])
    if (!picked.ok) {
      if (picked.reason === 'unsupported') showCwGlobalToast('请在 App 内设置')
      return
    }
    hasChosen = true
    hours[side] = picked.value
    await save()
  }

  async function save(): Promise<void> {
    if (hours.start === hours.end) return showCwGlobalToast(SAME_TIMES)
    if (isSaving) return
    isSaving = true
    const sent = { ...hours }
    try {
      onSaved(await patchUserProactiveMessageSettings({ quietHoursEnabled: true, quietHours: sent }))
    } catch (error) {
      showCwGlobalToast(settingsErrorText(error))
    } finally {
      isSaving = false
    }
    // A time chosen meanwhile is shown already, so it must not stay behind.
    if (hours.start !== sent.start || hours.end !== sent.end) await save()
  }

  return { hours, pick }
}
