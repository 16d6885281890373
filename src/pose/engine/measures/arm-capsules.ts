/*
 * Models an arm as two capsules, measures the narrowest air between sets of capsules, and derives
 * the arm's radii and reach. Radii and reach are body proportions times the figure's height, so
 * they scale with the figure.
 */
import type { Vector3 } from 'three'
import { segmentDistance } from '../geometry/segment-distance'
import type { Figure } from '../figures/figure'
import { ARM_LENGTH, FIGURE_PROPORTIONS } from '../figures/proportions'
import type { PoseRig } from '../layout/pose-rig'
import type { Capsule } from '../layout/leg-segments'

/** Metres of air between two limbs. */
export const MIN_LIMB_GAP = 0.003

/**
 * The preset's hand scale thickens the arm as well, so arm and hand keep their ratio.
 */
export const armRadius = ({ userData: { height, preset } }: Figure): number =>
  FIGURE_PROPORTIONS.armRadius * height * preset.handScale

export const handRadius = ({ userData: { height, preset } }: Figure): number =>
  FIGURE_PROPORTIONS.handRadius * height * preset.handScale

/** Shoulder to wrist, in metres. */
export const armReach = ({ armReachScale }: Pick<PoseRig, 'armReachScale'>, figure: Figure): number =>
  figure.userData.height * ARM_LENGTH * (armReachScale[figure.userData.id] ?? 1)

/**
 * Keeps the given vectors themselves, so a joint moved later moves its capsule. A radius of 0.04
 * gives 0.0368 above the elbow and 0.0328 below.
 */
export const armCapsules = (shoulder: Vector3, elbow: Vector3, wrist: Vector3, radius: number): Capsule[] => [
  { start: shoulder, end: elbow, radius: 0.92 * radius },
  { start: elbow, end: wrist, radius: 0.82 * radius },
]

/** The narrowest gap between two sets of limbs; infinite when one of them is empty. */
export function minSegmentGap(some: readonly Capsule[], others: readonly Capsule[]): number {
  // Goes negative when limbs overlap: axes 0.05 apart with radii 0.03 and 0.04 give -0.02.
  let gap = Infinity
  for (const one of some) {
    for (const other of others) {
      gap = Math.min(
        gap,
        segmentDistance(one.start, one.end, other.start, other.end) - one.radius - other.radius,
      )
    }
  }
  return gap
}
