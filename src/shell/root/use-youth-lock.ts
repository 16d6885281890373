/*
 * Gives the youth lock's watcher the phase, the user record, the session check and the gateway's
 * pause, and supplies the steps that follow an unlock: home, time zone, connection.
 */
import { watchYouthLockPhase } from '@/account/youth/watch-youth-lock-phase'
import { syncRuntimeTimezone } from '@/core/root/runtime-time-zone'
import { useWs } from '@/core/root/session-lifecycle'
import { hasAuthSession } from '@/platform/auth-session'
import { meUser } from '@/platform/me-record'
import { useShellNavigation } from '@/shell/navigation/use-shell-navigation'
import { appPhase } from './app-phase'
import { connectGatewayForSession } from './connect-gateway'

/** Takes the phone off the line while a guardian has locked it, and back to work afterwards. */
export function useYouthLock(): void {
  const { goHome } = useShellNavigation()
  watchYouthLockPhase(appPhase, {
    meUser,
    hasAuthSession,
    pauseGatewayConnection: useWs().pauseGatewayConnection,
    async onUnlockFromYouthLock() {
      goHome()
      // Not awaited, and its failure is dropped, so that the time zone can't hold up or prevent
      // the connection that follows.
      syncRuntimeTimezone({ logoutOnUnauthorized: false }).catch(() => undefined)
      await connectGatewayForSession({ logoutOnSessionInvalid: false })
    },
  })
}
