import { apiOrigin } from './api-origin'
import { detectPlatformRuntime, type PlatformRuntime } from './bridge'
import { getCachedDeviceSnapshot } from './startup-recovery'

export const DEVICE_MANUFACTURER_HEADER = 'x-cw-manufacturer'

const MAKERS =
  /\b(honor|huawei|harmony|xiaomi|redmi|poco|blackshark|vivo|iqoo|oppo|realme|oneplus|one\s+plus)\b/i

let resolved = ''
let installed = false

export function manufacturerFromUa(userAgent: string): string {
  return MAKERS.exec(userAgent)?.[0].replace(/\s/g, '') ?? ''
}

export function manufacturerFromSnapshot({ modelName }: Record<string, unknown>): string {
  return typeof modelName === 'string' ? (modelName.trim().split(/\s+/)[0] ?? '') : ''
}

export function manufacturerForRuntime(
  { nativeShell, platform }: PlatformRuntime,
  { snapshot, userAgent = '' }: { snapshot?: Record<string, unknown>; userAgent?: string } = {},
): string {
  if (!nativeShell || platform === 'web') return 'web'
  if (platform === 'ios') return 'Apple'
  return (snapshot && manufacturerFromSnapshot(snapshot)) || manufacturerFromUa(userAgent)
}

/** From now on every request to the own back end names the maker of the device. */
export function installDeviceManufacturerHeader(): void {
  if (installed || typeof window === 'undefined' || typeof window.fetch !== 'function') return
  installed = true
  const previous = window.fetch.bind(window)
  window.fetch = (input, init) => {
    const manufacturer = currentManufacturer()
    if (!manufacturer || !goesToApi(input)) return previous(input, init)
    const headers = new Headers(init?.headers ?? (input instanceof Request ? input.headers : undefined))
    if (!headers.has(DEVICE_MANUFACTURER_HEADER)) headers.set(DEVICE_MANUFACTURER_HEADER, manufacturer)
    return previous(input, { ...init, headers })
  }
}

/** Resolves when the maker is known, or won't be known better than from the user agent. */
export async function hydrateDeviceManufacturer(): Promise<void> {
  installDeviceManufacturerHeader()
  const runtime = detectPlatformRuntime()
  const needsSnapshot = runtime.nativeShell && runtime.platform === 'android'
  resolved = needsSnapshot
    ? manufacturerFromSnapshot(await getCachedDeviceSnapshot())
    : manufacturerForRuntime(runtime)
}

export const installUgcReviewManufacturerHeader = installDeviceManufacturerHeader
export const hydrateUgcReviewManufacturer = hydrateDeviceManufacturer

function currentManufacturer(): string {
  const { userAgent } = navigator
  return resolved || (userAgent ? manufacturerForRuntime(detectPlatformRuntime(), { userAgent }) : '')
}

function goesToApi(input: RequestInfo | URL): boolean {
  const url = input instanceof Request ? input.url : String(input)
  try {
    const origin = apiOrigin()
    return url === origin || url.startsWith(`${origin}/`)
  } catch {
    return false
  }
}
