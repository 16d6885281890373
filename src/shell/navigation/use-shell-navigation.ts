import { registerBackInterceptor, tryHandleInnerBack } from './back-interceptors'
import { releaseBackInFlight } from './back-in-flight'
import {
  openWechatChatAboveList,
  replaceTopWechatInnerPage,
  replaceTopWithWechatChat,
  replaceWechatInnerStack,
} from './chat-operations'
import { blockEdgeSwipeBack, edgeSwipeBackBlocked } from './edge-swipe-blocks'
import { openDockApp } from './open-dock-app'
import { canGoBack, goBack, goHome, navigate, patchRouteProps, replace, resetToHome } from './page-operations'
import { currentRoute, routeStack, transitionDirection } from './route-stack'
import type { OpenKnownPage } from './page-types'
import './history-handler'
import './stack-guards'

const navigation = {
  routeStack,
  currentRoute,
  transitionDirection,
  canGoBack,
  registerBackInterceptor,
  tryHandleInnerBack,
  blockEdgeSwipeBack,
  edgeSwipeBackBlocked,
  navigate: navigate as OpenKnownPage,
  replace: replace as OpenKnownPage,
  /** For names that come from the server or the history; whoever knows the page calls `navigate`. */
  openPage: navigate,
  goBack,
  goHome,
  resetToHome,
  openDockApp,
  patchRouteProps,
  replaceTopWithWechatChat,
  openWechatChatAboveList,
  replaceTopWechatInnerPage,
  replaceWechatInnerStack,
  releaseBackInFlight,
}

/** The one way to open, replace and close pages. There is one navigator a document; every caller shares it. */
export function useShellNavigation(): typeof navigation {
  return navigation
}
