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
  const { wrist } = jointsInWorld(pose, arm)
  const follow = followOnPlane(stage, wrist)
  const figure = figureOf(pose, owner)
  let safe = rig.armTargets[key] ?? within(inTorso(figure, wrist), HAND_ROOM)
  rig.armElbowTargets[key] = null

  return (pointer) => {
    rig.armAnchorTargets = rig.armAnchorTargets.filter((of) => of.owner !== owner || of.side !== side)
    const point = follow(pointer)
    if (!point) return
    const target = within(inTorso(figure, pushOutOfPartner(pose, owner, point)), HAND_ROOM)
    rig.armTargets[key] = target
    solvePose(pose)
    const { torsoHits = 0, crossBodyCollisionFree = true } = pose.armStates[key] ?? {}
    if (torsoHits === 0 && crossBodyCollisionFree) {
      safe = target
      return
    }
    rig.armTargets[key] = safe
    solvePose(pose)
    tellPage(stage, 'arm-blocked')
  }
}
