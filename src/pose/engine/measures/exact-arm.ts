/*
 * Places an arm's elbow and wrist for a given target, then looks for an elbow position that keeps
 * the arm off its colliders. The two-bone solution is computed first and kept if it has enough
 * air. Otherwise the bend direction is turned about the shoulder-wrist line, and each candidate is
 * solved and measured anew. If no turn gives enough air, the clearest arm found is returned, so
 * the result can still touch something.
 */
import { MathUtils, Vector3 } from 'three'
import type { Figure } from '../figures/figure'
import { FIGURE_PROPORTIONS } from '../figures/proportions'
import type { BuiltArm, PoseRig } from '../layout/pose-rig'
import { armColliders, type ArmCollider } from './arm-colliders'

const DOWN = new Vector3(0, -1, 0)

/** Two equal bones whose wrist lies on the point, as far as they reach. */
export function twoBoneExact(
  shoulder: Vector3,
  point: Vector3,
  reach: number,
  bendDirection: Vector3,
): BuiltArm {
  const axis = point.clone().sub(shoulder)
  const distance = axis.length()
  // A target on the shoulder has no direction to divide out, so the arm hangs down.
  if (distance < 0.00001) axis.copy(DOWN)
  else axis.divideScalar(distance)
  // Keeps the arm from folding up or stretching out fully: a reach of 0.6 allows 0.048 to 0.5988.
  // A target outside that range is missed along the same line.
  const length = MathUtils.clamp(distance, 0.08 * reach, 0.998 * reach)
  const across = (direction: Vector3) => direction.clone().addScaledVector(axis, -direction.dot(axis))
  const given = across(bendDirection)
  // A bend direction along the arm has no sideways part, so down takes its place.
  const bend = (given.length() < 0.0001 ? across(DOWN) : given).normalize()
  // Pythagoras on half the arm: reach 0.6 and length 0.48 give √(0.09 - 0.0576) = 0.18.
  const rise = Math.sqrt(Math.max(0, (reach / 2) ** 2 - (length / 2) ** 2))
  return {
    elbow: shoulder
      .clone()
      .addScaledVector(axis, length / 2)
      .addScaledVector(bend, rise),
    wrist: shoulder.clone().addScaledVector(axis, length),
  }
}

/**
 * Overwritten for each sample, so a collider has to use the point at once and not keep it.
 */
const sample = new Vector3()

/** The least air around the arm. */
function armClearance(
  shoulder: Vector3,
  { elbow, wrist }: BuiltArm,
  radius: number,
  colliders: readonly ArmCollider[],
): number {
  let clearance = Infinity
  for (let step = 0; step <= 10; step++) {
    const s = step / 10
    for (const { distance, isOwnTorso } of colliders) {
      // Against its own torso the upper arm counts only from 0.6 outwards, as the shoulder lies in
      // or at the body.
      if (s >= 0.55 || !isOwnTorso) {
        clearance = Math.min(clearance, distance(sample.lerpVectors(shoulder, elbow, s)) - radius)
      }
      // The forearm is sampled up to 0.8, which leaves the wrist free to rest on a body.
      if (s < 0.85)
        clearance = Math.min(clearance, distance(sample.lerpVectors(elbow, wrist, s)) - 0.9 * radius)
    }
  }
  return clearance
}

const ENOUGH = 0.004
/** How much clearer another turn has to be to replace the best one. */
const WORTH = 0.002

/** The wrist on the point, the elbow turned about the arm's line until the arm is clear of both bodies. */
export function solveExactArm(
  person: Figure,
  shoulder: Vector3,
  point: Vector3,
  reach: number,
  bendDirection: Vector3,
  rig: Pick<PoseRig, 'sceneAnchors'>,
): BuiltArm {
  const colliders = armColliders(person, rig)
  const radius = FIGURE_PROPORTIONS.armRadius * person.userData.height
  let best = twoBoneExact(shoulder, point, reach, bendDirection)
  let clearance = armClearance(shoulder, best, radius, colliders)
  if (clearance >= ENOUGH) return best
  const axis = best.wrist.clone().sub(shoulder).normalize()
  // Steps of 5.625 degrees, up to 135 each way. Small turns come first, so the first one with
  // enough air stays near the wanted bend.
  for (let k = 1; k <= 24; k++) {
    for (const sign of [1, -1]) {
      const turned = bendDirection.clone().applyAxisAngle(axis, (sign * k * Math.PI) / 32)
      const arm = twoBoneExact(shoulder, point, reach, turned)
      const air = armClearance(shoulder, arm, radius, colliders)
      if (air >= ENOUGH) return arm
      // Tiny gains don't move the elbow further away: a best of -0.010 is replaced only above
      // -0.008.
      if (air > clearance + WORTH) {
        best = arm
        clearance = air
      }
    }
  }
  return best
}
