import { snapshotChatPageStack } from './chat-page-stack'
import { CHAT_APP_ID, CHAT_LAYOUT_PAGE, isChatLayout, keepNewKeysAbove } from './route-entry'
import type { RouteEntry, WechatInnerRouteEntry } from './route-entry'

/** The entry that the browser stands on, as last seen here: an event tells only where it went. */
const current = { address: location.href, state: history.state as unknown }
keepNewKeysAbove(isPageState(current.state) ? current.state.routeKey : undefined)

/** Inside the phone the document is served by the phone's own URL scheme. */
export function isNativeShellDocument(): boolean {
  return !/^https?:$/.test(location.protocol)
}

export function historyQueryFor(entry: RouteEntry): string | undefined {
  if (isNativeShellDocument()) return undefined
  return `?${new URLSearchParams({ appId: entry.appId ?? '', pageName: entry.pageName })}`
}

export function pushRouteHistory(entry: RouteEntry): void {
  writeEntry('pushState', entry)
}

export function replaceRouteHistory(entry: RouteEntry): void {
  writeEntry('replaceState', entry)
}

function writeEntry(write: 'pushState' | 'replaceState', entry: RouteEntry): void {
  try {
    history[write](entry, '', historyQueryFor(entry))
  } catch (error) {
    if (!(error instanceof DOMException) || error.name !== 'DataCloneError') throw error
    // Reactive objects can't be cloned; what they hold can.
    history[write](JSON.parse(JSON.stringify(entry)), '', historyQueryFor(entry))
  }
  noteCurrentEntry()
}

function noteCurrentEntry(): void {
  current.address = location.href
  current.state = history.state
}

/** Takes the fragment out of the address without leaving the entry. */
export function clearAddressFragment(): void {
  history.replaceState(history.state, '', location.pathname + location.search)
  noteCurrentEntry()
}

/**
 * Browsers report a change of the fragment like a step through the history, though the page is the same. A new
 * entry of that kind takes over the state of its page, so that a later step back to it can be told from this.
 */
export function isFragmentChange(state: unknown): boolean {
  const before = { ...current }
  noteCurrentEntry()
  const [page, fragment] = splitAddress(current.address)
  const [pageBefore, fragmentBefore] = splitAddress(before.address)
  if (page !== pageBefore || fragment === fragmentBefore) return false
  if (state !== null) return isSamePage(state, before.state)
  history.replaceState(before.state, '')
  current.state = before.state
  return true
}

function splitAddress(address: string): [page: string, fragment: string] {
  const at = address.indexOf('#')
  return at < 0 ? [address, ''] : [address.slice(0, at), address.slice(at)]
}

function isPageState(state: unknown): state is RouteEntry {
  return typeof state === 'object' && state !== null && 'routeKey' in state
}

function isSamePage(one: unknown, other: unknown): boolean {
  return isPageState(one) && isPageState(other) && pageIdentity(one) === pageIdentity(other)
}

function pageIdentity({ routeKey, wechatInnerStack }: RouteEntry): string {
  return JSON.stringify([routeKey, innerKeys(wechatInnerStack)])
}

function innerKeys(stack: readonly WechatInnerRouteEntry[] | undefined): string[] {
  return Array.isArray(stack) ? stack.map((entry) => String(entry?.innerKey)) : []
}

function chatLayoutState(routeKey: string, wechatInnerStack: WechatInnerRouteEntry[]): RouteEntry {
  return { routeKey, appId: CHAT_APP_ID, pageName: CHAT_LAYOUT_PAGE, wechatInnerStack }
}

/** Each page inside the chat app has a history entry of its own, under the key of the chat's one route. */
export function pushWechatLayoutHistory(routeKey: string): void {
  pushRouteHistory(chatLayoutState(routeKey, snapshotChatPageStack()))
}

/** The entry of the bare conversation list. */
export function isChatListHistoryState(state: unknown): boolean {
  return isChatLayout(state) && Array.isArray(state.wechatInnerStack) && state.wechatInnerStack.length === 0
}

/** Makes sure that one step back from the chat leads to the conversation list. */
export function ensureWechatLayoutHistory(routeKey: string): void {
  if (!isChatListHistoryState(history.state)) pushRouteHistory(chatLayoutState(routeKey, []))
  pushWechatLayoutHistory(routeKey)
}
