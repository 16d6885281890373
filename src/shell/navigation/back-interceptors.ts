import { currentRoute } from './route-stack'

/** Returns true when it has dealt with the back action, for example by closing its sheet. */
export type BackHandler = () => boolean

interface BackInterceptorEntry {
  routeKey: string
  handler: BackHandler
}

const backInterceptors: BackInterceptorEntry[] = []

export function registerBackInterceptor(routeKey: string, handler: BackHandler): () => void {
  const entry = { routeKey, handler }
  backInterceptors.push(entry)
  return () => {
    const index = backInterceptors.indexOf(entry)
    if (index >= 0) backInterceptors.splice(index, 1)
  }
}

/** Offers a back action to whatever is open on the top page, newest first. */
export function tryHandleInnerBack(): boolean {
  const { routeKey } = currentRoute.value
  return [...backInterceptors].reverse().some((entry) => entry.routeKey === routeKey && entry.handler())
}
