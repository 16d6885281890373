/*
 * Puts a user's prop into the hand with the definition's user values, falling back on the action's
 * values where there are none. Scale comes first, then place and turn, and last the special fits
 * for parasol and balloon, which build on what was set before. The outward direction is worked out
 * separately, so that the caller can use the same one for placing and for later shifts.
 */
import { type Object3D, Euler, Vector3 } from 'three'
import type { Figure } from '../../../engine/figures/figure'
import { partnerOf, type Side, sideSign } from '../../../engine/figures/person'
import type { Triple } from '../../../engine/geometry/triple'
import { collisionBox } from '../../../engine/layout/collision-box'
import type { PropPlacement } from '../../../engine/layout/prop-definition'
import type { PoseState } from '../../../engine/layout/pose-state'
import { orientBalloon } from '../../../engine/props/hand/balloon/orient-balloon'
import { fitParasolToHeads } from '../../../engine/props/hand/parasol/fit-parasol-to-heads'
import { figureOf } from '../figure-of'
import { torsoForward } from './torso-forward'

/** Away from both bodies, level. */
export function outwardOf(pose: PoseState, { ownerId, side, handPosition }: PropPlacement): Vector3 {
  const owner = figureOf(pose, ownerId)
  // Levelled and brought to length 1, so a near body counts no more than a far one.
  const awayFrom = ({ userData: { poseRig } }: Figure) =>
    handPosition.clone().sub(poseRig.torsoPivot.getWorldPosition(new Vector3())).setY(0).normalize()
  // With the hand midway between the two, the directions away from them cancel out and the owner's
  // forward decides.
  const outward = awayFrom(owner)
    .add(awayFrom(figureOf(pose, partnerOf(ownerId))))
    .addScaledVector(torsoForward(owner), 0.9)
  // A sum close to zero has no direction worth using; the owner's own side, on the side of the
  // hand, takes over.
  if (outward.lengthSq() > 1e-8) return outward.normalize()
  const sideways = new Vector3(sideSign(side), 0, 0)
  return sideways.transformDirection(owner.userData.poseRig.torsoPivot.matrixWorld).setY(0).normalize()
}

function fitParasol(prop: Object3D, pose: PoseState, { ownerId, handPosition }: PropPlacement): void {
  // The holder's head comes first, and the fit below relies on that order.
  const heads = [ownerId, partnerOf(ownerId)].map((person) => collisionBox(figureOf(pose, person), ['head']))
  const [own, partner] = heads.map((box) => box.getCenter(new Vector3()))
  fitParasolToHeads(prop, {
    handPosition,
    headTop: heads[0].max.y,
    partnerHeadTop: heads[1].max.y,
    holderHeadCenter: own,
    partnerHeadCenter: partner,
  })
}

type BySide = Triple | ((side: Side) => Triple)

/** As somebody holds a thing of their own choice, not as an action shows it. */
export function placeUserProp(
  prop: Object3D,
  pose: PoseState,
  placement: PropPlacement,
  outward: Vector3,
): void {
  const { propId, side, definition, handPosition } = placement
  const { userScale, userOffset, userRotation, userOrientation } = definition
  const ofSide = (value: BySide) => (typeof value === 'function' ? value(side) : value)
  if (userScale) prop.scale.setScalar(userScale)
  // Only props oriented in the world are placed here; others keep the place and turn they came
  // with. The user's orientation wins over the definition's.
  if ((userOrientation ?? definition.orientation) === 'world') {
    // The offset runs along the world's axes from the hand, however the hand is turned.
    prop.position.set(...ofSide(userOffset ?? definition.offset)).add(handPosition)
    prop.quaternion.setFromEuler(new Euler(...ofSide(userRotation ?? definition.rotation)))
  }
  if (propId === 'parasol') fitParasol(prop, pose, placement)
  if (propId === 'balloon') {
    // Clears the turn set above, so that the balloon is oriented from scratch.
    prop.quaternion.identity()
    orientBalloon(prop, { outward })
  }
}
