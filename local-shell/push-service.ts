import { clearNotifications, showNotification, type PhoneNotification } from './notification-tray'
import type { Phone } from './phone-plugin'

const PERMISSION_KEY = 'local-phone.push-permission'
const TOKEN_KEY = 'local-phone.push-token'
/** Outlives the page, since a tap may start the app anew. */
const LAUNCH_KEY = 'local-phone.launch-notification'

let stream: EventSource | null = null

/** "granted", "denied", or "prompt" while the owner hasn't been asked. */
export function pushPermission(): string {
  return localStorage.getItem(PERMISSION_KEY) ?? 'prompt'
}

export function setPushPermission(allowed: boolean): void {
  localStorage.setItem(PERMISSION_KEY, allowed ? 'granted' : 'denied')
}

/**
 * In place of Apple's, Google's or the maker's push service: brings what the local back end sends.
 * `onTap` says whether the app has heard of it.
 */
export function registerForPushes(phone: Phone, onTap: (notificationId: string) => boolean): string {
  const token = localStorage.getItem(TOKEN_KEY) ?? crypto.randomUUID()
  localStorage.setItem(TOKEN_KEY, token)
  if (stream) return token
  stream = new EventSource(`/local/phone-push/${token}`)
  stream.onmessage = ({ data }: MessageEvent<string>) => {
    // The app in front shows its own.
    if (phone.isActive()) return
    const notification = JSON.parse(data) as PhoneNotification
    showNotification(notification, () => {
      sessionStorage.setItem(LAUNCH_KEY, notification.notificationId)
      phone.setActive(true)
      // An app that was told of the tap doesn't ask for it later.
      if (onTap(notification.notificationId)) takeLaunchNotification()
    })
  }
  phone.onActiveChange((active) => active && clearNotifications())
  return token
}

export function unregisterFromPushes(): void {
  stream?.close()
  stream = null
  localStorage.removeItem(TOKEN_KEY)
}

/** The notification that brought the user here, once. */
export function takeLaunchNotification(): string {
  const id = sessionStorage.getItem(LAUNCH_KEY) ?? ''
  sessionStorage.removeItem(LAUNCH_KEY)
  return id
}
