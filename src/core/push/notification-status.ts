/*
 * Tells whether notifications reach this device and switches them on or off, for phone apps and
 * web pages alike. Each call first finds the channel kind, then goes to the native or the web
 * functions, and turns what they return or throw into a snapshot of status and reason. The toggles
 * read the status again after their work, so their result shows the state reached and not the one
 * hoped for. Switching off on a phone also needs a fixed order: set the off switch, unsubscribe,
 * wait for deliveries, then read.
 */
import { getPlugin, isPluginAvailable } from '@/platform/bridge'
import { markNativePushUserDisabled, whenNativePushDeliverySettled } from './deliver-token'
import {
  getNativePushPermission,
  hasNativePushSubscription,
  subscribeNativePush,
  unsubscribeNativePush,
} from './native-push'
import {
  detectNotificationChannelKind,
  isNativePushShell,
  type NotificationChannelKind,
} from './notification-channel'
import { clearNativePushUserDisabled } from './push-store'
import {
  hasWebPushSubscription,
  renewWebPushTarget,
  subscribeWebPush,
  unsubscribeWebPush,
  WebPushError,
  webPushPermission,
  type WebPushErrorCode,
} from './web-push'

type Status = 'on' | 'off' | 'permission_denied' | 'unsupported' | 'needs_pwa' | 'unavailable'

/**
 * The web code 'unsupported' is left out because failedSnapshot renames it to
 * 'unsupported_browser'.
 */
type Reason =
  | Exclude<WebPushErrorCode, 'unsupported'>
  | 'not_standalone_pwa'
  | 'unsupported_browser'
  | 'native_subscription_failed'

/** Whether notifications reach this device, and why not. */
export interface NotificationStatusSnapshot {
  status: Status
  channelKind: NotificationChannelKind
  /**
   * Set for failures and for hopeless channels; a status that was simply read has none, not even
   * 'permission_denied'.
   */
  reason?: Reason
}

export interface NotificationToggleResult {
  ok: boolean
  snapshot: NotificationStatusSnapshot
  /** For a toast. */
  userMessage: string
}

const NOT_ENABLED = '通知暂时没有开启成功，请稍后再试'
/**
 * 'off' is reached when subscribing returned false without throwing, as a failed Android
 * registration does.
 */
const ENABLE_MESSAGES: Record<Status, string> = {
  on: '已开启通知',
  needs_pwa: '请先添加到主屏幕后再开启',
  permission_denied: '请先在设置中允许通知',
  unsupported: '当前环境不支持通知',
  off: NOT_ENABLED,
  unavailable: NOT_ENABLED,
}

/**
 * Reasons that aren't listed become 'unavailable', for example 'native_subscription_failed'.
 */
const STATUS_OF_REASON: Partial<Record<Reason, Status>> = {
  permission_denied: 'permission_denied',
  not_standalone_pwa: 'needs_pwa',
  unsupported_browser: 'unsupported',
}

const isNative = (kind: NotificationChannelKind): boolean =>
  kind === 'ios-native' || kind === 'android-native'

function snapshotOf(channelKind: NotificationChannelKind, reason: Reason): NotificationStatusSnapshot {
  return { status: STATUS_OF_REASON[reason] ?? 'unavailable', channelKind, reason }
}

/**
 * Native errors all get one reason. On the web a WebPushError keeps its code, and any other error
 * counts as 'subscription_failed'.
 */
function failedSnapshot(channelKind: NotificationChannelKind, error: unknown): NotificationStatusSnapshot {
  if (isNative(channelKind)) return snapshotOf(channelKind, 'native_subscription_failed')
  const code = error instanceof WebPushError ? error.code : 'subscription_failed'
  return snapshotOf(channelKind, code === 'unsupported' ? 'unsupported_browser' : code)
}

/** Null where notifications are possible. */
function hopeless(channelKind: NotificationChannelKind): NotificationStatusSnapshot | null {
  if (channelKind === 'ios-web-needs-pwa') return snapshotOf(channelKind, 'not_standalone_pwa')
  if (channelKind === 'unsupported') return snapshotOf(channelKind, 'unsupported_browser')
  return null
}

export async function getNotificationStatus(): Promise<NotificationStatusSnapshot> {
  const channelKind = detectNotificationChannelKind()
  const native = isNative(channelKind)
  try {
    // The await inside the try matters: it lets a failed read end as a snapshot and not as a
    // rejection.
    return hopeless(channelKind) ?? { status: await readStatus(native), channelKind }
  } catch (error) {
    return failedSnapshot(channelKind, error)
  }
}

async function readStatus(native: boolean): Promise<Status> {
  const permission = native ? await getNativePushPermission() : webPushPermission()
  const subscribed = await (native ? hasNativePushSubscription() : hasWebPushSubscription())
  // A refused permission outranks a subscription, since one may be left from before the user
  // refused.
  if (permission === 'denied') return 'permission_denied'
  if (permission === 'unsupported') return 'unsupported'
  return subscribed ? 'on' : 'off'
}

export async function enableNotifications(): Promise<NotificationToggleResult> {
  const channelKind = detectNotificationChannelKind()
  const result = (snapshot: NotificationStatusSnapshot, subscribed: boolean) => ({
    ok: subscribed && snapshot.status === 'on',
    snapshot,
    userMessage: ENABLE_MESSAGES[snapshot.status],
  })
  const impossible = hopeless(channelKind)
  if (impossible) return result(impossible, false)
  try {
    const subscribed = isNative(channelKind) ? await subscribeNativePush() : await subscribeWebPush()
    // Just an explicit false counts as a failure. `ok` also needs the status 'on', so a token kept
    // from earlier can't make a failed registration look like a success.
    return result(await getNotificationStatus(), subscribed !== false)
  } catch (error) {
    return result(failedSnapshot(channelKind, error), false)
  }
}

export async function disableNotifications(): Promise<NotificationToggleResult> {
  const channelKind = detectNotificationChannelKind()
  const native = isNative(channelKind)
  // First of all, so that no registration on its way can bring this phone back.
  if (native) markNativePushUserDisabled()
  // Turns a failure into false, so that the steps below still run and can take the off switch
  // back.
  const removed = await unsubscribe(channelKind).then(
    () => true,
    () => false,
  )
  // An Android delivery under way may have reached the server already. It then removes its target
  // again or, if that fails, stores the token and clears the switch, so the status is final only
  // after it.
  if (native) await whenNativePushDeliverySettled()
  const snapshot: NotificationStatusSnapshot = removed
    ? await getNotificationStatus()
    : { status: 'unavailable', channelKind }
  // Unsubscribing may succeed while such a late delivery couldn't be undone; the status is then
  // 'on' and this counts as a failure.
  const ok = removed && snapshot.status !== 'on'
  // The server may still deliver, so the phone mustn't claim to be off, and later syncs must go
  // on.
  if (native && !ok) clearNativePushUserDisabled()
  return { ok, snapshot, userMessage: ok ? '已关闭通知' : '通知暂时没有关闭成功，请稍后再试' }
}

/**
 * Does nothing for channels that can't be subscribed, so switching off succeeds there.
 */
async function unsubscribe(channelKind: NotificationChannelKind): Promise<void> {
  if (isNative(channelKind)) await unsubscribeNativePush()
  else if (channelKind === 'web-push') await unsubscribeWebPush()
}

/** Gets ready, at an idle moment, what switching notifications on needs. */
export async function prewarmNotificationTransport(): Promise<void> {
  // A failure is dropped because this is mere preparation; phone apps skip it.
  if (detectNotificationChannelKind() === 'web-push') await renewWebPushTarget().catch(() => undefined)
}

const SETTINGS_PLUGIN = 'NotificationSettings'

export function canOpenSystemNotificationSettings(): boolean {
  return isNativePushShell() && isPluginAvailable(SETTINGS_PLUGIN)
}

/** Opens the phone's own page on this app's notifications. */
export async function openSystemNotificationSettings(): Promise<boolean> {
  // False means that there is no such page to open; a failure of the plugin itself rejects.
  if (!canOpenSystemNotificationSettings()) return false
  await getPlugin<{ open(): Promise<unknown> }>(SETTINGS_PLUGIN).open()
  return true
}
