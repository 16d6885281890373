/*
 * Offers to turn on push notifications through a banner and a sheet, and leads the user to the
 * system settings when the permission was denied. The status is read at the start, after a failed
 * attempt and on the return from the settings; banner, button text and the action of confirm
 * follow from it. Two busy flags keep a second tap from starting the same step again. A dismissal
 * is stored per user on the device.
 */
import { computed, onScopeDispose, ref, watch } from 'vue'
import {
  canOpenSystemNotificationSettings,
  enableNotifications,
  getNotificationStatus,
  openSystemNotificationSettings,
  type NotificationStatusSnapshot,
} from '@/core/push/notification-status'
import { clientSurface } from '@/platform/api-origin'
import { frameDrawn } from '@/platform/frame-drawn'
import { LocalStorageAdapter } from '@/platform/storage'
import { showCwGlobalToast } from '@/ui/toast/global-toast'

const NOT_ENABLED = '通知暂时没有开启成功，请稍后再试'
const ALLOW_IN_SETTINGS = '请到设置中允许通知'

const storage = new LocalStorageAdapter()

/** Invites the user once to have messages announced by the phone. */
export function usePushInvitation(userId: () => string, isActing: () => boolean) {
  const status = ref<NotificationStatusSnapshot['status'] | null>(null)
  const isDismissed = ref(false)
  const isSheetOpen = ref(false)
  const isEnabling = ref(false)
  const isOpeningSettings = ref(false)
  let returnsFromSettings = false

  const dismissedKey = () => (userId() ? `cw:wechat:push-banner-dismissed:${userId()}` : '')
  // A denied permission leads to the settings only where they can be opened; elsewhere confirm
  // goes on calling enable.
  const needsSettings = () => status.value === 'permission_denied' && canOpenSystemNotificationSettings()

  // After an error the last known status stays. Before the first answer that is null, and the
  // banner needs 'off'.
  async function refreshStatus(): Promise<void> {
    try {
      status.value = (await getNotificationStatus()).status
    } catch {
      // An unknown status invites nobody.
    }
  }

  async function enable(): Promise<void> {
    if (isEnabling.value) return
    isEnabling.value = true
    try {
      const { ok, snapshot, userMessage } = await enableNotifications()
      status.value = snapshot.status
      showCwGlobalToast(userMessage ?? '')
      // The sheet closes on success, or when the permission is denied and the settings can't be
      // opened. If they can, it stays open and its button now leads there.
      if (ok || (status.value === 'permission_denied' && !needsSettings())) isSheetOpen.value = false
    } catch {
      await refreshStatus()
      showCwGlobalToast(NOT_ENABLED)
    } finally {
      isEnabling.value = false
    }
  }

  async function openSettings(): Promise<void> {
    if (isOpeningSettings.value) return
    isOpeningSettings.value = true
    try {
      // Remembered so that the next return to the page can carry on. False means that the settings
      // did not open, and a toast tells the user where to go instead.
      returnsFromSettings = await openSystemNotificationSettings()
      if (!returnsFromSettings) showCwGlobalToast(ALLOW_IN_SETTINGS)
      isSheetOpen.value = false
    } catch {
      showCwGlobalToast(ALLOW_IN_SETTINGS)
    } finally {
      isOpeningSettings.value = false
    }
  }

  async function onVisibilityChange(): Promise<void> {
    if (document.visibilityState !== 'visible' || !returnsFromSettings) return
    // Cleared before the wait, so that another change of visibility doesn't start this a second
    // time.
    returnsFromSettings = false
    await refreshStatus()
    // Carries on without another tap unless the permission is still denied. A status that can't be
    // read keeps its former value, so a denial then stands.
    if (status.value !== 'permission_denied') await enable()
  }

  // Runs again for another user, whose own dismissal then counts.
  watch(
    userId,
    () => {
      isDismissed.value = readDismissed(dismissedKey())
    },
    { immediate: true },
  )
  void frameDrawn().then(refreshStatus)
  document.addEventListener('visibilitychange', onVisibilityChange)
  onScopeDispose(() => document.removeEventListener('visibilitychange', onVisibilityChange))

  return {
    isSheetOpen,
    isBusy: computed(() => isEnabling.value || isOpeningSettings.value),
    isBannerShown: computed(
      () =>
        clientSurface() === 'native' &&
        Boolean(userId()) &&
        !isActing() &&
        status.value === 'off' &&
        !isDismissed.value,
    ),
    buttonText: computed(() => {
      if (isOpeningSettings.value) return '打开中…'
      if (isEnabling.value) return '开启中…'
      return needsSettings() ? '去设置开启' : '确认开启'
    }),
    confirm: () => (needsSettings() ? openSettings() : enable()),
    dismiss(): void {
      isDismissed.value = true
      isSheetOpen.value = false
      try {
        if (dismissedKey()) storage.setItem(dismissedKey(), '1')
      } catch {
        // Then the banner comes back with the next start.
      }
    },
  }
}

/**
 * Storage that can't be read counts as not dismissed, so the banner may show.
 */
function readDismissed(key: string): boolean {
  try {
    return Boolean(key) && storage.getItem(key) === '1'
  } catch {
    return false
  }
}
