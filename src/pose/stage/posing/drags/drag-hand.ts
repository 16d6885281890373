/*
 * Moves one hand with the finger and takes back what collides. Each step puts the wrist at the
 * pointer, out of the partner and within the hand's room, solves, and reads the hits from the
 * solved arm. A free arm becomes the new safe state; otherwise the last safe one is restored and
 * solved again, and the page is told.
 */
import { solvePose } from '../../../engine/solve/solve-pose'
import { jointsInWorld } from '../../reports/arm-world'
import { tellPage } from '../../tell-page'
import { figureOf } from '../figure-of'
import type { Posing } from '../posing'
import type { DragStep, Held } from './drag'
import { followOnPlane } from './pointer'
import { pushOutOfPartner } from './push-out'
import { HAND_ROOM, inTorso, within } from './torso-point'

/** The hand goes where the finger goes, but never through a body. */
export function dragHand({ stage }: Posing, { owner, side, limb: key }: Held): DragStep | null {
  const { pose } = stage
  const { rig } = pose
  const arm = key && pose.armStates[key]
  if (!arm) return null
  const follow = followOnPlane(stage, jointsInWorld(pose, arm).wrist)
  const figure = figureOf(pose, owner)
  const read = () => ({
    wrist: rig.armTargets[key],
    elbow: rig.armElbowTargets[key],
    anchors: rig.armAnchorTargets,
  })
  // Until the hand has found a free place, it stays as the action has it.
  let safe = read()

  return (pointer) => {
    const point = follow(pointer)
    if (!point) return
    rig.armTargets[key] = within(inTorso(figure, pushOutOfPartner(pose, owner, point)), HAND_ROOM)
    // An elbow target belongs to the former place of the hand, so it is dropped and the solve
    // starts without one.
    rig.armElbowTargets[key] = null
    // Only this hand's anchors go, those of the other hand and the partner stay. The filter makes
    // a new array, so the one kept in safe still has them for the way back.
    rig.armAnchorTargets = rig.armAnchorTargets.filter((of) => of.owner !== owner || of.side !== side)
    solvePose(pose)
    // The result exists only after the solve. Values that are absent count as free.
    const { torsoHits = 0, crossBodyCollisionFree = true } = pose.armStates[key] ?? {}
    if (torsoHits === 0 && crossBodyCollisionFree) {
      safe = read()
      return
    }
    rig.armTargets[key] = safe.wrist
    rig.armElbowTargets[key] = safe.elbow
    rig.armAnchorTargets = safe.anchors
    solvePose(pose)
    tellPage(stage, 'arm-blocked')
  }
}
