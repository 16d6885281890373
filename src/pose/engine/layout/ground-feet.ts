import { Box3 } from 'three'
import { PERSON_IDS, SIDES, limbKey } from '../figures/person'
import type { PoseState } from './pose-state'

const lowestPoint = new Box3()

/** Lowers or raises each body until its lowest foot stands on the floor, unless it is carried or lifted. */
export function groundFeet({ personA, personB, rig }: Pick<PoseState, 'personA' | 'personB' | 'rig'>): void {
  for (const person of PERSON_IDS) {
    const figure = person === 'A' ? personA : personB
    const body = rig.manualBody[person]
    if (body.liftY > 0.001 && body.anklePitch <= 0) continue
    if (SIDES.some((side) => rig.legTargets[limbKey(person, side)]?.grounded === false)) continue
    const level = Math.min(
      ...figure.userData.poseRig.legs.map(
        (leg) => lowestPoint.setFromObject(leg.articulated.visible ? leg.foot : leg.standingFoot).min.y,
      ),
    )
    if (!Number.isFinite(level) || Math.abs(level) < 0.0005) continue
    body.liftY -= level
    figure.position.y -= level
    figure.updateMatrixWorld(true)
  }
}
