/*
 * Turns an arm about its shoulder while the hand is held where it was when the finger came. Each
 * step sets the elbow at upper arm's length towards the finger, moves it out of the owner's body,
 * limits it to a box around the torso and solves. It then counts the torso hits and, if there are
 * more than before, goes back to the last accepted arm and tells the page.
 */
import { MathUtils } from 'three'
import { FIGURE_PROPORTIONS } from '../../../engine/figures/proportions'
import { MeasuredBody } from '../../../engine/measures/measured-body'
import { elbowFromTarget } from '../../../engine/solve/arm-search'
import { solvePose } from '../../../engine/solve/solve-pose'
import { jointsInWorld } from '../../reports/arm-world'
import { tellPage } from '../../tell-page'
import { figureOf } from '../figure-of'
import type { Posing } from '../posing'
import type { DragStep, Held } from './drag'
import { followOnPlane } from './pointer'
import { inTorso, type Room, within } from './torso-point'

const ELBOW_ROOM: Room = { x: [-0.52, 0.52], y: [-0.16, 0.5], z: [-0.42, 0.5] }

/** The elbow turns towards the finger about an arm whose hand keeps its place. */
export function dragElbow({ stage }: Posing, { owner, limb: key }: Held): DragStep | null {
  const { pose } = stage
  const { rig } = pose
  const arm = key && pose.armStates[key]
  if (!arm) return null
  const { shoulder, elbow, wrist } = jointsInWorld(pose, arm)
  const follow = followOnPlane(stage, shoulder)
  const figure = figureOf(pose, owner)
  // Measured from the arm as it is posed, so the drag keeps both lengths.
  const [upper, lower] = [shoulder.distanceTo(elbow), elbow.distanceTo(wrist)]
  const margin = FIGURE_PROPORTIONS.armRadius * figure.userData.preset.handScale + 0.003
  const hand = inTorso(figure, wrist)
  // How far forward the elbow may go follows from the hand: a hand at z 0.05 allows 0.062. The
  // limit stays between -0.2 and 0.12.
  const forward = Math.max(-0.2, Math.min(0.12, hand.z + 0.012))
  const countHits = () => {
    const { torsoHits = 0, partnerTorsoHits = 0 } = pose.armStates[key] ?? {}
    return torsoHits + partnerTorsoHits
  }
  // Until a step is accepted, this is the arm as the drag found it, whose targets may be unset.
  let safe = { hits: countHits(), wrist: rig.armTargets[key], elbow: rig.armElbowTargets[key] }

  return (pointer) => {
    const point = follow(pointer)
    if (!point || point.distanceToSquared(shoulder) < 1e-8) return
    // Only the direction of the finger counts. The point is changed in place and serves as scratch
    // space below.
    const wanted = point.sub(shoulder).setLength(upper).add(shoulder)
    const room = within(inTorso(figure, new MeasuredBody(figure).pushOut(wanted, margin)), ELBOW_ROOM)
    const { torsoPivot } = figure.userData.poseRig
    const target = torsoPivot.localToWorld(wanted.set(room.x, room.y, MathUtils.clamp(room.z, -0.2, forward)))
    rig.armTargets[key] = hand
    rig.armElbowTargets[key] = inTorso(figure, elbowFromTarget(shoulder, wrist, target, upper, lower, target))
    rig.actionSafety = null
    solvePose(pose)
    // An arm around somebody touches them already; only more of it is refused.
    const hits = countHits()
    // The allowance only shrinks: an arm that began with 2 hits and reached 0 is refused at 1 from
    // then on.
    if (hits <= safe.hits) {
      safe = { hits, wrist: hand, elbow: rig.armElbowTargets[key] }
      return
    }
    rig.armTargets[key] = safe.wrist
    rig.armElbowTargets[key] = safe.elbow
    // The refused arm has already been solved, so the old targets need a solve of their own.
    solvePose(pose)
    tellPage(stage, 'contact-blocked')
  }
}
