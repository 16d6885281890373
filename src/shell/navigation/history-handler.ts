import { backTraversal, releaseBackInFlight, takePendingPopTransition } from './back-in-flight'
import { tryHandleInnerBack } from './back-interceptors'
import { settleHistoryRepair } from './chat-history-repair'
import { clearChatPageStack, restoreChatPageStack } from './chat-page-stack'
import { isFragmentChange } from './history-entries'
import {
  CHAT_APP_ID,
  createHomeEntry,
  isChatLayout,
  isHomeEntry,
  isPlainObject,
  keepNewKeysAbove,
} from './route-entry'
import type { RouteEntry } from './route-entry'
import { currentRoute, routeStack, transitionDirection } from './route-stack'

/** Every step through the history, back or forward, closes one page: the phone has no way forward. */
export function handleHistoryPopState({ state }: { state: unknown }): void {
  if (isFragmentChange(state)) {
    // The page was asked to close, not only its fragment.
    if (backTraversal.inFlight) history.back()
    return
  }
  const saved = isPlainObject(state) ? state : {}
  keepNewKeysAbove(saved.routeKey)
  const target = backTraversal.pendingMultiBack?.to
  const wasInFlight = backTraversal.inFlight
  backTraversal.pendingMultiBack = null
  releaseBackInFlight()
  if (settleHistoryRepair(wasInFlight)) return
  if (backTraversal.suppressNextPopstate) {
    backTraversal.suppressNextPopstate = false
    return
  }
  // The reader's own step back closes what lies above the page first, like the phone's back button.
  if (!wasInFlight && isDealtWith()) return
  // The chat may be open twice, above itself: then its upper route closes like any other page.
  const closesRoute = routeStack.value.at(-2)?.routeKey === saved.routeKey
  if (isChatLayout(state) && isChatLayout(currentRoute.value) && !closesRoute) {
    transitionDirection.value = takePendingPopTransition('slide-backward')
    restoreChatPageStack(state.wechatInnerStack)
  } else if (routeStack.value.length > 1) {
    closePages(state, target !== undefined && target === saved.routeKey ? target : null)
  } else {
    rebuildHome(state)
  }
}

/** False also when what lay above closes the page with itself: this very step does that. */
function isDealtWith(): boolean {
  backTraversal.isAnswered = true
  let isHandled = false
  try {
    isHandled = tryHandleInnerBack()
  } finally {
    backTraversal.isAnswered = false
  }
  // Pages below close as well, by a step that is on its way.
  if (backTraversal.pendingMultiBack) return true
  const keepsPage = isHandled && !backTraversal.inFlight
  releaseBackInFlight()
  if (keepsPage) takeStepBack()
  return keepsPage
}

/** Where nothing lies ahead, no event comes; the next step back must not be taken for it. */
const ANSWER_MS = 300

function takeStepBack(): void {
  backTraversal.suppressNextPopstate = true
  setTimeout(() => (backTraversal.suppressNextPopstate = false), ANSWER_MS)
  history.forward()
}

function closePages(state: unknown, target: string | null): void {
  const stack = routeStack.value
  const top = currentRoute.value
  const targetIndex = stack.findIndex((entry) => entry.routeKey === target)
  const rest = stack.slice(0, targetIndex < 0 ? -1 : targetIndex + 1)
  transitionDirection.value = takePendingPopTransition(
    rest.at(-1)!.appId === top.appId ? 'slide-backward' : 'app-close',
  )
  routeStack.value = rest
  if (isChatLayout(state)) restoreChatPageStack(state.wechatInnerStack)
  else if (top.appId === CHAT_APP_ID) clearChatPageStack()
}

function rebuildHome(state: unknown): void {
  transitionDirection.value = takePendingPopTransition('app-close')
  clearChatPageStack()
  routeStack.value = [restoredHome(state)]
}

function restoredHome(state: unknown): RouteEntry {
  const props = isPlainObject(state) && isPlainObject(state.props) ? { ...state.props } : undefined
  if (!isHomeEntry(state) || typeof state.routeKey !== 'string') return createHomeEntry(props)
  return { routeKey: state.routeKey, appId: null, pageName: state.pageName, props: props ?? {} }
}

window.addEventListener('popstate', handleHistoryPopState)
