import type { Component } from 'vue'
import type { RouteEntry } from './route-entry'

export interface PageModule {
  default: Component
}

/** A page whose code is fetched when it is first shown. */
export interface LazyPage<Page extends Component = Component> {
  loader: () => Promise<{ default: Page }>
  /** Once it is here, it shows without a frame of waiting. */
  loaded?: Page
}

export type AppPage = Component | LazyPage
export type AppPages = Record<string, AppPage>

export interface AppRegistration {
  appId: string
  /** Opened when only the app is named. */
  defaultPage: string
  /** The pages above the dock; the first is the one that the dock opens. */
  dockHomePages?: readonly string[]
  pages: AppPages
}

const appRegistry = new Map<string, AppRegistration>()

export function registerApp(registration: AppRegistration): void {
  appRegistry.set(registration.appId, registration)
}

export function getRegisteredApp(appId: string): AppRegistration | null {
  return appRegistry.get(appId) ?? null
}

export function resolveAppPage(appId: string | null, pageName: string): AppPage | null {
  const pages = appId ? appRegistry.get(appId)?.pages : undefined
  return pages && Object.hasOwn(pages, pageName) ? pages[pageName]! : null
}

export function isDockHomeRoute(route: Pick<RouteEntry, 'appId' | 'pageName'>): boolean {
  if (!route.appId) return false
  return appRegistry.get(route.appId)?.dockHomePages?.includes(route.pageName) ?? false
}

export function lazyPage<Page extends Component>(load: LazyPage<Page>['loader']): LazyPage<Page> {
  const page: LazyPage<Page> = {
    async loader() {
      const module = await load()
      page.loaded = module.default
      return module
    },
  }
  return page
}

export function isLazyPage(value: unknown): value is LazyPage {
  return (
    typeof value === 'object' && value !== null && typeof (value as Partial<LazyPage>).loader === 'function'
  )
}
