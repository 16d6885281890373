/*
 * Keeps the switches for unasked messages and the quiet hours in step with the server. A switch
 * moves at once, is sent, and moves back if the request fails. busy holds the fields on their way,
 * which blocks a second change of the same field and keeps an answer to one switch from
 * overwriting another that is still being saved.
 */
import { reactive, readonly, ref } from 'vue'
import {
  getUserProactiveMessageSettings,
  normalizeProactiveMessageSettings,
  patchUserProactiveMessageSettings,
  type ProactiveMessageSettings,
} from '@/core/profile/proactive-settings'
import { settingsErrorText } from '@/core/profile/settings-http'
import { useDialog } from '@/ui/dialog/use-dialog'
import { showCwGlobalToast } from '@/ui/toast/global-toast'

/**
 * A change to one of these takes over the server's values for all of them, as the answer may
 * differ in the others too.
 */
const CHANNELS = [
  'globalEnabled',
  'friendcircleGlobalEnabled',
  'voiceGlobalEnabled',
  'letterGlobalEnabled',
  'jianmianGlobalEnabled',
] as const
const QUIET_FIELDS = ['quietHoursEnabled', 'quietHours', 'suggestedQuietHours'] as const

type Channel = (typeof CHANNELS)[number]
export type ProactiveSwitch = Channel | 'momentAutoRefreshEnabled' | 'autoMemoryEnabled'

const isChannel = (field: string): field is Channel => CHANNELS.some((channel) => channel === field)

/** What the characters do unasked, for all of them together. */
export function useProactiveSettings() {
  const { confirm, confirmDanger } = useDialog()
  // Normalizing null gives a full set of defaults, so there are values to show before load has
  // run.
  const settings = reactive(normalizeProactiveMessageSettings(null))
  const isLoading = ref(false)
  const failure = ref('')
  const busy = reactive(new Set<keyof ProactiveMessageSettings>())

  async function load(): Promise<void> {
    isLoading.value = true
    failure.value = ''
    try {
      Object.assign(settings, await getUserProactiveMessageSettings())
    } catch (error) {
      failure.value = settingsErrorText(error)
    } finally {
      isLoading.value = false
    }
  }

  /** Takes what the server says, except of switches that are still on their way there. */
  function take(saved: ProactiveMessageSettings, fields: readonly (keyof ProactiveMessageSettings)[]): void {
    // With letters still being saved, an answer about voice calls leaves the letter switch alone.
    // The field just saved is no longer busy here, because attempt removes it before returning.
    const settled = fields.filter((field) => !busy.has(field))
    Object.assign(settings, Object.fromEntries(settled.map((field) => [field, saved[field]])))
  }

  // Returns null after a failure that it has already reported, so callers just stop.
  async function attempt(
    field: ProactiveSwitch | 'quietHoursEnabled',
    on: boolean,
    changes: Partial<ProactiveMessageSettings>,
  ): Promise<ProactiveMessageSettings | null> {
    busy.add(field)
    settings[field] = on
    try {
      return await patchUserProactiveMessageSettings(changes)
    } catch (error) {
      // The negation restores the old value, since both callers go on only when the field differs
      // from `on`.
      settings[field] = !on
      showCwGlobalToast(settingsErrorText(error))
      return null
    } finally {
      busy.delete(field)
    }
  }

  /** `name` says in the question what is switched for everybody. */
  async function change(field: ProactiveSwitch, on: boolean, name: string): Promise<void> {
    const isIdle = () => settings[field] !== on && !busy.has(field)
    if (!isIdle()) return
    const isAgreed = on
      ? await confirm({ title: '确认开启', message: `将打开所有角色的${name}`, confirmText: '确认' })
      : await confirmDanger({ title: '确认关闭', message: `将关闭所有角色的${name}`, confirmText: '确认' })
    // Asked again because the switch may have changed, or begun saving, while the dialog was open.
    if (!isAgreed || !isIdle()) return
    const saved = await attempt(field, on, { [field]: on })
    if (!saved) return
    take(saved, isChannel(field) ? CHANNELS : [field])
    // No character may have a voice to call with.
    const isRefused = field === 'voiceGlobalEnabled' && on && !saved.voiceGlobalEnabled
    showCwGlobalToast(isRefused ? '请在角色资料页配置声音' : '已设置')
  }

  async function changeQuietHours(quietHoursEnabled: boolean): Promise<void> {
    if (settings.quietHoursEnabled === quietHoursEnabled || busy.has('quietHoursEnabled')) return
    // The user's own period goes first, the suggested one fills in. It is sent when switching off
    // as well.
    const quietHours = settings.quietHours ?? settings.suggestedQuietHours
    const saved = await attempt('quietHoursEnabled', quietHoursEnabled, { quietHoursEnabled, quietHours })
    if (saved) take(saved, QUIET_FIELDS)
  }

  return {
    settings,
    isLoading: readonly(isLoading),
    failure,
    busy: readonly(busy),
    load,
    change,
    changeQuietHours,
  }
}
