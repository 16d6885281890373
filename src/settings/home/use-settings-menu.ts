/*
 * Reduces the declared menu to what may be shown here. The result is computed, so it follows a new
 * `load` of the client settings and a change of the user's youth mode; the kind of phone is read
 * once, when the composable is called.
 */
import { computed, type ComputedRef } from 'vue'
import { useMe } from '@/core/root/session-lifecycle'
import { clientSurface } from '@/platform/api-origin'
import { detectPlatformRuntime } from '@/platform/bridge'
import { isYouthModeEnabled } from '@/platform/youth-refresh-guard'
import { useClientSettings } from '@/settings/data/client-settings'
import { LEGAL_IDS, SETTINGS_MENU, type MenuEntry, type MenuSection } from './settings-menu'

/** The menu as far as this user, this phone and the server allow. */
export function useSettingsMenu(isAdEntryVisible: () => boolean): ComputedRef<MenuSection[]> {
  const { canShowSetting } = useClientSettings()
  const { user } = useMe()
  const { nativeShell, platform } = detectPlatformRuntime()

  function isVisible({ id }: MenuEntry): boolean {
    // The first three cases give a final answer. The next two can only refuse and otherwise leave
    // it to the server's list.
    if (id === 'ad-reward') return isAdEntryVisible()
    if (id === 'legal-and-agreements') return LEGAL_IDS.some(canShowSetting)
    if (id === 'local-options') return nativeShell && platform === 'android'
    if (id === 'real-name-verification' && clientSurface() !== 'native') return false
    if (id === 'youth-mode' && isYouthModeEnabled(user.value?.uiPrefs)) return false
    return canShowSetting(id)
  }

  // Each section is copied, so SETTINGS_MENU stays whole for the next run.
  return computed(() =>
    SETTINGS_MENU.map((section) => ({ ...section, entries: section.entries.filter(isVisible) })).filter(
      ({ stays, entries }) => stays || entries.length > 0,
    ),
  )
}
