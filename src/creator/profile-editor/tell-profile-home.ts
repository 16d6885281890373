/*
 * Refreshes the nearest profile or moments page in the route stack by patching its props.
 */
import { useShellNavigation } from '@/shell/navigation/use-shell-navigation'

/** The character's home page below reads it again. */
export function tellProfileHome(returnTab?: string): void {
  const { routeStack, patchRouteProps } = useShellNavigation()
  const home = routeStack.value.findLast(
    ({ appId, pageName }) =>
      (appId === 'char_manager' && pageName === 'Profile') ||
      (appId === 'character_moment' && pageName === 'Layout'),
  )
  if (!home) return
  const initialTab = returnTab === 'moment' ? 'moment' : 'profile'
  // The current time serves as a token that differs from the last one, so the props change even
  // when the tab doesn't.
  patchRouteProps(home.routeKey, { initialTab, profileRefreshToken: Date.now() })
}
