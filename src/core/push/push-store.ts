/*
 * Keeps this phone's push state in local storage: a token for each channel, the user's off switch
 * and a device ID. A stored token stands for a registration that the server has accepted, so it is
 * written after the server's answer and removed when the server has let the phone go.
 */
import type { NativePushChannel } from '@/core/engagement/delivery-targets-api'
import { newClientId } from '@/platform/client-ids'
import { LocalStorageAdapter } from '@/platform/storage'

/** The bridge's own push plugin: Apple's service on iPhones, Google's on Android. */
export const PUSH_PLUGIN = 'PushNotifications'

export type AndroidPushChannel = Exclude<NativePushChannel, 'apns'>

const TOKEN_KEYS: Record<NativePushChannel, string> = {
  xiaomi: 'cw.nativePush.xiaomiRegId',
  vivo: 'cw.nativePush.vivoRegId',
  oppo: 'cw.nativePush.oppoRegId',
  honor: 'cw.nativePush.honorToken',
  huawei: 'cw.nativePush.huaweiToken',
  fcm: 'cw.nativePush.fcmToken',
  apns: 'cw.nativePush.apnsToken',
}
const DISABLED_KEY = 'cw.nativePush.userDisabled'
const DEVICE_ID_KEY = 'cw.nativePush.deviceId'

/**
 * Unsubscribing goes through the stored tokens in this order.
 */
export const ANDROID_CHANNELS: AndroidPushChannel[] = ['xiaomi', 'vivo', 'oppo', 'honor', 'huawei', 'fcm']

const store = new LocalStorageAdapter()

export function storedToken(channel: NativePushChannel): string {
  return store.getItem(TOKEN_KEYS[channel]) ?? ''
}

export function forgetToken(channel: NativePushChannel): void {
  store.removeItem(TOKEN_KEYS[channel])
}

/** An Android phone has one channel at a time. */
export function storeToken(channel: NativePushChannel, token: string): void {
  // Storing an fcm token after a xiaomi one leaves just fcm; an apns token touches no other.
  store.setItem(TOKEN_KEYS[channel], token)
  if (channel === 'apns') return
  for (const other of ANDROID_CHANNELS) if (other !== channel) forgetToken(other)
}

/** The user has switched notifications off on this phone. */
export function isPushUserDisabled(): boolean {
  return store.getItem(DISABLED_KEY) === '1'
}

export function storePushUserDisabled(): void {
  store.setItem(DISABLED_KEY, '1')
}

export function clearNativePushUserDisabled(): void {
  store.removeItem(DISABLED_KEY)
}

export function getOrCreateNativePushDeviceId(): string {
  // A blank ID counts as none and is replaced. Forgetting tokens leaves the ID alone, so targets
  // can still be removed by it.
  const known = store.getItem(DEVICE_ID_KEY)?.trim()
  if (known) return known
  const id = newClientId()
  store.setItem(DEVICE_ID_KEY, id)
  return id
}
