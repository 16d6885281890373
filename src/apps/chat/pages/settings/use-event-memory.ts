/*
 * Holds the event memory settings for a page, with one switch above all sources and one for each
 * source. A load fills them when the page comes to the front; a switch shows its new state at
 * once, then takes the server's answer or goes back. Both write the same settings, so a count of
 * saves decides whether a load's answer may still be used.
 */
import { readonly, ref, shallowRef, watch } from 'vue'
import { settingsErrorText } from '@/core/profile/settings-http'
import { useIsTopPage } from '@/shell/navigation/use-is-top-page'
import { showCwGlobalToast } from '@/ui/toast/global-toast'
import {
  fetchEventMemorySettings,
  setEventMemoryEnabled,
  setEventMemorySourceEnabled,
  type EventMemorySettings,
} from '../../data/api/event-memory'

/** Stands for the switch above all sources. */
export const ALL_SOURCES = ''

/** The settings as the server has them, read anew whenever the page comes to the front. */
export function useEventMemory() {
  const settings = shallowRef<EventMemorySettings | null>(null)
  const failure = ref('')
  /** The source whose switch is being saved; null for none. */
  const busyKey = ref<string | null>(null)
  let saves = 0

  async function load(): Promise<void> {
    // A save that starts while this request is out raises the count, say from 0 to 1; the loaded
    // settings and also a load error are then dropped.
    const before = saves
    failure.value = ''
    try {
      const loaded = await fetchEventMemorySettings()
      // What was switched meanwhile is newer.
      if (before === saves) settings.value = loaded
    } catch (error) {
      if (before === saves) failure.value = settingsErrorText(error)
    }
  }

  async function save(
    key: string,
    shown: EventMemorySettings,
    send: () => Promise<EventMemorySettings>,
    on: boolean,
  ): Promise<void> {
    // Kept for going back, since the wished state is shown before the server has agreed.
    const before = settings.value
    saves += 1
    busyKey.value = key
    settings.value = shown
    try {
      settings.value = await send()
      showCwGlobalToast(on ? '已开启' : '已关闭')
    } catch (error) {
      settings.value = before
      showCwGlobalToast(settingsErrorText(error))
    } finally {
      busyKey.value = null
    }
  }

  async function setEnabled(enabled: boolean): Promise<void> {
    if (!settings.value || busyKey.value !== null) return
    await save(ALL_SOURCES, { ...settings.value, enabled }, () => setEventMemoryEnabled(enabled), enabled)
  }

  async function setSourceEnabled(sourceKey: string, enabled: boolean): Promise<void> {
    // A source can't be switched while the switch above is off or another save runs.
    if (!settings.value?.enabled || busyKey.value !== null) return
    const sources = settings.value.sources.map((source) =>
      source.sourceKey === sourceKey ? { ...source, enabled } : source,
    )
    const send = () => setEventMemorySourceEnabled(sourceKey, enabled)
    await save(sourceKey, { ...settings.value, sources }, send, enabled)
  }

  // With immediate, a page that is in front from the start loads too; leaving the front does
  // nothing.
  watch(useIsTopPage(), (isTop) => isTop && void load(), { immediate: true })

  return { settings, failure, busyKey: readonly(busyKey), load, setEnabled, setSourceEnabled }
}
