/*
 * Builds the object a hand holds, places it by that hand and adds it to the pose group. The phone
 * of an official selfie can bring its own place; otherwise the offset and rotation of the
 * definition are used. The nudge hook runs last, so what it changes on the prop stands.
 */
import { Euler, type Object3D, Quaternion, Vector3 } from 'three'
import type { Side } from '../figures/person'
import type { Triple } from '../geometry/triple'
import type { ArmState } from '../layout/arm-state'
import { buildHandProp, getPropDefinition } from '../props/hand-props'
import type { ArmPassInput } from './arm-pass-input'
import { selfiePhonePlace } from './selfie-phone'
import type { SolvingArm } from './solving-arm'

const bySide = (value: Triple | ((side: Side) => Triple), side: Side): Triple =>
  typeof value === 'function' ? value(side) : value

/** Puts into a hand what it holds. */
export function placeProp(
  { pose, materials, rig }: ArmPassInput,
  arm: SolvingArm,
  state: ArmState,
): Object3D | null {
  const { personId, side, person } = arm
  const propId = rig.handProps[personId][side]
  const definition = getPropDefinition(propId)
  const prop = buildHandProp(propId, materials)
  if (!propId || !definition || !prop) return null

  const handPosition = state.hand.getWorldPosition(new Vector3())
  const turn = definition.orientation === 'torso' ? person.torsoTurn : new Quaternion()
  const selfie = propId === 'phone' ? selfiePhonePlace(rig, arm) : null
  if (selfie) {
    prop.position.copy(selfie.position)
    prop.quaternion.copy(selfie.quaternion)
  } else {
    // The offset turns with the torso before the hand's position is added; the other way round,
    // the position would be turned too. That position is a world one, so the pose group must add
    // no turn or shift of its own.
    prop.position
      .set(...bySide(definition.offset, side))
      .applyQuaternion(turn)
      .add(handPosition)
    prop.quaternion.setFromEuler(new Euler(...bySide(definition.rotation, side))).premultiply(turn)
  }
  pose.add(prop)
  rig.nudgeHandProp?.(prop, { ownerId: personId, side, propId, arm: state, definition, handPosition })
  return prop
}
