/*
 * Subscribes the phone app to push notifications, renews that subscription and ends it. Every
 * entry point first asks pushPlatform and does nothing in a browser. An iPhone has a single token,
 * from the platform's plugin, while Android leaves the choice of service to
 * syncAndroidPushChannel. Both paths store the token once the server has taken it, and that stored
 * token is what later counts as a subscription and what unsubscribing names to the server.
 */
import { unregisterDeliveryTarget, type NativePushChannel } from '@/core/engagement/delivery-targets-api'
import { detectPlatformRuntime } from '@/platform/bridge'
import { syncAndroidPushChannel } from './android-registration'
import { deliverPushToken } from './deliver-token'
import { platformPush, requestPlatformToken } from './platform-push'
import {
  ANDROID_CHANNELS,
  clearNativePushUserDisabled,
  forgetToken,
  getOrCreateNativePushDeviceId,
  isPushUserDisabled,
  storedToken,
  type AndroidPushChannel,
} from './push-store'
import { vendorPlugin } from './vendor-push'

export type NativePushPermission = 'granted' | 'denied' | 'default' | 'unsupported'

/** In the order in which a phone that knows no token of its own has its targets removed. */
const CHANNELS_BY_DEVICE: AndroidPushChannel[] = ['fcm', 'vivo', 'xiaomi', 'oppo', 'honor', 'huawei']

function pushPlatform(): 'ios' | 'android' | null {
  const { nativeShell, platform } = detectPlatformRuntime()
  return nativeShell && platform !== 'web' ? platform : null
}

/**
 * Whatever else the plugin reports, even nothing, counts as not decided yet.
 */
const permissionOf = ({ receive }: { receive?: unknown }): NativePushPermission =>
  receive === 'granted' || receive === 'denied' ? receive : 'default'

export async function getNativePushPermission(): Promise<NativePushPermission> {
  return pushPlatform() ? permissionOf(await platformPush().checkPermissions()) : 'unsupported'
}

export async function hasNativePushSubscription(): Promise<boolean> {
  const platform = pushPlatform()
  if (!platform || (await getNativePushPermission()) !== 'granted') return false
  const channels: NativePushChannel[] = platform === 'ios' ? ['apns'] : ANDROID_CHANNELS
  // Goes by what the phone has stored; the server isn't asked. An empty string means no token.
  return channels.some(storedToken)
}

/** Asks for the permission and registers; true when the server can reach this phone. */
export async function subscribeNativePush(): Promise<boolean> {
  const platform = pushPlatform()
  if (!platform || permissionOf(await platformPush().requestPermissions()) !== 'granted') return false
  // Must come before the delivery, which does nothing while the switch is off, and after the
  // permission, so that a refusal leaves the user's choice as it was.
  clearNativePushUserDisabled()
  return platform === 'ios' ? deliverAppleToken() : syncAndroidPushChannel()
}

/** Tokens change, and so does the user who is signed in: tells the server the current state. */
export async function syncNativePushTargetForCurrentUser(): Promise<void> {
  const platform = pushPlatform()
  // Checks the permission without asking for it, so the user sees no prompt.
  if (!platform || isPushUserDisabled() || (await getNativePushPermission()) !== 'granted') return
  await (platform === 'ios' ? deliverAppleToken() : syncAndroidPushChannel())
}

async function deliverAppleToken(): Promise<boolean> {
  // A failure here reaches the caller, unlike on Android, where it becomes false.
  const token = await requestPlatformToken()
  if (token) await deliverPushToken('apns', token)
  return Boolean(token)
}

/** Takes this phone off the server's list; fails when the server does. */
export async function unsubscribeNativePush(): Promise<void> {
  const platform = pushPlatform()
  if (platform === 'ios') await unsubscribeApple()
  if (platform === 'android') await unsubscribeAndroid()
}

async function unsubscribeApple(): Promise<void> {
  const target = storedToken('apns')
  // The server comes first: if it fails, the token stays stored and the phone still says that it
  // is subscribed.
  await unregisterDeliveryTarget({
    channel: 'apns',
    ...(target ? { target } : { deviceId: getOrCreateNativePushDeviceId() }),
  })
  await platformPush()
    .unregister()
    .catch(() => undefined)
  forgetToken('apns')
}

async function unsubscribeAndroid(): Promise<void> {
  const registered = ANDROID_CHANNELS.filter(storedToken)
  for (const channel of registered) {
    // A failure ends the loop with this token and those after it still stored, so the next attempt
    // takes up from here.
    await unregisterDeliveryTarget({ channel, target: storedToken(channel) })
    forgetToken(channel)
    await leaveService(channel).catch(() => undefined)
  }
  // Uses the list made before the loop, as the tokens themselves are forgotten by now.
  if (registered.length) return
  const deviceId = getOrCreateNativePushDeviceId()
  for (const channel of CHANNELS_BY_DEVICE) await unregisterDeliveryTarget({ channel, deviceId })
}

/**
 * Async, so that a plugin that throws at once also ends as a rejection, which the caller ignores.
 */
async function leaveService(channel: AndroidPushChannel): Promise<unknown> {
  if (channel === 'oppo') return undefined // its plugin can't
  return channel === 'fcm' ? platformPush().unregister() : vendorPlugin(channel).unregister()
}
