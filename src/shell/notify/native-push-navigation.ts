/*
 * Turns taps on the phone's notifications into navigation inside the app. Ids arrive by the tap
 * event, by asking the launch plugin and, on Android, by that plugin's own event; all of them pass
 * through one filter that drops blanks and repeats before they are queued for opening. The
 * listeners are set up once per document, and a failing plugin call is swallowed so that the
 * others still work.
 */
import { PUSH_PLUGIN } from '@/core/push/push-store'
import { hasAuthSession } from '@/platform/auth-session'
import { addPluginListener, detectPlatformRuntime, getPlugin } from '@/platform/bridge'
import { enqueueNotificationNavigation } from './notification-routing'
import { syncPushTarget } from './use-notifications'

const LAUNCH_PLUGIN = 'NativePushLaunch'
/** A tap that launches the app is reported twice. */
const REPEAT_MS = 2500

interface LaunchPlugin {
  consumeLaunchNotification(): Promise<{ notificationId?: unknown }>
}

let installed = false
let last = { id: '', at: 0 }

function dispatch(notificationId: unknown): void {
  const id = typeof notificationId === 'string' ? notificationId.trim() : ''
  const now = Date.now()
  // An id reported at 0 ms and again at 800 ms opens once; at 2500 ms it counts as a new tap. Only
  // the latest id is remembered, and a dropped repeat doesn't extend the time.
  if (!id || (id === last.id && now - last.at < REPEAT_MS)) return
  last = { id, at: now }
  enqueueNotificationNavigation(id)
}

async function consumeLaunchNotification(): Promise<void> {
  const launch = await getPlugin<LaunchPlugin>(LAUNCH_PLUGIN).consumeLaunchNotification()
  dispatch(launch?.notificationId)
}

interface TapEvent {
  notification?: { data?: { notificationId?: unknown } }
}

/** Lets a tapped notification of the phone lead into the app. */
export async function initNativePushNavigation(): Promise<void> {
  const { nativeShell, platform } = detectPlatformRuntime()
  if (installed || !nativeShell || platform === 'web') return
  // Set before any plugin is called, so a second call can't add the listeners twice.
  installed = true
  const quietly = (work: Promise<unknown>) => void work.catch(() => undefined)
  quietly(
    addPluginListener<TapEvent>(PUSH_PLUGIN, 'pushNotificationActionPerformed', ({ notification }) =>
      dispatch(notification?.data?.notificationId),
    ),
  )
  if (platform === 'android') followAndroid(quietly)
  quietly(consumeLaunchNotification())
}

async function listenForNewTokens(): Promise<void> {
  const push = await import('@/core/push/android-registration')
  await Promise.all([push.listenForNewTokens('huawei'), push.listenForNewTokens('oppo')])
}

function followAndroid(quietly: (work: Promise<unknown>) => void): void {
  quietly(listenForNewTokens())
  quietly(
    addPluginListener<{ notificationId?: unknown }>(
      LAUNCH_PLUGIN,
      'launchNotification',
      ({ notificationId }) => dispatch(notificationId),
    ),
  )
  quietly(
    addPluginListener<{ isActive?: unknown }>('App', 'appStateChange', ({ isActive }) => {
      // The event also comes when the app leaves the front. On return, a tap may have brought it
      // back, so the launch plugin is asked again; the push target is synced only with a session.
      if (!isActive) return
      quietly(consumeLaunchNotification())
      if (hasAuthSession()) quietly(syncPushTarget())
    }),
  )
}
