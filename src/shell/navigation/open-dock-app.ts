/*
 * Opens an app from the dock so that the stack holds just the home screen and that app's first
 * page. The chat's inner pages are cleared before a new entry is built, since a chat entry copies
 * them. The result tells whether anything changed on screen, so a tap on the app already showing
 * its first page gives false.
 */
import { getRegisteredApp } from './app-registry'
import { chatPageStack, clearChatPageStack } from './chat-page-stack'
import { pushRouteHistory, replaceRouteHistory } from './history-entries'
import { createPageEntry, homeRoot, isTarvoRefused, withInnerStack } from './page-operations'
import type { TransitionOption } from './page-operations'
import { CHAT_APP_ID } from './route-entry'
import { currentRoute, routeStack, transitionDirection } from './route-stack'
import type { TransitionDirection } from './route-stack'

export interface OpenDockAppResult {
  opened: boolean
}

/** Shows an app's first page directly above the home screen, whatever was open. */
export function openDockApp(appId: string, { transition }: TransitionOption = {}): OpenDockAppResult {
  if (isTarvoRefused(appId)) return { opened: false }
  const registration = getRegisteredApp(appId)
  if (!registration) throw new Error(`shell_app_missing_registry:${appId}`)
  const pageName = registration.dockHomePages?.[0] ?? registration.defaultPage
  const top = currentRoute.value
  // The same page deeper in the stack doesn't count: it still has to be moved down to just above
  // home.
  const isThere = top.appId === appId && top.pageName === pageName && routeStack.value.length <= 2

  // Must be read before the next line empties the stack.
  const closesChatPages = appId === CHAT_APP_ID && chatPageStack.value.length > 0
  if (appId === CHAT_APP_ID || top.appId === CHAT_APP_ID) clearChatPageStack()
  if (isThere) {
    if (appId === CHAT_APP_ID) showConversationList(closesChatPages)
    return { opened: closesChatPages }
  }
  openAboveHome(appId, pageName, transition ?? (top.appId === appId ? 'slide-backward' : 'app-open'))
  return { opened: true }
}

function showConversationList(closesPages: boolean): void {
  const entry = withInnerStack(currentRoute.value)
  transitionDirection.value = closesPages ? 'slide-backward' : 'none'
  routeStack.value = [homeRoot(), entry]
  // The route keeps its key; only its inner stack, empty by now, is written anew.
  replaceRouteHistory(entry)
}

function openAboveHome(appId: string, pageName: string, direction: TransitionDirection): void {
  const wasHome = routeStack.value.length === 1
  const entry = createPageEntry(appId, pageName)
  transitionDirection.value = direction
  routeStack.value = [homeRoot(), entry]
  // From home a new history entry is needed for a step back to return there; otherwise the open
  // page's entry is taken over.
  if (wasHome) pushRouteHistory(entry)
  else replaceRouteHistory(entry)
}
