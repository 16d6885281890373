import { fetchNotification, markRead } from '@/core/engagement/notifications-api'

const FRAGMENT = '#notificationId='

/** One notification waits at most: the one tapped last. */
let pendingId = ''
let ready = false
let busy = false

/** Opens the notification as soon as the app can show its page. */
export function enqueueNotificationNavigation(notificationId: string): void {
  const id = notificationId.trim()
  if (!id) return
  pendingId = id
  void consumePendingNotificationAction()
}

export function setNotificationNavigationReady(isReady: boolean): void {
  ready = isReady
  if (ready) void consumePendingNotificationAction()
}

export function hasPendingNotificationNavigation(): boolean {
  return Boolean(pendingId) || busy
}

export async function consumePendingNotificationAction(): Promise<void> {
  while (ready && !busy && pendingId) {
    const id = pendingId
    pendingId = ''
    busy = true
    await openNotification(id).catch((error: unknown) => {
      console.warn('[cw-notify] notification not opened', error)
    })
    busy = false
  }
}

async function openNotification(notificationId: string): Promise<void> {
  const { id, readAt, category, action } = await fetchNotification(notificationId)
  // A finished wish stays unread until its character has been seen.
  if (!readAt && category !== 'tuijian_wish_ready') markRead(id).catch(() => undefined)
  const { applyNotificationAction } = await import('@/core/root/apply-notification-action')
  await applyNotificationAction(action)
}

/** Web notifications bring their id in the page's address, or by the service worker when a page is open. */
export function listenSwPushNavigate(): void {
  const id = takeNotificationIdFromAddress()
  if (id) enqueueNotificationNavigation(id)
  if (!('serviceWorker' in navigator)) return
  navigator.serviceWorker.addEventListener('message', ({ data }: MessageEvent<unknown>) => {
    const { type, notificationId } = Object(data) as { type?: unknown; notificationId?: unknown }
    if (type === 'push.navigate' && typeof notificationId === 'string') {
      enqueueNotificationNavigation(notificationId)
    }
  })
}

function takeNotificationIdFromAddress(): string {
  const { hash, pathname, search } = window.location
  if (!hash.startsWith(FRAGMENT)) return ''
  try {
    const id = decodeURIComponent(hash.slice(FRAGMENT.length)).trim()
    if (id) history.replaceState(history.state, '', pathname + search)
    return id
  } catch {
    return '' // half an escape names nothing
  }
}
