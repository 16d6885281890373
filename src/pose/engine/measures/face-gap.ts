/*
 * Measures how far two faces are from touching, along the line between the head centres. The gap
 * is the centre distance less each head's radius in the other's direction, so it is negative when
 * the faces overlap. The same line gives the meeting points for the latitudes, while the deficit
 * is worked out from a finished gap record alone.
 */
import { Vector3 } from 'three'
import type { FaceDeficit, FaceGap } from '../layout/kiss-record'
import type { PoseState } from '../layout/pose-state'
import { faceRadiusToward, headCenter, latitudeOnHead } from './head-sphere'

type People = Pick<PoseState, 'personA' | 'personB'>

/** The line from A's head to B's. */
function betweenHeads({ personA, personB }: People) {
  const [a, b] = [headCenter(personA), headCenter(personB)]
  const offset = b.clone().sub(a)
  const centers = offset.length()
  // Heads in the same place have no direction between them; the x axis stands in and avoids a
  // division by zero.
  const towardsB = centers > 1e-8 ? offset.clone().divideScalar(centers) : new Vector3(1, 0, 0)
  const towardsA = towardsB.clone().negate()
  const [rA, rB] = [faceRadiusToward(personA, towardsB), faceRadiusToward(personB, towardsA)]
  return { a, b, offset, centers, towardsB, towardsA, rA, rB }
}

/** Reads the figures as they stand: whoever moved them has refreshed them. */
export function measureFaceGap(people: People): FaceGap {
  // At equal heights A is named both lower and higher.
  const { a, b, offset, centers, rA, rB } = betweenHeads(people)
  return {
    headA: a.toArray(),
    headB: b.toArray(),
    centers,
    gap: centers - rA - rB,
    rA,
    rB,
    horiz: Math.hypot(offset.x, offset.z),
    dy: Math.abs(offset.y),
    lower: a.y <= b.y ? 'A' : 'B',
    higher: a.y >= b.y ? 'A' : 'B',
  }
}

export function faceDeficit({ lower, horiz, dy, rA, rB, gap }: FaceGap): FaceDeficit {
  const target = rA + rB
  // The level distance alone already holds the faces apart, so no height difference is needed.
  const apart = horiz >= target - 1e-5
  // The height difference at which the faces just touch: target 0.2 and horiz 0.12 give 0.16, so a
  // dy of 0.2 leaves a deficit of 0.04.
  const dyTarget = apart ? 0 : Math.sqrt(Math.max(0, target ** 2 - horiz ** 2))
  return { deficit: apart ? 0 : Math.max(0, dy - dyTarget), lower, horiz, dy, dyTarget, target, rA, rB, gap }
}

/** Where on each face the two meet, in degrees above the middle of the head. */
export function lipLatitudes(people: People): { latA: number; latB: number } {
  // The centres are fresh vectors, so they can be moved out to the skin in place below.
  const { a, b, centers, towardsA, towardsB, rA, rB } = betweenHeads(people)
  if (centers < 1e-6) return { latA: 0, latB: 0 }
  return {
    latA: latitudeOnHead(people.personA, a.addScaledVector(towardsB, rA)),
    latB: latitudeOnHead(people.personB, b.addScaledVector(towardsA, rB)),
  }
}
