import { computed, type ComputedRef } from 'vue'
import { useRouteFrameKey } from '@/shell/navigation/route-frame-key'
import { currentRoute } from '@/shell/navigation/route-stack'

/** Whether the page that asks is the one in front. Work that ends later must not close another one. */
export function useIsTopPage(): ComputedRef<boolean> {
  const routeKey = useRouteFrameKey()
  return computed(() => currentRoute.value.routeKey === routeKey)
}
