/*
 * Sorts a device into a quality tier by its graphics card and a few browser signs, and notes the
 * reasons. It begins at high; software rendering lowers that to medium, and a single weakness sets
 * low whatever came before. Modest signs count only where no weakness was found, and lead to
 * medium. The reasons are never empty, as a device without findings gets 'capable-device'.
 */
import type { GpuProbe } from './gpu-probe'
import type { QualityTier } from './quality-profiles'

/** What the browser tells of the machine; 0 stands for unknown. */
export interface DeviceSigns {
  readonly ua: string
  readonly cores: number
  readonly memory: number
  readonly saveData: boolean
}

export interface DeviceClass {
  readonly tier: QualityTier
  readonly reasons: readonly string[]
  readonly gpu: GpuProbe
  readonly cores: number
  readonly memory: number
  readonly ua: string
}

/**
 * These patterns are in lower case and must be tested against the lowered renderer name.
 */
const SOFTWARE_RENDERER = /swiftshader|llvmpipe|softpipe|microsoft basic render|software|gdi generic/
/**
 * "apple a9 gpu" matches, "apple a12 gpu" doesn't.
 */
const OLD_APPLE_GPU = /apple a[789]\s|apple a1[01]\s/
const OLD_MOBILE_GPU =
  /adreno \(tm\) [1-5]\d{2}|adreno [1-5]\d{2}\b|mali-4|mali-t6|mali-t7|mali-t8|mali-g31|mali-g51|powervr sgx/

/**
 * Not every browser offers these two, hence optional.
 */
interface NavigatorSigns extends Navigator {
  readonly deviceMemory?: number
  readonly connection?: { readonly saveData?: boolean; readonly effectiveType?: string }
}

/**
 * Signs the browser withholds become 0 or false. A connection rated 2g or slow-2g counts as saving
 * data, even if the user didn't ask for it.
 */
export function readDeviceSigns(browser: NavigatorSigns = navigator): DeviceSigns {
  const { connection } = browser
  return {
    ua: browser.userAgent,
    cores: browser.hardwareConcurrency || 0,
    memory: browser.deviceMemory || 0,
    saveData: connection?.saveData === true || /^(slow-)?2g$/.test(connection?.effectiveType ?? ''),
  }
}

export function classifyDevice(gpu: GpuProbe, signs: DeviceSigns): DeviceClass {
  const { ua, cores, memory, saveData } = signs
  const renderer = gpu.renderer.toLowerCase()
  const reasons: string[] = []
  let tier: QualityTier = 'high'
  if (SOFTWARE_RENDERER.test(renderer)) {
    tier = 'medium'
    reasons.push(`software-renderer:${gpu.renderer || 'unknown'}`)
  }

  const weak = weaknesses(gpu.renderer, renderer, signs)
  if (weak.length > 0) {
    tier = 'low'
    reasons.push(...weak)
  } else {
    // The checks for > 0 keep an unknown value from passing as a small one. Memory 4 with 8 cores
    // gives medium and the reason "deviceMemory=4"; values up to 2 never get here, since
    // weaknesses has caught them.
    const modest = [
      memory > 0 && memory <= 4 && `deviceMemory=${memory}`,
      cores > 0 && cores <= 4 && `hardwareConcurrency=${cores}`,
      saveData && 'save-data',
    ].filter((reason) => reason !== false)
    if (modest.length > 0) tier = 'medium'
    reasons.push(...modest)
  }
  if (reasons.length === 0) reasons.push('capable-device')
  return { tier, reasons, gpu, cores, memory, ua }
}

/**
 * Returns a reason for each sign of a weak device, or an empty list. The name in its original
 * spelling serves the reason text, the lowered one the patterns.
 */
function weaknesses(name: string, renderer: string, { ua, cores, memory }: DeviceSigns): string[] {
  // "iPhone OS 15_4" gives 15. Other devices, and a version that can't be read, give 0, which the
  // check for >= 1 below leaves out.
  const ios = /iPhone|iPad|iPod/.test(ua) ? Number(/OS (\d+)[_ ]/.exec(ua)?.[1] ?? 0) : 0
  return [
    (OLD_APPLE_GPU.test(renderer) || OLD_MOBILE_GPU.test(renderer)) && `old-gpu:${name}`,
    ios >= 1 && ios <= 15 && (cores === 1 || cores === 2) && `old-iphone:ios${ios}:cores${cores}`,
    /Android [4-8]\./.test(ua) && 'old-android',
    memory > 0 && memory <= 2 && `deviceMemory=${memory}`,
    cores > 0 && cores <= 2 && `hardwareConcurrency=${cores}`,
  ].filter((reason) => reason !== false)
}
