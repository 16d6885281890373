import { addPluginListener } from '@/platform/bridge'
import { trimmedText } from '@/platform/read-values'
import { deliverPushToken } from './deliver-token'
import { platformPush, requestPlatformToken } from './platform-push'
import { isPushUserDisabled, storedToken, type AndroidPushChannel } from './push-store'
import {
  isVendorAvailable,
  isVendorUsable,
  registerWithVendor,
  VENDOR_PLUGINS,
  type PushVendor,
} from './vendor-push'

/** In the order in which a phone is asked for them; Google's service serves all others. */
const VENDORS: PushVendor[] = ['xiaomi', 'vivo', 'oppo', 'honor', 'huawei']

let running: Promise<boolean> | null = null

/** Registers this phone with its push service and the server; false when that failed. */
export function syncAndroidPushChannel(): Promise<boolean> {
  running ??= register().finally(() => {
    running = null
  })
  return running
}

async function register(): Promise<boolean> {
  for (const vendor of VENDORS) {
    if (!(await isVendorUsable(vendor))) continue
    await listenForNewTokens(vendor)
    if (await deliverFrom(vendor, () => registerWithVendor(vendor))) return true
    // Only Vivo's phones also reach another service.
    if (vendor !== 'vivo') return false
  }
  return deliverFrom('fcm', requestPlatformToken)
}

async function deliverFrom(channel: AndroidPushChannel, ask: () => Promise<string>): Promise<boolean> {
  try {
    const token = await ask()
    if (token) await deliverPushToken(channel, token)
    return Boolean(token)
  } catch {
    return false
  }
}

const listening = new Set<PushVendor>()

/** Two makers hand out new tokens at any time. */
export async function listenForNewTokens(vendor: PushVendor): Promise<void> {
  if ((vendor !== 'oppo' && vendor !== 'huawei') || listening.has(vendor)) return
  if (!(await isVendorAvailable(vendor)) || listening.has(vendor)) return
  listening.add(vendor)
  await addPluginListener<{ regId?: unknown }>(VENDOR_PLUGINS[vendor], 'token', ({ regId }) => {
    takeNewToken(vendor, trimmedText(regId)).catch(() => undefined)
  }).catch(() => listening.delete(vendor))
}

async function takeNewToken(vendor: PushVendor, token: string): Promise<void> {
  if (!token || isPushUserDisabled() || !(await isVendorUsable(vendor))) return
  const { receive } = await platformPush().checkPermissions()
  if (receive !== 'granted' || isPushUserDisabled() || token === storedToken(vendor)) return
  await deliverPushToken(vendor, token)
}
