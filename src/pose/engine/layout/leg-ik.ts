/*
 * Solves a leg as a triangle of thigh, shin and the line from hip to target. The two lengths and
 * the distance fix its shape, the bend direction picks its plane, and the directions found become
 * the turns of hip, knee and ankle. The joints must be set before the tube is rebuilt, so the
 * articulated leg is shown last.
 */
import { MathUtils, Quaternion, Vector3 } from 'three'
import type { LegJoints } from '../figures/figure'
import { rebuildLegTube } from '../figures/leg'
import type { Triple } from '../geometry/triple'

const DOWN = new Vector3(0, -1, 0)
const FORWARD: Triple = [0, 0, 1]
const AXIS_X = new Vector3(1, 0, 0)

export function showArticulatedLeg(leg: LegJoints): void {
  leg.articulated.visible = true
  leg.standing.visible = false
  rebuildLegTube(leg)
}

/** Bends the leg so that its ankle comes to the target, a point in the body-root frame, as far as it reaches. */
export function solveLegIk(leg: LegJoints, target: Vector3, bend: Triple | null = null, footPitch = 0): void {
  const { root, knee, ankle, upperLength: upper, lowerLength: lower } = leg
  const axis = target.clone().sub(root.position)
  let length = axis.length()
  if (length < 0.0001) {
    axis.copy(DOWN)
    length = 0.0001
  } else axis.divideScalar(length)
  // Keeps the triangle from folding shut or going flat. With two lengths of 0.25 the distance
  // stays within 0.002 and 0.498, so the leg just points at a farther target.
  length = MathUtils.clamp(length, Math.abs(upper - lower) + 0.002, upper + lower - 0.002)

  // Law of cosines: how far along the axis the knee lies. Lengths 0.5 and 0.5 at distance 0.8 give
  // 0.4, and the knee then stands 0.3 off the axis.
  const along = (upper ** 2 - lower ** 2 + length ** 2) / (2 * length)
  const side = new Vector3(...(bend ?? FORWARD))
  // Leaves just the part of the bend square to the axis. If nothing is left, because the leg
  // points along the bend, x stands in, so that no zero vector gets normalized.
  side.addScaledVector(axis, -side.dot(axis))
  if (side.lengthSq() < 1e-6) side.copy(AXIS_X)
  const thigh = axis
    .clone()
    .multiplyScalar(along)
    .addScaledVector(side.normalize(), Math.sqrt(Math.max(0, upper ** 2 - along ** 2)))
  const shin = axis.clone().multiplyScalar(length).sub(thigh)

  const shinTurn = new Quaternion().setFromUnitVectors(DOWN, shin.normalize())
  root.quaternion.setFromUnitVectors(DOWN, thigh.normalize())
  // The knee turns within the thigh, so the thigh's turn is taken out first. The ankle undoes the
  // whole shin turn, which keeps the foot level in the body-root frame until footPitch tilts it.
  knee.quaternion.copy(root.quaternion).invert().multiply(shinTurn)
  ankle.quaternion.copy(shinTurn).invert()
  if (footPitch !== 0) ankle.rotateX(footPitch)
  showArticulatedLeg(leg)
}
