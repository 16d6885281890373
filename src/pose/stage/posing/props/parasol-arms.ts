/*
 * Raises the arms that hold a parasol of the user's and gives them back later. Raising swaps an
 * arm's anchors for a fixed target and notes both in posing.parasolRaises; lowering reads these
 * notes to undo exactly that. An arm whose target has changed in between no longer matches its
 * note and is left alone.
 */
import { Vector3 } from 'three'
import { ARM_LENGTH } from '../../../engine/figures/proportions'
import {
  type ArmKey,
  limbKey,
  PERSON_IDS,
  partnerOf,
  type PersonId,
  type Side,
  SIDES,
} from '../../../engine/figures/person'
import type { PoseRig, TorsoPoint } from '../../../engine/layout/pose-rig'
import type { PoseState } from '../../../engine/layout/pose-state'
import { figureOf } from '../figure-of'
import type { Posing } from '../posing'
import { torsoForward } from './torso-forward'

const placeOf = (node: { getWorldPosition(point: Vector3): Vector3 }) => node.getWorldPosition(new Vector3())

/** Between the two and a little before them, so that the canopy covers both; else as far towards it as the arm goes. */
function raisedHand(pose: PoseState, person: PersonId, side: Side): TorsoPoint {
  const owner = figureOf(pose, person)
  const { torsoPivot, shoulderAnchors } = owner.userData.poseRig
  const partner = figureOf(pose, partnerOf(person)).userData.poseRig.torsoPivot
  const shoulder = placeOf(shoulderAnchors[side])
  const middle = placeOf(torsoPivot)
    .lerp(placeOf(partner), 0.5)
    .setY(shoulder.y - 0.05)
  const forward = torsoForward(owner)
  // 92% of the arm's length, so that the elbow keeps a slight bend.
  const reach = ARM_LENGTH * 0.92 * owner.userData.height
  const hand = middle.clone().addScaledVector(forward, 0.1)
  if (hand.distanceTo(shoulder) > reach) {
    const towards = middle.sub(shoulder).setY(0).normalize()
    // With the middle out of reach the hand goes 0.12 before the shoulder, 0.08 towards the middle
    // and 0.05 down, and is then held within reach.
    hand.copy(shoulder).addScaledVector(forward, 0.12).addScaledVector(towards, 0.08)
    hand.y -= 0.05
    hand.sub(shoulder).clampLength(0, reach).add(shoulder)
  }
  // Kept in the torso's own space, so the target goes along when the torso moves or leans.
  const { x, y, z } = torsoPivot.worldToLocal(hand)
  return { x, y, z }
}

const isSame = (one: TorsoPoint, other: TorsoPoint): boolean =>
  (['x', 'y', 'z'] as const).every((axis) => Math.abs(one[axis] - other[axis]) <= 0.000001)

/** Gives the raised arms back to the action; one that was moved by hand since stays where it is. */
export function lowerParasolArms(posing: Posing): void {
  const { rig } = posing.stage.pose
  for (const [key, { target, anchors }] of Object.entries(posing.parasolRaises)) {
    const current = rig.armTargets[key as ArmKey]
    // Neither the target nor the anchors of such an arm are touched, though its note is dropped
    // with the others.
    if (!current || !isSame(current, target)) continue
    rig.armTargets[key as ArmKey] = null
    rig.armAnchorTargets = [...rig.armAnchorTargets, ...anchors]
  }
  posing.parasolRaises = {}
}

export function raiseParasolArms(posing: Posing, occupied: PoseRig['handProps']): void {
  // Notes go into the object that posing holds at this moment. Lowering puts a new one in its
  // place, so it has to come before raising, not between reading and writing here.
  const { stage, userHandProps, parasolRaises } = posing
  const { rig } = stage.pose
  for (const person of PERSON_IDS) {
    for (const side of SIDES) {
      const key = limbKey(person, side)
      // An arm that already has a target is skipped, so calling this twice neither moves a raised
      // arm nor overwrites its noted anchors.
      if (userHandProps[person][side] !== 'parasol' || occupied[person][side] || rig.armTargets[key]) continue
      const isOfArm = (of: { owner: PersonId; side: Side }) => of.owner === person && of.side === side
      const anchors = rig.armAnchorTargets.filter(isOfArm)
      const target = raisedHand(stage.pose, person, side)
      // The arm's anchors go out while the target holds; other arms keep theirs.
      rig.armAnchorTargets = rig.armAnchorTargets.filter((anchor) => !isOfArm(anchor))
      rig.armTargets[key] = target
      parasolRaises[key] = { target, anchors }
    }
  }
}
