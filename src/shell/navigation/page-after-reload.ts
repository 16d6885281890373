import { SessionStorageAdapter } from '@/platform/storage'
import type { RouteProps } from './route-entry'
import { currentRoute } from './route-stack'

const KEY = 'cw:page-after-reload'

interface KeptPage {
  appId: string
  pageName: string
  props: RouteProps
}

/** For a page that needs the document loaded anew: the user has asked for it, not for the first page of a start. */
export function keepPageForReload(): void {
  const { appId, pageName, props } = currentRoute.value
  if (!appId) return
  try {
    new SessionStorageAdapter().setItem(KEY, JSON.stringify({ appId, pageName, props }))
  } catch {
    // The start then leads where it always does.
  }
}

export function takePageAfterReload(): KeptPage | null {
  try {
    const session = new SessionStorageAdapter()
    const kept = JSON.parse(session.getItem(KEY) ?? 'null') as KeptPage | null
    session.removeItem(KEY)
    return kept
  } catch {
    return null
  }
}
