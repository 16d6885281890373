/*
 * Talks to the phone makers' push plugins and decides which of them can be used. A maker is usable
 * when its plugin says that it is available and, except for Xiaomi and Vivo, when the server's
 * health answer says that its service is configured. Both answers are cached in this module, the
 * phone's for as long as the module lives and the server's for a limited time.
 */
import { detectPlatformRuntime, getPlugin } from '@/platform/bridge'
import { callApi } from '@/platform/call-api'
import { fieldsOf, trimmedText } from '@/platform/read-values'
import type { AndroidPushChannel } from './push-store'
import { rejectAfter } from '@/platform/within'

export type PushVendor = Exclude<AndroidPushChannel, 'fcm'>

interface VendorPlugin {
  isAvailable(): Promise<{ available?: unknown }>
  register(): Promise<{ regId?: unknown }>
  cancelPendingRegister(): Promise<unknown>
  unregister(): Promise<unknown>
}

export const VENDOR_PLUGINS: Record<PushVendor, string> = {
  xiaomi: 'XiaomiPush',
  vivo: 'VivoPush',
  oppo: 'OppoPush',
  honor: 'HonorPush',
  huawei: 'HuaweiPush',
}

const REGISTER_MS = 30_000
const HEALTH_MS = 5000
const CONFIGURED_MS = 60_000
/**
 * A failed question is repeated sooner than an answered one, so a short outage doesn't rule a
 * maker out for a full minute.
 */
const UNKNOWN_MS = 15_000

export const vendorPlugin = (vendor: PushVendor): VendorPlugin => getPlugin(VENDOR_PLUGINS[vendor])

const availability = new Map<PushVendor, boolean>()

/** Whether this phone comes from that maker, as its plugin says. */
export async function isVendorAvailable(vendor: PushVendor): Promise<boolean> {
  const { nativeShell, platform } = detectPlatformRuntime()
  if (!nativeShell || platform !== 'android') return false
  const known = availability.get(vendor)
  if (known !== undefined) return known
  try {
    // Just a real `true` counts; a 'no' is cached as well, but an error isn't.
    const available = (await vendorPlugin(vendor).isAvailable()).available === true
    availability.set(vendor, available)
    return available
  } catch {
    return false // asked again next time
  }
}

const configured = new Map<PushVendor, { answer: boolean; until: number }>()

/** Whether the server can send through that maker's service. */
async function isVendorConfigured(vendor: PushVendor): Promise<boolean> {
  // Taken before the request, so its duration counts: a failure that took 5 seconds is kept for 10
  // more.
  const startedAt = Date.now()
  const known = configured.get(vendor)
  if (known && startedAt < known.until) return known.answer
  const answer = await askServerAbout(vendor)
  configured.set(vendor, {
    answer: answer ?? false,
    until: startedAt + (answer === null ? UNKNOWN_MS : CONFIGURED_MS),
  })
  // An unreachable server counts as not configured, so registration passes over this maker.
  return answer ?? false
}

/** Null when the server can't be asked. */
async function askServerAbout(vendor: PushVendor): Promise<boolean | null> {
  try {
    const { ok, fields } = await callApi('/v1/health', { token: null, limitMs: HEALTH_MS })
    // For 'oppo' this reads runtimeConfig.oppoPush.configured.
    return ok ? fieldsOf(fieldsOf(fields.runtimeConfig)[`${vendor}Push`]).configured === true : null
  } catch {
    return null
  }
}

/** Xiaomi and Vivo need nothing of the server. */
export async function isVendorUsable(vendor: PushVendor): Promise<boolean> {
  // The phone is asked first, so the server isn't troubled about makers that it doesn't come from.
  if (!(await isVendorAvailable(vendor))) return false
  return vendor === 'xiaomi' || vendor === 'vivo' || isVendorConfigured(vendor)
}

/** The phone's token at its maker's push service, '' when it gives none. */
export async function registerWithVendor(vendor: PushVendor): Promise<string> {
  const plugin = vendorPlugin(vendor)
  try {
    const answer = await rejectAfter(plugin.register(), REGISTER_MS, `${vendor} push registration timeout`)
    return trimmedText(answer?.regId)
  } catch (error) {
    // After the time limit the plugin may still be waiting, so it is told to stop, except on Vivo.
    // The first error is passed on whether or not that works.
    if (vendor !== 'vivo') plugin.cancelPendingRegister().catch(() => undefined)
    throw error
  }
}
