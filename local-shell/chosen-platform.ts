const KEY = 'local-phone.platform'

/** `?shell=android`, `ios` or `none`. The choice lasts as long as the tab, since the app rewrites its address. */
export function chosenPlatform(): 'android' | 'ios' | null {
  const asked = new URLSearchParams(location.search).get('shell')
  if (asked !== null) sessionStorage.setItem(KEY, asked)
  const chosen = asked ?? sessionStorage.getItem(KEY)
  return chosen === 'android' || chosen === 'ios' ? chosen : null
}
