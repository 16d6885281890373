import { getQualityTier, isQualityForced, setQualityTier } from './quality'
import { tierBelow, type QualityProfile } from './quality-profiles'

const MEASURE_MS = 2_800
/** Shaders compile and pictures load in the first second. */
const SETTLE_MS = 1_000
const MIN_FRAMES = 20
const SLOWEST_FPS = 18
const LONGEST_P95_MS = 70

/**
 * Measures the frame rate once after the start and steps one tier down on a device that is too slow.
 * `frameTimes` gives the start times of the frames drawn so far.
 */
export function startFpsProbe(
  frameTimes: () => readonly number[],
  onDowngrade?: (profile: QualityProfile) => void,
): (() => void) | undefined {
  if (isQualityForced()) {
    console.info('[quality] FPS probe skipped (tier is forced)')
    return undefined
  }
  const start = performance.now()
  const timer = setTimeout(() => decide(frameTimes(), start + SETTLE_MS, onDowngrade), MEASURE_MS)
  return () => clearTimeout(timer)
}

function decide(
  times: readonly number[],
  from: number,
  onDowngrade?: (profile: QualityProfile) => void,
): void {
  const settled = times.filter((time) => time >= from)
  if (settled.length < MIN_FRAMES) {
    console.info('[quality] FPS probe: not enough settled frames', settled.length)
    return
  }
  const intervals = settled
    .slice(1)
    .map((time, index) => time - settled[index])
    .sort((a, b) => a - b)
  const count = intervals.length
  const fps = 1_000 / (intervals.reduce((sum, interval) => sum + interval, 0) / count)
  const p95 = intervals[Math.min(count - 1, Math.floor(0.95 * count))]
  const tier = getQualityTier()
  const rate = fps.toFixed(1)
  console.info(`[quality] FPS probe: ${rate} fps avg, p95 ${Math.round(p95)} ms, n=${count}, tier=${tier}`)
  const next = tierBelow(tier)
  if (fps < SLOWEST_FPS && p95 > LONGEST_P95_MS && next) {
    onDowngrade?.(setQualityTier(next, `fps-probe:${rate}`))
  }
}
