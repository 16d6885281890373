import { installCwBondLevelBridge, installCwBondToastBridge } from '@/characters/life/data/bond-bridges'
import { initCore } from '@/core/root/init-core'
import { hasAuthSession } from '@/platform/auth-session'
import { detectPlatformRuntime } from '@/platform/bridge'
import { startSystemColorSchemeListener } from '@/platform/display/color-scheme'
import { hydrateDeviceManufacturer } from '@/platform/manufacturer-header'
import { within } from '@/platform/within'
import '@/shell/registrations'
import { isLazyPage, resolveAppPage } from '@/shell/navigation/app-registry'
import { CHAT_APP_ID } from '@/shell/navigation/route-entry'
import { initNativePushNavigation } from '@/shell/notify/native-push-navigation'
import { listenSwPushNavigate } from '@/shell/notify/notification-routing'
import { appPhase } from '@/shell/root/app-phase'
import { installCwGlobalToastBridge } from '@/ui/toast/global-toast'

export { default as AppRoot } from '@/shell/App.vue'

const MANUFACTURER_MS = 500
const FIRST_PAGE_MS = 500

/** Builds all that the App root stands on. Once a page, before the root is mounted. */
export async function buildApp(): Promise<void> {
  const firstPage = hasAuthSession() ? loadFirstPage() : undefined
  await within(hydrateDeviceManufacturer(), MANUFACTURER_MS, undefined)
  initCore()
  installCwGlobalToastBridge()
  installCwBondToastBridge()
  installCwBondLevelBridge()
  startSystemColorSchemeListener()
  // Phone and page are then laid out and drawn once, not one after the other.
  await within(Promise.resolve(firstPage), FIRST_PAGE_MS, undefined)
}

/** A signed-in user lands in the chats, whose code gets ready while the phone is built. Failing, they load it again. */
async function loadFirstPage(): Promise<void> {
  const page = resolveAppPage(CHAT_APP_ID, 'Layout')
  if (isLazyPage(page)) await page.loader().catch(() => undefined)
}

/** Lets a tapped notification and the lock screen lead into the app. */
export function followOutsideRequests(): void {
  listenSwPushNavigate()
  void initNativePushNavigation()
  if (detectPlatformRuntime().nativeShell) {
    void import('@/apps/tarvo/progress/progress-open').then(({ initTarvoProgressOpen }) =>
      initTarvoProgressOpen(appPhase),
    )
  }
}
