import type { RouteProps } from './route-entry'

/** Where a page stands: what the reports about it begin with. */
export interface PageContext {
  pageId: string
  appId: string | null
  pageName: string
  routeKey: string
  kind: string
  props?: RouteProps
}
