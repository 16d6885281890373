import { watch } from 'vue'
import { useShellNavigation } from '@/shell/navigation/use-shell-navigation'

/** What lies above a page doesn't stay when another page covers it. */
export function closeOnRouteLeave(routeKey: string, isOpen: () => boolean, close: () => void): void {
  const { currentRoute } = useShellNavigation()
  watch(
    () => currentRoute.value.routeKey,
    (top) => {
      if (top !== routeKey && isOpen()) close()
    },
  )
}
