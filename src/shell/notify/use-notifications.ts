import { watch } from 'vue'
import { sessionUserId } from '@/core/session/access'
import { detectPlatformRuntime } from '@/platform/bridge'
import { appPhase } from '../root/app-phase'
import { createPrewarmer } from '../root/page-prewarm'
import { setNotificationNavigationReady } from './notification-routing'

/** Tells the server where this phone can be reached, if its user wants that. */
export async function syncPushTarget(): Promise<void> {
  if (!detectPlatformRuntime().nativeShell) return
  const push = await import('@/core/push/native-push')
  await push.syncNativePushTargetForCurrentUser()
}

async function prewarmTransport(): Promise<void> {
  const push = await import('@/core/push/notification-status')
  await push.prewarmNotificationTransport()
}

/** Notifications lead somewhere, and reach this device, while a user can use the phone. */
export function useNotifications(): void {
  const prewarmer = createPrewarmer({ 'notification-transport': prewarmTransport })
  watch(
    appPhase,
    (phase) => {
      setNotificationNavigationReady(phase === 'ready')
      if (phase !== 'ready') return
      prewarmer.resetForUser(sessionUserId.value)
      prewarmer.prewarm('notification-transport')
      syncPushTarget().catch(() => undefined)
    },
    { immediate: true },
  )
}
