import { apiUrl } from '@/platform/api-origin'
import { detectPlatformRuntime, getPlugin } from '@/platform/bridge'
import type { AndroidPushChannel } from './push-store'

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
const UNKNOWN_MS = 15_000

export const vendorPlugin = (vendor: PushVendor): VendorPlugin =>
  getPlugin<VendorPlugin>(VENDOR_PLUGINS[vendor])

export const tokenOf = (value: unknown): string => (typeof value === 'string' ? value.trim() : '')

const availability = new Map<PushVendor, boolean>()

/** Whether this phone comes from that maker, as its plugin says. */
export async function isVendorAvailable(vendor: PushVendor): Promise<boolean> {
  const { nativeShell, platform } = detectPlatformRuntime()
  if (!nativeShell || platform !== 'android') return false
  const known = availability.get(vendor)
  if (known !== undefined) return known
  try {
    const available = (await vendorPlugin(vendor).isAvailable()).available === true
    availability.set(vendor, available)
    return available
  } catch {
    return false // asked again next time
  }
}

type ConfiguredVendor = 'oppo' | 'honor' | 'huawei'

const configured = new Map<ConfiguredVendor, { answer: boolean; until: number }>()

/** Whether the server can send through that maker's service. */
async function isVendorConfigured(vendor: ConfiguredVendor): Promise<boolean> {
  const startedAt = Date.now()
  const known = configured.get(vendor)
  if (known && startedAt < known.until) return known.answer
  let answer = false
  let holds = CONFIGURED_MS
  try {
    const response = await fetch(apiUrl('/v1/health'), { signal: AbortSignal.timeout(HEALTH_MS) })
    if (!response.ok) throw new Error(`health_http_${response.status}`)
    const health = Object(await response.json().catch(() => null)) as { runtimeConfig?: unknown }
    const config = Object(health.runtimeConfig) as Record<string, { configured?: unknown } | undefined>
    answer = config[`${vendor}Push`]?.configured === true
  } catch {
    holds = UNKNOWN_MS
  }
  configured.set(vendor, { answer, until: startedAt + holds })
  return answer
}

/** Xiaomi and Vivo need nothing of the server. */
export async function isVendorUsable(vendor: PushVendor): Promise<boolean> {
  if (!(await isVendorAvailable(vendor))) return false
  return vendor === 'xiaomi' || vendor === 'vivo' || isVendorConfigured(vendor)
}

/** The phone's token at its maker's push service, '' when it gives none. */
export async function registerWithVendor(vendor: PushVendor): Promise<string> {
  const plugin = vendorPlugin(vendor)
  let timer: ReturnType<typeof setTimeout> | undefined
  const limit = new Promise<never>((_resolve, reject) => {
    timer = setTimeout(() => reject(new Error(`${vendor} push registration timeout`)), REGISTER_MS)
  })
  try {
    return tokenOf((await Promise.race([plugin.register(), limit]))?.regId)
  } catch (error) {
    if (vendor !== 'vivo') plugin.cancelPendingRegister().catch(() => undefined)
    throw error
  } finally {
    clearTimeout(timer)
  }
}
