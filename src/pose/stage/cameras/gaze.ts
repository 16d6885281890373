/*
 * Decides how strongly the heads turn and towards which point. `setGazeWeight` stores the weight
 * or starts an animation, `stepGaze` moves it on, and `turnHeads` applies it to the figures.
 * Neither of the first two turns a head, so `turnHeads` has to follow.
 */
import { MathUtils, Vector3 } from 'three'
import { aimHeads } from './aim-heads'
import { findAction } from '../../engine/actions/pose-actions'
import { isOfficialSelfie } from '../../engine/official/selfie-variants'
import { easedProgress } from '../animations'
import type { Stage } from '../stage'

/** Who is photographed looks at the phone: in its own view, and where the action says so. */
export function gazeTarget({ view, pose: { rig } }: Stage): number {
  const looksAtPhone =
    isOfficialSelfie(rig.actionId) || (rig.actionId && findAction(rig.actionId)?.lookAtPhone === true)
  return view === 'selfie' || looksAtPhone ? 1 : 0
}

export function setGazeWeight(stage: Stage, weight: number, { animate = true } = {}): void {
  if (animate) {
    // Starts from the weight reached so far, so a change halfway through doesn't make the heads
    // jump.
    stage.gazeAnimation = { start: performance.now(), duration: 280, from: stage.gazeWeight, to: weight }
  } else {
    // Without this, a running animation would overwrite the weight at its next step.
    stage.gazeAnimation = null
    stage.gazeWeight = weight
  }
}

export function stepGaze(stage: Stage, now: number): void {
  const { gazeAnimation } = stage
  if (!gazeAnimation) return
  const progress = easedProgress(gazeAnimation, now)
  stage.gazeWeight = MathUtils.lerp(gazeAnimation.from, gazeAnimation.to, progress)
  if (progress === 1) stage.gazeAnimation = null
}

function gazePoint({
  viewTransition,
  transitionCamera,
  view,
  selfieCamera,
  orbitCamera,
  pose,
}: Stage): Vector3 {
  // During a transition the heads follow the camera that draws it. This is the camera's own
  // vector, not a copy, so callers must not write to it.
  if (viewTransition) return transitionCamera.position
  if (view === 'selfie') return selfieCamera.position
  return pose.phone?.getWorldPosition(new Vector3()) ?? orbitCamera.position
}

/** Turns both heads to what they look at now. */
export const turnHeads = (stage: Stage, weight = stage.gazeWeight): void =>
  aimHeads(stage.pose, gazePoint(stage), weight)
