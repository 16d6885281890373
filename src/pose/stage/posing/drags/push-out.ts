/*
 * Moves a wanted world point for a hand or foot out of the partner's body and limbs. The trunk is
 * treated as an upright elliptic column in the partner's own frame, the limbs as lines in the
 * world, so the point goes into that frame and back before the limbs are checked.
 */
import { Line3, Vector3 } from 'three'
import { partnerOf, type PersonId } from '../../../engine/figures/person'
import { legSegments } from '../../../engine/layout/leg-segments'
import type { PoseState } from '../../../engine/layout/pose-state'
import { jointsInWorld } from '../../reports/arm-world'
import { figureOf } from '../figure-of'

const BODY = { bottom: 0.025, top: 0.86, halfWidth: 0.128, halfDepth: 0.1 }
const LIMB_DISTANCE = 0.022

/** The lines within the partner's arms and legs, in the world. */
function limbsOf(pose: PoseState, person: PersonId): Line3[] {
  const arms = Object.values(pose.armStates).filter(({ owner }) => owner.userData.id === person)
  return [
    ...arms.flatMap((arm) => {
      const { shoulder, elbow, wrist } = jointsInWorld(pose, arm)
      return [new Line3(shoulder, elbow), new Line3(elbow, wrist)]
    }),
    ...legSegments(figureOf(pose, person)).map(({ start, end }) => new Line3(start, end)),
  ]
}

/** Keeps a point of the world that somebody's hand or foot goes to out of the other one. */
export function pushOutOfPartner(pose: PoseState, person: PersonId, wanted: Vector3): Vector3 {
  const partner = figureOf(pose, partnerOf(person))
  const point = partner.worldToLocal(wanted.clone())
  // 1 on the ellipse, below 1 within it. At x 0.064 and z 0 it is 0.5, so x grows by 1.04 / 0.5 to
  // 0.133, just past the half width of 0.128.
  const radius = Math.hypot(point.x / BODY.halfWidth, point.z / BODY.halfDepth)
  if (point.y >= BODY.bottom && point.y <= BODY.top && radius < 1) {
    // On the axis there is no direction to scale, and dividing by the radius would blow up.
    if (radius < 0.0001) point.z = 1.04 * BODY.halfDepth
    else {
      point.x *= 1.04 / radius
      point.z *= 1.04 / radius
    }
  }
  partner.localToWorld(point)
  const apart = LIMB_DISTANCE * (pose.heightA + pose.heightB)
  for (const limb of limbsOf(pose, partnerOf(person))) {
    const nearest = limb.closestPointToPoint(point, true, new Vector3())
    const away = point.clone().sub(nearest)
    if (away.length() >= apart) continue
    // On the line itself the difference has no direction, and setLength would leave it at zero.
    if (away.lengthSq() < 1e-12) away.set(0, 0, 1)
    point.copy(nearest).add(away.setLength(apart))
  }
  return point
}
