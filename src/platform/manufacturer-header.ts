/*
 * Adds the device maker to back end calls as a header. Hydration registers the header source first
 * and then stores the best known maker in module state; until that is filled, each call derives
 * the maker from the runtime and the user agent.
 */
import { detectPlatformRuntime, type PlatformRuntime } from './bridge'
import { addCallHeaders } from './call-api'
import { getCachedDeviceSnapshot } from './startup-recovery'

export const DEVICE_MANUFACTURER_HEADER = 'x-cw-manufacturer'

const MAKERS =
  /\b(honor|huawei|harmony|xiaomi|redmi|poco|blackshark|vivo|iqoo|oppo|realme|oneplus|one\s+plus)\b/i

/**
 * Empty means not known yet, or that the snapshot named no maker; both lead to the user agent.
 */
let resolved = ''

export function manufacturerFromUa(userAgent: string): string {
  // The first maker in the text wins and keeps its spelling. Inner blanks are removed, so 'One
  // Plus' becomes 'OnePlus'.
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
  // The snapshot reader answers '' for no maker, so || is needed here; ?? would keep the empty
  // text and skip the user agent.
  return (snapshot && manufacturerFromSnapshot(snapshot)) || manufacturerFromUa(userAgent)
}

/** From now on every request to the own back end names the maker of the device. */
export function installDeviceManufacturerHeader(): void {
  addCallHeaders(manufacturerHeader)
}

function manufacturerHeader(): Record<string, string> {
  const manufacturer = currentManufacturer()
  // With no known maker the header is left out rather than sent empty.
  return manufacturer ? { [DEVICE_MANUFACTURER_HEADER]: manufacturer } : {}
}

/** Resolves when the maker is known, or won't be known better than from the user agent. */
export async function hydrateDeviceManufacturer(): Promise<void> {
  // Registered before the await below, so calls made while the snapshot is being read already
  // carry the maker from the user agent.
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
