import { watch } from 'vue'
import { nativeAppVersion, nativeAppVersionMeetsMinimum } from '@/platform/native-app-info'
import { backTraversal } from './back-in-flight'
import { isCreatorPageBlocked } from './creator-page-gate'
import { MARKETPLACE_APP_ID, resetToHome, TARVO_APP_ID } from './page-operations'
import { routeStack, transitionDirection } from './route-stack'

/** The shop needs a newer phone app than this one turned out to be. */
export function dropTarvoRoutesIfUnavailable(): void {
  const isOpen = routeStack.value.some((entry) => entry.appId === TARVO_APP_ID)
  if (isOpen && nativeAppVersionMeetsMinimum.value === false) resetToHome()
}

/** Takes creation pages off the stack that this phone app doesn't support. */
export function clearBlockedCreatorRoutes(): void {
  const stack = routeStack.value
  const kept = stack.filter(
    ({ appId, pageName }) => appId !== MARKETPLACE_APP_ID || !isCreatorPageBlocked(pageName),
  )
  if (kept.length === stack.length) return
  if (kept.length === 0) {
    resetToHome()
    return
  }
  transitionDirection.value = 'none'
  routeStack.value = kept
  backTraversal.suppressNextPopstate = true
  history.go(kept.length - stack.length)
}

watch([routeStack, nativeAppVersionMeetsMinimum], dropTarvoRoutesIfUnavailable)
watch([routeStack, nativeAppVersion], clearBlockedCreatorRoutes)
