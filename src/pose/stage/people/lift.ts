/*
 * Moves a person's liftY over time. animateLift stores the start time, the duration and both
 * heights on the stage; stepLifts turns the current time into a height for each running lift, then
 * solves the pose once for both people. Entries that have arrived become null, and those nulls are
 * how isLifting knows that nothing is under way.
 */
import { MathUtils } from 'three'
import { PERSON_IDS, type PersonId } from '../../engine/figures/person'
import { solvePose } from '../../engine/solve/solve-pose'
import { easedProgress } from '../animations'
import type { Stage } from '../stage'
import { poseChanged } from './pose-changed'

/** Raises or lowers somebody, in metres. */
export function animateLift(
  stage: Stage,
  person: PersonId,
  liftY: number,
  { animate = true, duration = 150 } = {},
): void {
  const { rig } = stage.pose
  const body = rig.manualBody[person]
  // Only the value is written here, without a solve, so the height shows after the caller's next
  // one.
  if (!animate) {
    stage.liftAnimations[person] = null
    body.liftY = liftY
    return
  }
  rig.skipCrossArmClearance = true
  stage.liftAnimations[person] = { start: performance.now(), duration, from: body.liftY, to: liftY }
}

export const isLifting = ({ liftAnimations }: Stage): boolean =>
  liftAnimations.A !== null || liftAnimations.B !== null

export function stepLifts(stage: Stage, now: number): void {
  if (!isLifting(stage)) return
  const { pose, liftAnimations } = stage
  for (const person of PERSON_IDS) {
    const lift = liftAnimations[person]
    if (!lift) continue
    const progress = easedProgress(lift, now)
    pose.rig.manualBody[person].liftY = MathUtils.lerp(lift.from, lift.to, progress)
    if (progress === 1) liftAnimations[person] = null
  }
  // A drag needs the same flag, so a lift that ends in the middle of one must leave it on.
  pose.rig.skipCrossArmClearance = isLifting(stage) || stage.dragPointer !== null
  solvePose(pose)
  poseChanged(stage)
}

export const settleLifts = (stage: Stage): void => stepLifts(stage, Infinity)
