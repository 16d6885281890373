import type { Object3D } from 'three'
import { limbKey, PERSON_IDS, SIDES } from '../../engine/figures/person'
import type { Stage } from '../stage'

export const heldPhones = ({ pose: { rig, propObjects } }: Stage): Object3D[] =>
  PERSON_IDS.flatMap((person) =>
    SIDES.filter((side) => rig.handProps[person][side] === 'phone').flatMap(
      (side) => propObjects[limbKey(person, side)] ?? [],
    ),
  )

/** Hides phones where the camera is the phone. Each solve makes them anew, so ask again after it. */
export function showHeldPhone(stage: Stage): void {
  for (const phone of heldPhones(stage)) phone.visible = stage.view === 'orbit'
}
