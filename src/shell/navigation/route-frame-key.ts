import { inject, provide } from 'vue'
import type { InjectionKey } from 'vue'

const ROUTE_FRAME_KEY: InjectionKey<string> = Symbol('cw-route-frame-key')

/** Tells the page drawn in a route frame which entry of the stack it is. */
export function provideRouteFrameKey(routeKey: string): void {
  provide(ROUTE_FRAME_KEY, routeKey)
}

export function useRouteFrameKey(): string {
  const routeKey = inject(ROUTE_FRAME_KEY, null)
  if (routeKey === null) throw new Error('route frame key is not available')
  return routeKey
}
