import { useShellNavigation } from '@/shell/navigation/use-shell-navigation'

/** Lets the page from which an editor was opened load its list again; any other page isn't told. */
export function tellPageBelow(routeKey: string, appId: string, pageName: string, tokenName: string): void {
  const { routeStack, patchRouteProps } = useShellNavigation()
  const stack = routeStack.value
  const below = stack[stack.findIndex((entry) => entry.routeKey === routeKey) - 1]
  if (below?.appId === appId && below.pageName === pageName) {
    patchRouteProps(below.routeKey, { [tokenName]: Date.now() })
  }
}
