/*
 * Gathers a flat record of how the pair stands: faces, torsos, feet, arms and the angles of head
 * and body. World matrices are refreshed first, because the helpers read positions from them. Face
 * and torso figures come from the shared measuring functions, arm figures from the stored arm
 * states, and the rest from the rig. The pose itself is not changed beyond that refresh.
 */
import { type Box3, MathUtils, Vector3 } from 'three'
import { boxGap } from '../geometry/boxes'
import { ARM_LENGTH } from '../figures/proportions'
import type { Figure } from '../figures/figure'
import type { ArmState, ArmStates } from '../layout/arm-state'
import { collisionBox } from '../layout/collision-box'
import type { PoseState } from '../layout/pose-state'
import { measureFaceGap } from './face-gap'
import { footHeights } from './foot-heights'
import { measureTorsos } from './torso-gaps'

/**
 * Compares the bones as placed with the lengths the body's height calls for; the hit counts and
 * gaps are passed on from the arm state, not measured again.
 */
function measureArm({ owner, shoulder, elbow, wrist, ...arm }: ArmState) {
  const rest = ARM_LENGTH * owner.userData.height
  const [upper, lower] = [shoulder.distanceTo(elbow), elbow.distanceTo(wrist)]
  const chain = upper + lower
  const { forearmBackward, torsoHits, partnerTorsoHits, crossArmGap, crossLegGap, selfLegGap } = arm
  // Both errors are needed, since two wrong bones can cancel out in the chain. With rest 0.7,
  // bones of 0.37 and 0.33 give a bone error of 0.02 and a chain error of 0.
  return {
    upper,
    lower,
    chain,
    rest,
    boneError: Math.max(Math.abs(upper - rest / 2), Math.abs(lower - rest / 2)),
    chainError: Math.abs(chain - rest),
    forearmBackward,
    torsoHits,
    partnerTorsoHits,
    crossArmGap,
    crossLegGap,
    selfLegGap,
    crossBodyCollisionFree: arm.crossBodyCollisionFree,
  }
}

function measureArms(states: ArmStates) {
  const arms = Object.fromEntries(Object.entries(states).map(([key, arm]) => [key, measureArm(arm)]))
  const all = Object.values(arms)
  // Starts from 0, so an empty list of hits counts as none.
  const sum = (hits: readonly number[]) => hits.reduce((total, count) => total + count, 0)
  // The leading 0 in the maximum keeps the error at 0 when there are no arms, where it would
  // otherwise be -Infinity.
  return {
    arms,
    selfHits: sum(all.map(({ torsoHits }) => torsoHits)),
    partnerHits: sum(all.map(({ partnerTorsoHits }) => partnerTorsoHits)),
    maxArmLengthError: Math.max(0, ...all.flatMap(({ boneError, chainError }) => [boneError, chainError])),
  }
}

/**
 * Checks head against head, torso against torso, and each head against the other's torso. A
 * person's own head and torso are not compared, as they belong together.
 */
function measureBoxes({ personA, personB }: PoseState) {
  const [headA, torsoA] = [collisionBox(personA, ['head']), collisionBox(personA, ['torso'])]
  const [headB, torsoB] = [collisionBox(personB, ['head']), collisionBox(personB, ['torso'])]
  // Boxes that merely touch count as meeting.
  const meet = (one: Box3, other: Box3) => one.intersectsBox(other)
  return {
    headClearance: boxGap(headA, headB),
    torsoClearance: boxGap(torsoA, torsoB),
    headATorsoBClearance: boxGap(headA, torsoB),
    headBTorsoAClearance: boxGap(headB, torsoA),
    headBoxesOverlap: meet(headA, headB),
    torsoBoxesOverlap: meet(torsoA, torsoB),
    headAInTorsoB: meet(headA, torsoB),
    headBInTorsoA: meet(headB, torsoA),
  }
}

/** Degrees between where a face looks and a direction. */
function faceAim({ userData: { head } }: Figure, direction: Vector3): number {
  // The face looks along the head's own z axis; the transform applies the rotation and returns
  // unit length.
  const forward = new Vector3(0, 0, 1).transformDirection(head.matrixWorld)
  // The angle doesn't depend on the direction's length, so callers needn't normalise it.
  return MathUtils.radToDeg(forward.angleTo(direction))
}

/**
 * A lift counts as tiptoe only with the ankle pitched forward: a liftY of 0.05 at pitch 0 gives 0.
 */
const onTiptoe = ({ anklePitch, liftY }: { anklePitch: number; liftY: number }): number =>
  anklePitch > 0 ? liftY : 0

/** How a couple that kisses really stands, whichever action brought it there. Metres, radians; `Deg` is degrees. */
export function measureOfficialKiss(state: PoseState | null) {
  if (!state) return null
  const { personA, personB, rig } = state
  // Has to come before the measurements, parents and children included, or they would describe the
  // pose before the last move.
  personA.updateWorldMatrix(true, true)
  personB.updateWorldMatrix(true, true)
  const { headA, headB, centers, gap, rA, rB, dy } = measureFaceGap(state)
  // Coinciding heads get the x axis, as in the face gap, so that the aim angles still have a
  // direction to compare with.
  const towardsB = centers > 1e-8 ? new Vector3(...headB).sub(new Vector3(...headA)) : new Vector3(1, 0, 0)
  const { lowerGap, chestGap } = measureTorsos(state)
  const { A, B } = rig.manualBody
  // May be absent when another action brought the pair here; the fields taken from it are then
  // null.
  const kiss = rig.officialKiss
  // The elevation is the arcsine of height difference over centre distance: 0.05 over 0.1 gives 30
  // degrees. It is capped at 1 because rounding could push the ratio beyond what the arcsine
  // accepts, and dy has no sign, so it doesn't tell who is higher. The body collision is copied,
  // so later changes to the rig's own fields don't reach the record.
  return {
    actionId: rig.actionId,
    variant: kiss?.variant ?? null,
    initiatorMode: kiss?.initiatorMode ?? null,
    initiator: kiss?.initiator ?? null,
    receiver: kiss?.receiver ?? null,
    taller: kiss?.taller ?? null,
    shorter: kiss?.shorter ?? null,
    bendA: A.torsoPitch,
    bendB: B.torsoPitch,
    leanDegA: MathUtils.radToDeg(A.torsoPitch),
    leanDegB: MathUtils.radToDeg(B.torsoPitch),
    liftYA: A.liftY,
    liftYB: B.liftY,
    anklePitchA: A.anklePitch,
    anklePitchB: B.anklePitch,
    tiptoeA: onTiptoe(A),
    tiptoeB: onTiptoe(B),
    feetA: footHeights(personA),
    feetB: footHeights(personB),
    headPitchA: rig.headEdits.A.pitch,
    headPitchB: rig.headEdits.B.pitch,
    headA,
    headB,
    headCentersM: centers,
    targetCenters: rA + rB,
    headGapM: gap,
    rA,
    rB,
    faceAimDegA: faceAim(personA, towardsB),
    faceAimDegB: faceAim(personB, towardsB.clone().negate()),
    faceElevationDeg: centers > 1e-8 ? MathUtils.radToDeg(Math.asin(Math.min(1, dy / centers))) : 0,
    pairDistance: Math.hypot(
      personB.position.x - personA.position.x,
      personB.position.z - personA.position.z,
    ),
    positions: { A: personA.position.toArray(), B: personB.position.toArray() },
    ...measureArms(state.armStates),
    ...measureBoxes(state),
    lowerGapM: lowerGap,
    chestGapM: chestGap,
    bodyCollision: rig.bodyCollision && { ...rig.bodyCollision },
    wrapArms: kiss?.wrapArms ?? null,
  }
}

/**
 * Derived from the returned object, so a field added there appears here too; the null for a
 * missing state is taken out.
 */
export type KissMeasurement = NonNullable<ReturnType<typeof measureOfficialKiss>>
