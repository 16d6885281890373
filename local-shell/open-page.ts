const KEY = 'local-phone.open'
const MODULE = '/app/src/shell/navigation/use-shell-navigation.ts'

/**
 * `?open=app/Page&props={…}` opens that page once the phone stands, and again after each reload of the tab;
 * `?open=` forgets it. Only the dev server knows the navigator by its module.
 */
export function openAskedPage(): void {
  const search = new URLSearchParams(location.search)
  if (search.has('open')) sessionStorage.setItem(KEY, search.toString())
  const asked = new URLSearchParams(sessionStorage.getItem(KEY) ?? '')
  const [appId, pageName = 'Layout'] = (asked.get('open') ?? '').split('/')
  if (!appId) return sessionStorage.removeItem(KEY)
  const props = JSON.parse(asked.get('props') || '{}') as Record<string, unknown>
  const timer = setInterval(async () => {
    if (!document.querySelector('.stack-viewport__frame.is-active')) return
    clearInterval(timer)
    if (!document.querySelector('script[src$="/@vite/client"]')) return
    const { useShellNavigation } = await import(/* @vite-ignore */ MODULE)
    const { currentRoute, navigate } = useShellNavigation()
    if (currentRoute.value.appId !== appId || currentRoute.value.pageName !== pageName) {
      navigate(appId, pageName, props)
    }
  }, 100)
}
