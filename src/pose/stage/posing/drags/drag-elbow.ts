import { MathUtils, Vector3 } from 'three'
import { FIGURE_PROPORTIONS } from '../../../engine/figures/proportions'
import { MeasuredBody } from '../../../engine/measures/measured-body'
import { solvePose } from '../../../engine/solve/solve-pose'
import { jointsInWorld } from '../../reports/arm-world'
import { tellPage } from '../../tell-page'
import { figureOf } from '../figure-of'
import type { Posing } from '../posing'
import type { DragStep, Held } from './drag'
import { followOnPlane } from './pointer'
import { inTorso, type Room, within } from './torso-point'

const ELBOW_ROOM: Room = { x: [-0.52, 0.52], y: [-0.16, 0.5], z: [-0.42, 0.5] }
/** Metres by which a hand may give way to its elbow. */
const STILL = 0.003

/** The elbow turns towards the finger, while the hand keeps its place. */
export function dragElbow({ stage }: Posing, { owner, limb: key }: Held): DragStep | null {
  const { pose } = stage
  const { rig } = pose
  const arm = key && pose.armStates[key]
  if (!arm) return null
  const { shoulder, elbow, wrist } = jointsInWorld(pose, arm)
  const follow = followOnPlane(stage, shoulder)
  const figure = figureOf(pose, owner)
  const length = shoulder.distanceTo(elbow)
  const margin = FIGURE_PROPORTIONS.armRadius * figure.userData.preset.handScale + 0.003
  const forward = Math.min(0.12, inTorso(figure, wrist).z + 0.012)
  let safe = rig.armElbowTargets[key]

  return (pointer) => {
    const point = follow(pointer)
    if (!point) return
    const direction = point.sub(shoulder)
    if (direction.lengthSq() < 1e-8) direction.copy(elbow).sub(shoulder)
    if (direction.lengthSq() < 1e-8) direction.set(0, -1, 0)
    const wanted = direction.setLength(length).add(shoulder)
    const target = within(inTorso(figure, new MeasuredBody(figure).pushOut(wanted, margin)), ELBOW_ROOM)
    target.z = MathUtils.clamp(target.z, -0.2, Math.max(-0.2, forward))
    rig.armElbowTargets[key] = target
    rig.actionSafety = null
    solvePose(pose)
    const now = pose.armStates[key]
    if (now && pose.pair.localToWorld(new Vector3().copy(now.wrist)).distanceTo(wrist) <= STILL) {
      safe = target
      return
    }
    rig.armElbowTargets[key] = safe
    solvePose(pose)
    tellPage(stage, 'contact-blocked')
  }
}
