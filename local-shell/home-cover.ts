const cover = document.createElement('button')
cover.setAttribute('aria-label', '打开 Velmora')
cover.style.cssText =
  'position:fixed;inset:0;z-index:2147483647;border:0;background:#20242c url(/brand-icon.png) center/72px no-repeat'

/** The phone's home screen with the app's icon on it, while the app is minimised. */
export function showHomeScreen(visible: boolean, open: () => void): void {
  cover.onclick = open
  if (visible) document.documentElement.append(cover)
  else cover.remove()
}
