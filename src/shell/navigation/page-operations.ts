/*
 * Opens, replaces and closes pages, keeping the route stack and the browser history in step.
 * Opening and replacing change the stack first and then write the history entry, while `goBack`
 * leaves the stack alone until the history event arrives. The chat app takes a single route, and
 * its inner pages live in `chatPageStack`, which must be up to date before a chat entry is built
 * from it. Refused pages are turned away before either stack changes.
 */
import { nativeAppVersionMeetsMinimum } from '@/platform/native-app-info'
import { armBackInFlight, backTraversal, popTransitionFor, releaseBackInFlight } from './back-in-flight'
import {
  chatPageStack,
  clearChatPageStack,
  createChatInnerEntry,
  snapshotChatPageStack,
} from './chat-page-stack'
import { isCreatorPageBlocked } from './creator-page-gate'
import { pushRouteHistory, pushWechatLayoutHistory, replaceRouteHistory } from './history-entries'
import {
  CHAT_APP_ID,
  CHAT_LAYOUT_PAGE,
  createHomeEntry,
  createRouteEntry,
  isChatLayout,
  isHomeEntry,
} from './route-entry'
import type { RouteEntry, RouteProps } from './route-entry'
import { currentRoute, routeStack, transitionDirection } from './route-stack'
import type { TransitionDirection } from './route-stack'

export const TARVO_APP_ID = 'tarvo'
export const MARKETPLACE_APP_ID = 'tuijian'

export interface TransitionOption {
  transition?: TransitionDirection
}

export interface GoBackOptions extends TransitionOption {
  /** The page to return to, when it lies in the same app. */
  toRouteKey?: string
}

/** The pages that were open inside the chat app when another app was last opened above it. */
export const leftChat = { savedWechatInnerDepth: 0 }

/**
 * Only an explicit false refuses; while the value is anything else, the app may open.
 */
export const isTarvoRefused = (appId: string): boolean =>
  appId === TARVO_APP_ID && nativeAppVersionMeetsMinimum.value === false

const isRefused = (appId: string, pageName: string): boolean =>
  isTarvoRefused(appId) || (appId === MARKETPLACE_APP_ID && isCreatorPageBlocked(pageName))

const openingDirection = (appId: string): TransitionDirection =>
  currentRoute.value.appId === appId ? 'slide-forward' : 'app-open'

export function createPageEntry(appId: string, pageName: string, props?: RouteProps): RouteEntry {
  const entry = createRouteEntry(appId, pageName, props)
  // A chat entry carries its inner pages, so that a step back to it can restore them from the
  // history state.
  return isChatLayout(entry) ? withInnerStack(entry) : entry
}

/** A copy of the chat's route that names the inner pages open now. */
export function withInnerStack(entry: RouteEntry): RouteEntry {
  return { ...entry, wechatInnerStack: snapshotChatPageStack() }
}

/** The home screen below all pages, with what it remembers of itself. */
export function homeRoot(): RouteEntry {
  const root = routeStack.value[0]
  // Copies the entry and its props, so changes to the result's own fields leave the old root
  // alone. A bottom entry that isn't home gives way to a new one.
  return isHomeEntry(root) ? { ...root, props: { ...root.props } } : createHomeEntry()
}

export function navigate(
  appId: string,
  pageName: string,
  props?: RouteProps,
  { transition }: TransitionOption = {},
): void {
  releaseBackInFlight()
  if (isRefused(appId, pageName)) return
  if (appId === CHAT_APP_ID && pageName !== CHAT_LAYOUT_PAGE) {
    openChatPage(pageName, props, transition)
    return
  }
  if (currentRoute.value.appId === CHAT_APP_ID && appId !== CHAT_APP_ID) {
    // The depth must be saved before the stack is cleared. `openWechatChatAboveList` needs it
    // later to count the history entries that the inner pages left behind.
    leftChat.savedWechatInnerDepth = chatPageStack.value.length
    clearChatPageStack()
  }
  // Opening the chat's layout page itself means the bare conversation list.
  if (appId === CHAT_APP_ID) clearChatPageStack()
  pushPage(createPageEntry(appId, pageName, props), transition ?? openingDirection(appId))
}

function openChatPage(pageName: string, props?: RouteProps, transition?: TransitionDirection): void {
  const page = createChatInnerEntry(pageName, props)
  if (isChatLayout(currentRoute.value)) {
    transitionDirection.value = transition ?? 'slide-forward'
    chatPageStack.value = [...chatPageStack.value, page]
    // The route stays the same; the inner page gets a history entry of its own under the route's
    // key, so one step back closes just that page.
    pushWechatLayoutHistory(currentRoute.value.routeKey)
    return
  }
  chatPageStack.value = [page]
  pushPage(createPageEntry(CHAT_APP_ID, CHAT_LAYOUT_PAGE), transition ?? openingDirection(CHAT_APP_ID))
}

function pushPage(entry: RouteEntry, direction: TransitionDirection): void {
  transitionDirection.value = direction
  routeStack.value = [...routeStack.value, entry]
  pushRouteHistory(entry)
}

export function replace(
  appId: string,
  pageName: string,
  props?: RouteProps,
  options: TransitionOption = {},
): void {
  if (isRefused(appId, pageName)) return
  // A chat page is opened by `navigate` and so adds a history entry, even though the caller asked
  // to replace.
  if (appId === CHAT_APP_ID && pageName !== CHAT_LAYOUT_PAGE) {
    navigate(appId, pageName, props, options)
    return
  }
  if (currentRoute.value.appId === CHAT_APP_ID && appId !== CHAT_APP_ID) clearChatPageStack()
  replaceTop(createPageEntry(appId, pageName, props), options.transition ?? 'none')
}

export function replaceTop(entry: RouteEntry, direction: TransitionDirection): void {
  transitionDirection.value = direction
  routeStack.value = [...routeStack.value.slice(0, -1), entry]
  replaceRouteHistory(entry)
}

export function canGoBack(): boolean {
  // Inside the chat a step back is possible even when its route is the only one, as long as an
  // inner page is open.
  return routeStack.value.length > 1 || hasOpenChatPage()
}

const hasOpenChatPage = (): boolean => isChatLayout(currentRoute.value) && chatPageStack.value.length > 0

/** Asks the browser to step back; the page closes when the history event arrives. */
export function goBack({ transition, toRouteKey }: GoBackOptions = {}): void {
  const stack = routeStack.value
  const top = currentRoute.value
  const pending = backTraversal.pendingMultiBack
  if (backTraversal.inFlight) return
  // A repeated request for the same jump is ignored; one for another target replaces the pending
  // jump.
  if (pending && pending.from === top.routeKey && pending.to === toRouteKey) return
  backTraversal.pendingMultiBack = null
  if (!canGoBack()) return
  armBackInFlight()
  backTraversal.pendingPopTransition = transition ?? null
  if (hasOpenChatPage()) {
    stepBack()
    return
  }
  transitionDirection.value = transition ?? popTransitionFor(top, stack.at(-2))
  const target = stack.findIndex((entry) => entry.routeKey === toRouteKey)
  // With home, A, B and C open and A as target, this gives 4 - 1 - 1 = 2 steps. When a step of the
  // reader's is being answered, the browser has already taken one, which leaves 1.
  const steps = stack.length - 1 - target - Number(backTraversal.isAnswered)
  const sameApp = stack.slice(target).every((entry) => entry.appId === top.appId)
  // A jump needs a known target below, with only pages of the same app from there up. The chat is
  // excluded, because its inner pages have history entries that the route stack doesn't count.
  if (target < 0 || steps < 1 || !sameApp || top.appId === CHAT_APP_ID) {
    stepBack()
    return
  }
  // The history handler reads this to close all pages above the target at once; without it only
  // the top page would close.
  backTraversal.pendingMultiBack = { from: top.routeKey, to: stack[target]!.routeKey }
  history.go(-steps)
}

function stepBack(): void {
  // While a step back is being answered the browser has already moved, and a second step would
  // close one page too many.
  if (!backTraversal.isAnswered) history.back()
}

export function goHome(): void {
  transitionDirection.value = 'app-close'
  clearChatPageStack()
  // On the home screen there is nothing to close, so no history entry is added.
  if (routeStack.value.length < 2) return
  const home = homeRoot()
  routeStack.value = [home]
  // Home is pushed as a new entry, and the entries of the closed pages stay behind it in the
  // history.
  pushRouteHistory(home)
}

export function resetToHome(): void {
  // Unlike `goHome`, this forgets the home screen's props and overwrites the current history
  // entry.
  const home = createHomeEntry()
  transitionDirection.value = 'none'
  clearChatPageStack()
  routeStack.value = [home]
  replaceRouteHistory(home)
}

/** Merges into one page's props. So a page hands a result to the page that opened it, before it goes back. */
export function patchRouteProps(routeKey: string, patch: RouteProps): boolean {
  const stack = routeStack.value
  const index = stack.findIndex((entry) => entry.routeKey === routeKey)
  if (index < 0) return false
  const patched = { ...stack[index]!, props: { ...stack[index]!.props, ...patch } }
  routeStack.value = stack.map((entry, at) => (at === index ? patched : entry))
  // The browser can rewrite only the entry it stands on, so a patch to a lower page changes the
  // route stack alone.
  if (index === stack.length - 1) replaceRouteHistory(patched)
  return true
}
