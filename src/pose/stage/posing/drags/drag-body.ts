/*
 * Builds the drags that change a whole body: its place, its turn, the lean of its chest and the
 * height of its hips. Each function notes the starting values when the finger comes and returns a
 * step that works from the whole way since then, so a finger that goes back brings the value back
 * too. A step writes to the rig and then solves the pose, which is what moves the figures.
 */
import { MathUtils, Vector3 } from 'three'
import { FIGURE_PROPORTIONS } from '../../../engine/figures/proportions'
import { limbKey, PERSON_IDS, type PersonId, SIDES } from '../../../engine/figures/person'
import { solvePose } from '../../../engine/solve/solve-pose'
import { activeCamera } from '../../cameras/active-camera'
import { jointsInWorld } from '../../reports/arm-world'
import type { Stage } from '../../stage'
import { figureOf, legOf } from '../figure-of'
import { groundHeight } from '../ground-height'
import type { Posing } from '../posing'
import type { DragStep, Held } from './drag'
import type { Pointer } from './pointer'
import { inTorso } from './torso-point'

const { hipY: STANDING } = FIGURE_PROPORTIONS
const FARTHEST = 0.6

/** Arms that nothing holds keep their shape while their body goes elsewhere. */
function pinFreeArms({ pose }: Stage): void {
  const { rig, armStates } = pose
  for (const person of PERSON_IDS) {
    for (const side of SIDES) {
      const key = limbKey(person, side)
      const arm = armStates[key]
      // Arms that the action itself aims are left to it; a missing arm state has no joints to
      // read.
      if (!arm || rig.actionArmTargets[key]) continue
      const { elbow, wrist } = jointsInWorld(pose, arm)
      // Kept relative to the torso, so the same numbers carry the arm along when the body moves.
      rig.armTargets[key] = inTorso(arm.owner, wrist)
      rig.armElbowTargets[key] = inTorso(arm.owner, elbow)
    }
  }
}

/** The person follows the finger over the ground. */
export function dragPlace({ stage }: Posing, { owner }: Held, from: Pointer): DragStep {
  const { pose } = stage
  const { rig, pair } = pose
  const camera = activeCamera(stage)
  // A pointer gives only two coordinates. The figure's own depth in the picture supplies the
  // third, so the unprojected point moves at the figure's distance from the camera.
  const depth = figureOf(pose, owner).getWorldPosition(new Vector3()).project(camera).z
  const underPointer = ({ ndc }: Pointer) =>
    pair.worldToLocal(new Vector3(ndc.x, ndc.y, depth).unproject(camera))
  const start = underPointer(from)
  // A copy, because each step counts from the offset at the start.
  const offset = { ...rig.offsets[owner] }
  pinFreeArms(stage)
  rig.manualOverlap = true

  return (pointer) => {
    // Without a usable depth every unprojected point would be NaN, and so would the offset.
    if (!Number.isFinite(depth)) return
    const moved = underPointer(pointer).sub(start)
    // The limit holds for one drag and not for the place itself: from an x of 0.2, a pull of 0.9
    // ends at 0.8, and a new drag can go on from there. The height of the moved point is dropped.
    rig.offsets[owner] = {
      x: offset.x + MathUtils.clamp(moved.x, -FARTHEST, FARTHEST),
      z: offset.z + MathUtils.clamp(moved.z, -FARTHEST, FARTHEST),
    }
    solvePose(pose)
  }
}

export function dragTurn({ stage: { pose } }: Posing, { owner }: Held, { clientX }: Pointer): DragStep {
  const body = pose.rig.manualBody[owner]
  const start = body.rotationY
  return (pointer) => {
    // In radians: 100 pixels to the right add 1.8. There is no limit, so somebody can be turned
    // all the way round.
    body.rotationY = start + 0.018 * (pointer.clientX - clientX)
    solvePose(pose)
  }
}

export function dragChest({ stage: { pose } }: Posing, { owner }: Held, from: Pointer): DragStep {
  const body = pose.rig.manualBody[owner]
  const { torsoPitch, torsoRoll } = body
  return ({ clientX, clientY }) => {
    // Screen y grows downwards, so pulling down raises the pitch: 100 pixels add 0.7. The limit
    // applies to the sum, not to the way of the finger.
    body.torsoPitch = MathUtils.clamp(torsoPitch + 0.007 * (clientY - from.clientY), -1.15, 1.15)
    body.torsoRoll = MathUtils.clamp(torsoRoll - 0.006 * (clientX - from.clientX), -0.85, 0.85)
    solvePose(pose)
  }
}

/** Down, the knees bend and both feet stay; all the way up, the person stands straight again. */
export function dragHip({ stage }: Posing, { owner }: Held, from: Pointer): DragStep {
  const { pose } = stage
  const { rig } = pose
  const figure = figureOf(pose, owner)
  const { bodyRoot } = figure.userData.poseRig
  const start = rig.manualBody[owner].hipY
  // World places from before the hips move. Each step works from these, so the feet don't drift.
  const feet = SIDES.map((side) => legOf(figure, side).ankle.getWorldPosition(new Vector3()))
  const setLegs = (person: PersonId, targets: readonly Vector3[] | null) =>
    SIDES.forEach((side, index) => {
      const foot = targets?.[index]
      rig.legTargets[limbKey(person, side)] = foot
        ? { x: foot.x, y: foot.y, z: foot.z, grounded: true }
        : null
    })

  return ({ clientY }) => {
    // 100 pixels down lower the hips by 0.3, to 0.16 at the least and standing height at the most.
    const hipY = MathUtils.clamp(start - 0.003 * (clientY - from.clientY), 0.16, STANDING)
    rig.manualBody[owner].hipY = hipY
    // Standing again, both leg targets are given up. The small tolerance absorbs rounding.
    if (hipY >= STANDING - 0.0001) setLegs(owner, null)
    else {
      const ground = groundHeight(stage, owner)
      // The targets are local to bodyRoot, so it has to be at its new height, with fresh matrices,
      // before the feet are converted. Otherwise they would be off by the change in height.
      bodyRoot.position.y = hipY
      bodyRoot.updateWorldMatrix(true, false)
      setLegs(
        owner,
        feet.map((foot) => bodyRoot.worldToLocal(foot.clone().setY(ground))),
      )
    }
    solvePose(pose)
  }
}
