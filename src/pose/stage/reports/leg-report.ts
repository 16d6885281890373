/*
 * Measures each leg once in world space and then deals the results out as one table per quantity,
 * keyed by person and side. The lengths between joints stand next to the rest lengths for that
 * person's height, so a stretched or shortened bone shows as a difference.
 */
import { Box3, Vector3 } from 'three'
import type { LegJoints } from '../../engine/figures/figure'
import { limbKey, type LegKey } from '../../engine/figures/person'
import { SHIN_LENGTH, THIGH_LENGTH } from '../../engine/figures/proportions'
import type { PoseState } from '../../engine/layout/pose-state'
import { footOf } from '../loop/soles'

type ByLeg<Value> = Partial<Record<LegKey, Value>>

function measureLeg({ root, knee, ankle, ...leg }: LegJoints, height: number) {
  const [hip, bend, end] = [root, knee, ankle].map((joint) => joint.getWorldPosition(new Vector3()))
  // The lowest point of the foot's box, which is what shows a foot floating above or sinking into
  // the ground. The ankle joint alone would not tell.
  const soleY = new Box3().setFromObject(footOf({ root, knee, ankle, ...leg })).min.y
  return {
    kneeY: bend.y,
    ankleY: end.y,
    soleY,
    foot: { x: end.x, z: end.z, ankleY: end.y, soleY },
    span: hip.distanceTo(end),
    bones: {
      upperM: hip.distanceTo(bend),
      lowerM: bend.distanceTo(end),
      restUpperM: THIGH_LENGTH * height,
      restLowerM: SHIN_LENGTH * height,
    },
  }
}

/** Where knees and feet are, in metres of the world. */
export function reportLegs({ personA, personB }: PoseState) {
  // A leg with a positive side is the left one, and any other is the right one.
  const legs = [personA, personB].flatMap(({ userData: { id, height, poseRig } }) =>
    poseRig.legs.map(
      (leg) => [limbKey(id, leg.side > 0 ? 'left' : 'right'), measureLeg(leg, height)] as const,
    ),
  )
  const each = <Value>(read: (leg: ReturnType<typeof measureLeg>) => Value): ByLeg<Value> =>
    Object.fromEntries(legs.map(([key, leg]) => [key, read(leg)]))
  return {
    ankleHeights: each(({ ankleY }) => ankleY),
    kneeHeights: each(({ kneeY }) => kneeY),
    footBottomHeights: each(({ soleY }) => soleY),
    footWorld: each(({ foot }) => foot),
    legBoneLengths: each(({ bones }) => bones),
    legSpans: each(({ span }) => span),
  }
}
