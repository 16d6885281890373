/** The input of a page. Plain data only: the browser keeps a copy of it in every history entry. */
export type RouteProps = Record<string, unknown>

/** One page inside the chat app, which is a single route of the phone. */
export interface WechatInnerRouteEntry {
  innerKey: string
  pageName: string
  props?: RouteProps
}

/** One page of the phone, and at the same time the state of its browser history entry. */
export interface RouteEntry {
  routeKey: string
  /** Null for the home screen. */
  appId: string | null
  pageName: string
  props?: RouteProps
  /** Only on the chat app's route: its inner pages when the entry was written. */
  wechatInnerStack?: WechatInnerRouteEntry[]
}

export const CHAT_APP_ID = 'rerazozivuriv'
export const CHAT_LAYOUT_PAGE = 'Layout'
export const HOME_PAGE = 'HomeScreen'

let routeCounter = 0

export function createRouteEntry(appId: string | null, pageName: string, props?: RouteProps): RouteEntry {
  routeCounter += 1
  const entry: RouteEntry = { routeKey: `${appId ?? 'home'}:${pageName}:${routeCounter}`, appId, pageName }
  if (props) entry.props = props
  return entry
}

/** Entries written before a reload are still in the history: a new key must never repeat one of theirs. */
export function keepNewKeysAbove(restoredKey: unknown): void {
  routeCounter = Math.max(routeCounter, counterOf(restoredKey))
}

/** The number at the end of a key, 0 when it has none. */
export function counterOf(key: unknown): number {
  return typeof key === 'string' ? Number(/:(\d+)$/.exec(key)?.[1] ?? 0) : 0
}

export function createHomeEntry(props?: RouteProps): RouteEntry {
  return createRouteEntry(null, HOME_PAGE, props)
}

/** What the history holds is outside input: another document, or an older build, may have written it. */
export function isEntryOf(state: unknown, appId: string | null, pageName: string): state is RouteEntry {
  const entry = state as Partial<RouteEntry> | null | undefined
  return typeof entry === 'object' && entry !== null && entry.appId === appId && entry.pageName === pageName
}

export const isHomeEntry = (state: unknown): state is RouteEntry => isEntryOf(state, null, HOME_PAGE)
export const isChatLayout = (state: unknown): state is RouteEntry =>
  isEntryOf(state, CHAT_APP_ID, CHAT_LAYOUT_PAGE)

export function isPlainObject(value: unknown): value is RouteProps {
  return typeof value === 'object' && value !== null && !Array.isArray(value)
}
