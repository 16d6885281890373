/**
 * Shows notifications as tappable cards in one tray laid over the page. The tray element is made
 * once, joins the document with the first card and leaves it when cleared. A tap only runs the
 * given callback; the card stays until the tray is cleared.
 */
export interface PhoneNotification {
  notificationId: string
  title: string
  body: string
}

const TRAY = `position:fixed;inset:40px 10px auto;z-index:2147483647;display:grid;gap:8px;max-width:420px;margin:auto`
const CARD = `display:grid;grid-template-columns:40px 1fr;column-gap:12px;padding:12px 14px;border:0;border-radius:22px;
  background:#ffffffe8;color:#1c1b19;text-align:start;font:15px/1.35 system-ui;box-shadow:0 8px 30px #0004`
const ICON =
  'grid-row:span 2;width:40px;height:40px;border-radius:10px;background:url(/brand-icon.png) center/cover'

const tray = document.createElement('div')
tray.setAttribute('role', 'region')
tray.setAttribute('aria-label', '手机通知')
tray.style.cssText = TRAY

/** Lays a notification on the phone's own screen. */
export function showNotification({ title, body }: PhoneNotification, onTap: () => void): void {
  const card = document.createElement('button')
  card.style.cssText = CARD
  const icon = document.createElement('span')
  icon.style.cssText = ICON
  const name = document.createElement('b')
  name.textContent = title
  const words = document.createElement('span')
  words.textContent = body
  card.append(icon, name, words)
  card.onclick = onTap
  // The newest card goes on top.
  tray.prepend(card)
  // Appending a tray that is already in the document moves it to the end and adds no second one.
  document.documentElement.append(tray)
}

export function clearNotifications(): void {
  // The tray element is reused, so without emptying it the old cards would come back with the next
  // notification.
  tray.replaceChildren()
  tray.remove()
}
