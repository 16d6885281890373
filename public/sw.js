// Shows the notifications that arrive while the app is closed, and leads from one back into the app.
const APP = '/app/'

// A new worker takes over at once instead of waiting until the pages of the old one are closed.
self.addEventListener('install', () => self.skipWaiting())
self.addEventListener('activate', (event) => event.waitUntil(self.clients.claim()))

self.addEventListener('push', (event) => {
  const message = readMessage(event.data)
  if (!message) return
  const { title, body, icon, tag, notificationId } = message
  event.waitUntil(
    self.registration.showNotification(title || 'Corvane', {
      body: body || '',
      ...(icon && { icon }),
      ...(tag && { tag, renotify: true }),
      ...(notificationId && { data: { notificationId } }),
    }),
  )
})

self.addEventListener('notificationclick', (event) => {
  // A click alone does not close a notification.
  event.notification.close()
  event.waitUntil(openApp(event.notification.data?.notificationId))
})

async function openApp(notificationId) {
  // Pages loaded before this worker took control count as well, or a second window would open
  // beside them.
  const pages = await self.clients.matchAll({ type: 'window', includeUncontrolled: true })
  const open = pages.find((page) => page.url.includes('/app') && 'focus' in page)
  if (open) {
    // An open page is told by message and keeps its address; only a new window gets the id in the
    // hash.
    if (typeof notificationId === 'string') open.postMessage({ type: 'push.navigate', notificationId })
    return open.focus()
  }
  // An id that is a number works here too: 42 opens /app/#notificationId=42.
  const id = String(notificationId ?? '').trim()
  return self.clients.openWindow(id ? `${APP}#notificationId=${encodeURIComponent(id)}` : APP)
}

function readMessage(data) {
  try {
    return data?.json()
  } catch {
    return null // not one of ours
  }
}
