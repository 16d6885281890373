import { currentRoute } from './route-stack'

export interface RouteKeyBlockList {
  block: (routeKey: string) => () => void
  isBlocked: (routeKey: string) => boolean
}

/** Several owners may block one page; it is free again when the last of them lets go. */
export function createRouteKeyBlockList(): RouteKeyBlockList {
  const blocks = new Set<{ routeKey: string }>()
  return {
    block(routeKey) {
      const entry = { routeKey }
      blocks.add(entry)
      return () => {
        blocks.delete(entry)
      }
    },
    isBlocked: (routeKey) => [...blocks].some((entry) => entry.routeKey === routeKey),
  }
}

const edgeSwipeBlocks = createRouteKeyBlockList()

export const blockEdgeSwipeBack = edgeSwipeBlocks.block

export function edgeSwipeBackBlocked(): boolean {
  return edgeSwipeBlocks.isBlocked(currentRoute.value.routeKey)
}
