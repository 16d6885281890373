/*
 * Keeps the current quality profile as module state, together with the reason for it and whether
 * it was forced. `initQuality` sets the start without telling listeners, while `setQualityTier`
 * filters later changes and announces them. Both go through `take`, which swaps the profile, notes
 * the reason and marks the root. Before `initQuality` runs, the getters answer with `high` and
 * `default`.
 */
import { classifyDevice, readDeviceSigns } from './classify-device'
import { probeGpu } from './gpu-probe'
import { lookFromAddress } from './look-from-address'
import {
  isQualityTier,
  isWeaker,
  qualityPreset,
  type QualityProfile,
  type QualityTier,
} from './quality-profiles'
import { markQualityTier } from './quality-root'

export type QualityListener = (profile: QualityProfile, source: string) => void

let current = qualityPreset('high')
let source = 'default'
let forced = false
/**
 * Wrapping each listener in its own object lets the same function be registered twice; each stop
 * function then removes only its own entry.
 */
const listeners = new Set<{ readonly call: QualityListener }>()

export const getQuality = (): QualityProfile => current
export const getQualityTier = (): QualityTier => current.tier
/** Why the current tier holds. */
export const getQualitySource = (): string => source
/** Whether host or address chose the tier, so that no measurement may change it. */
export const isQualityForced = (): boolean => forced

function summary({ pixelRatioMax, blobShadow, shadowMapSize, antialias }: QualityProfile): string {
  return `pixels ≤ ${pixelRatioMax}, shadow ${blobShadow ? 'blob' : shadowMapSize}, antialias ${antialias}`
}

function take(tier: QualityTier, why: string): QualityProfile {
  current = qualityPreset(tier)
  source = why
  markQualityTier(tier)
  return current
}

/** Chooses the tier to start with: the host's, else the address's, else what the device looks good for. */
export function initQuality(hostTier?: unknown): QualityProfile {
  // Checked before any state changes, so a refused tier leaves the current one as it was.
  if (hostTier !== undefined && !isQualityTier(hostTier)) {
    throw new Error(`[quality] unknown host tier: ${String(hostTier)}`)
  }
  const asked = hostTier ?? lookFromAddress(location.search).tier
  forced = asked !== null
  if (asked !== null) {
    take(asked, hostTier ? 'host' : 'url')
    console.info(`[quality] forced via ${source}: ${asked}`, summary(current))
    return current
  }
  const device = classifyDevice(probeGpu(), readDeviceSigns())
  take(device.tier, device.reasons.join(','))
  console.info(
    `[quality] auto: ${device.tier} — ${source}`,
    `${device.gpu.renderer || 'no renderer'}, webgl2 ${device.gpu.webgl2}, cores ${device.cores}, memory ${device.memory}`,
  )
  return current
}

/** Changes the tier and tells all who listen. A measurement may only step down. */
export function setQualityTier(tier: string, why = 'api'): QualityProfile {
  const before = current.tier
  if (!isQualityTier(tier)) return current
  // The reason `init` passes even with an unchanged tier, which lets listeners receive the profile
  // already in force.
  if (tier === before && why !== 'init') return current
  // The probe adds its reading to the reason, as in `fps-probe:16.5`, so only the start is
  // compared. After a step from `high` to `medium`, a probe asking for `high` is ignored.
  if (why.startsWith('fps-probe') && !isWeaker(tier, before)) return current
  const profile = take(tier, why)
  console.info(`[quality] ${why}: ${before} → ${tier}`, `${summary(profile)}, glass ${profile.glass}`)
  for (const { call } of listeners) {
    // The tier has already changed here, so one failing listener must not keep the others from
    // hearing of it.
    try {
      call(profile, why)
    } catch (error) {
      console.error('[quality] listener error', error)
    }
  }
  return current
}

export function onQualityChange(listener: QualityListener): () => void {
  const entry = { call: listener }
  listeners.add(entry)
  return () => void listeners.delete(entry)
}
