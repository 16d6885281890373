/*
 * Measures the gap between two body boxes and, when the policy says so, pushes the figures apart
 * and measures again. The report returned is that of the last measurement, taken after the last
 * push.
 */
import { boxGap, boxOverlapPush } from '../geometry/boxes'
import type { Figure } from '../figures/figure'
import { bodyBox } from './collision-box'
import { nudgeFigure } from './place-pair'
import type { BodyCollisionReport, CollisionPolicy, Offsets } from './pose-rig'

const MAX_PASSES = 4
const TOLERANCE = 1e-6

/** For two who may stand inside each other. */
export const manualCollisionRecord = (): BodyCollisionReport => ({
  mode: 'manual',
  clearance: 0,
  gap: null,
  passes: 0,
  resolved: true,
  lastAxis: null,
  manualOverlap: true,
})

/** Pushes the bodies apart until there is air between them; the pushes stay in the offsets. */
export function resolveBodyOverlap(
  a: Figure,
  b: Figure,
  offsets: Offsets,
  policy: CollisionPolicy,
): BodyCollisionReport {
  const mode = policy.body === 'resolve' ? 'resolve' : 'measure'
  const clearance = Math.max(0, policy.clearance)
  let lastAxis: 'x' | 'z' | null = null
  for (let passes = 0; ; passes++) {
    const [boxA, boxB] = [bodyBox(a), bodyBox(b)]
    const gap = boxGap(boxA, boxB)
    // No gap to measure counts as resolved. The tolerance keeps rounding from causing another
    // pass: 0.0099995 is enough for a clearance of 0.01.
    const resolved = gap === null || gap + TOLERANCE >= clearance
    // After four pushes the bodies are measured a fifth time, but not pushed again; resolved may
    // then be false.
    const push =
      resolved || mode === 'measure' || passes === MAX_PASSES ? null : boxOverlapPush(boxA, boxB, clearance)
    if (!push) return { mode, clearance, gap, passes, resolved, lastAxis }
    // Each figure takes half: a distance of 0.04 in direction 1 moves A by -0.02 and B by 0.02.
    const half = (push.direction * push.distance) / 2
    const [x, z] = push.axis === 'x' ? [half, 0] : [0, half]
    nudgeFigure(a, offsets.A, -x, -z)
    nudgeFigure(b, offsets.B, x, z)
    lastAxis = push.axis
  }
}
