/*
 * Moves one foot with the finger, in the space of the owner's bodyRoot. The finger's way since the
 * press is added to the leg target of that moment, after the point has been pushed out of the
 * partner, and the sum is limited to a box. The foot is then put on the ground unless it counts as
 * raised, and the pose is solved.
 */
import { MathUtils, Vector3 } from 'three'
import type { LegTarget } from '../../../engine/layout/pose-rig'
import { solvePose } from '../../../engine/solve/solve-pose'
import { figureOf, legOf } from '../figure-of'
import { groundHeight } from '../ground-height'
import type { Posing } from '../posing'
import type { DragStep, Held } from './drag'
import { followOnPlane } from './pointer'
import { pushOutOfPartner } from './push-out'

/** Pixels upwards after which a foot leaves the ground. */
export const RAISE = 45
/** Somebody who bends their knees needs both feet. */
const STANDING_HIP = 0.48

export function dragFoot(
  { stage }: Posing,
  { owner, side, limb: key }: Held,
  { clientY }: { clientY: number },
) {
  const { pose } = stage
  const { rig } = pose
  if (!key || !side) return null
  const figure = figureOf(pose, owner)
  const { bodyRoot } = figure.userData.poseRig
  const ankle = legOf(figure, side).ankle.getWorldPosition(new Vector3())
  const follow = followOnPlane(stage, ankle)
  const from = bodyRoot.worldToLocal(ankle.clone())
  // An existing target can differ from where the ankle really is. Adding only the way moved keeps
  // the foot from jumping at the first step.
  const before: LegTarget = rig.legTargets[key] ?? { x: from.x, y: from.y, z: from.z }

  const step: DragStep = (pointer) => {
    const point = follow(pointer)
    if (!point) return
    const moved = bodyRoot.worldToLocal(pushOutOfPartner(pose, owner, point)).sub(from)
    const target = new Vector3(
      MathUtils.clamp(before.x + moved.x, -0.36, 0.36),
      MathUtils.clamp(before.y + moved.y, -0.58, 0.2),
      MathUtils.clamp(before.z + moved.z, -0.42, 0.5),
    )
    // Screen y grows downwards, so this is positive for a finger that went up: 50 pixels raise the
    // foot, 45 don't yet. With the hips below 0.48 it stays down however far the finger goes.
    const isRaised = clientY - pointer.clientY > RAISE && rig.manualBody[owner].hipY >= STANDING_HIP
    if (!isRaised) {
      // The ground is a height in the world, so the target goes there and back to have its y
      // replaced.
      bodyRoot.localToWorld(target).setY(groundHeight(stage, owner))
      bodyRoot.worldToLocal(target)
    }
    const { x, y, z } = target
    // Spreading the old target keeps what else it holds, such as the bend that a knee drag left.
    rig.legTargets[key] = { ...before, x, y, z, grounded: !isRaised }
    solvePose(pose)
  }
  return step
}
