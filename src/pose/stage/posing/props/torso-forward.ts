/*
 * Turns the torso pivot's world +Z into a unit vector on the ground plane.
 */
import { Vector3 } from 'three'
import type { Figure } from '../../../engine/figures/figure'

/** Where somebody's chest points, level. */
export function torsoForward({ userData: { poseRig } }: Figure): Vector3 {
  const forward = new Vector3(0, 0, 1).transformDirection(poseRig.torsoPivot.matrixWorld).setY(0)
  // A chest facing straight up or down leaves almost no level part, so +Z stands in.
  return forward.lengthSq() < 1e-8 ? new Vector3(0, 0, 1) : forward.normalize()
}
