import { Box3, Vector3 } from 'three'
import type { LegJoints } from '../../engine/figures/figure'
import type { PoseState } from '../../engine/layout/pose-state'

/** The foot that shows: a straight leg has another one than a bent leg. */
export const footOf = ({ articulated, foot, standingFoot }: LegJoints) =>
  articulated.visible ? foot : standingFoot

/** Where the four soles are, in the stage's space. */
export const solesOf = ({ personA, personB }: PoseState): Vector3[] =>
  [personA, personB].flatMap(({ userData }) =>
    userData.poseRig.legs.map((leg) => {
      const foot = new Box3().setFromObject(footOf(leg))
      return foot.getCenter(new Vector3()).setY(Math.max(0, foot.min.y))
    }),
  )
