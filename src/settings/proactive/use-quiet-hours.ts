/*
 * Loads the quiet hours and saves each time picked for their start or end. The loaded object is
 * changed in place, so a choice shows before the server has it. Only one save runs at a time; it
 * compares at its end what it sent with what is shown, and goes again if they differ.
 */
import { reactive } from 'vue'
import {
  getUserProactiveMessageSettings,
  patchUserProactiveMessageSettings,
  type ProactiveMessageSettings,
  type QuietHours,
} from '@/core/profile/proactive-settings'
import { settingsErrorText } from '@/core/profile/settings-http'
import { useLoad } from '@/ui/loading/use-load'
import { showCwGlobalToast } from '@/ui/toast/global-toast'
import { pickNativeTime } from './pick-native-time'

const SAME_TIMES = '开始与结束时间不能相同'

/** The hours in which no character stirs. Every choice is saved at once. */
export function useQuietHours(onSaved: (saved: ProactiveMessageSettings) => void) {
  const stored = useLoad<QuietHours>(async () => {
    const { quietHours, suggestedQuietHours } = await getUserProactiveMessageSettings()
    // A reactive copy, as pick writes into it.
    return reactive({ ...(quietHours ?? suggestedQuietHours) })
  })
  let isSaving = false

  async function pick(side: keyof QuietHours): Promise<void> {
    const hours = stored.data.value
    if (!hours) return
    const picked = await pickNativeTime(hours[side])
    if (!picked.ok) {
      // A cancelled or malformed pick passes without a message.
      if (picked.reason === 'unsupported') showCwGlobalToast('请在 App 内设置')
      return
    }
    hours[side] = picked.value
    await save(hours)
  }

  async function save(hours: QuietHours): Promise<void> {
    if (hours.start === hours.end) return showCwGlobalToast(SAME_TIMES)
    // The save under way will find this change when it ends, so nothing is lost by leaving.
    if (isSaving) return
    isSaving = true
    // Copied because hours may change while the request runs; the comparison below needs the
    // values as sent.
    const sent = { ...hours }
    try {
      // Saving a time also switches quiet hours on.
      onSaved(await patchUserProactiveMessageSettings({ quietHoursEnabled: true, quietHours: sent }))
    } catch (error) {
      showCwGlobalToast(settingsErrorText(error))
    } finally {
      isSaving = false
    }
    // A time chosen meanwhile is shown already, so it must not stay behind.
    if (hours.start !== sent.start || hours.end !== sent.end) await save(hours)
  }

  return { stored, pick }
}
