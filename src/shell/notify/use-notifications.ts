import { watch } from 'vue'
import { syncNativePushTargetForCurrentUser } from '@/core/push/native-push'
import { prewarmNotificationTransport } from '@/core/push/notification-status'
import { sessionUserId } from '@/core/session/access'
import { appPhase } from '../root/app-phase'
import { createPrewarmer } from '../root/page-prewarm'
import { setNotificationNavigationReady } from './notification-routing'

/** Notifications lead somewhere, and reach this device, while a user can use the phone. */
export function useNotifications(): void {
  const prewarmer = createPrewarmer({ 'notification-transport': prewarmNotificationTransport })
  watch(
    appPhase,
    (phase) => {
      setNotificationNavigationReady(phase === 'ready')
      if (phase !== 'ready') return
      prewarmer.resetForUser(sessionUserId.value)
      prewarmer.prewarm('notification-transport')
      syncNativePushTargetForCurrentUser().catch(() => undefined)
    },
    { immediate: true },
  )
}
