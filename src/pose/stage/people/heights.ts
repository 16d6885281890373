/*
 * Moves the couple from the heights now shown to those in the settings. Setting heights updates
 * the tags at once and starts a tween, each step applies the heights in between to the pose, and
 * the last one does the costly solving. Settling skips straight to that last step.
 */
import { MathUtils } from 'three'
import { findAction } from '../../engine/actions/pose-actions'
import type { Both } from '../../engine/figures/person'
import { HEIGHT_RANGE_CM } from '../../engine/figures/proportions'
import { isOfficialKiss } from '../../engine/official/kiss-variants'
import { isOfficialSelfie } from '../../engine/official/selfie-variants'
import { setKissHeights } from '../../engine/solve/solve-kiss'
import { setPoseHeights, solvePose } from '../../engine/solve/solve-pose'
import { easedProgress } from '../animations'
import { fitOrbitDefault } from '../cameras/orbit-framing'
import type { Stage } from '../stage'
import { poseChanged } from './pose-changed'

const wanted = ({ settings: { heightA, heightB } }: Stage): Both<number> => ({ A: heightA, B: heightB })

/** An action that depends on the heights is laid anew, until somebody changed it by hand. */
function isComposed({ pose: { rig }, userEdited }: Stage): boolean {
  const { actionId } = rig
  if (userEdited || !actionId) return false
  return isOfficialSelfie(actionId) || findAction(actionId)?.compose !== undefined
}

/** Shows the couple at these heights. A kiss, and feet on the floor, are worth their solve only at the end. */
function applyHeights(stage: Stage, heights: Both<number>, isLast: boolean): void {
  const { pose, posing } = stage
  // Kept so that a later change can start from what is shown.
  stage.visualHeights = heights
  if (posing && isComposed(stage)) {
    // The pose counts in metres, the settings in centimetres: 175 becomes 1.75.
    pose.heightA = heights.A / 100
    pose.heightB = heights.B / 100
    posing.reapplyAction()
  } else if (isLast && isOfficialKiss(pose.rig.actionId)) setKissHeights(pose, heights.A, heights.B)
  else {
    setPoseHeights(pose, heights.A, heights.B)
    if (isLast) solvePose(pose)
  }
  fitOrbitDefault(stage, heights)
  poseChanged(stage)
}

export function setHeights(stage: Stage, heightA: number, heightB: number): void {
  const { min, max } = HEIGHT_RANGE_CM
  const { settings, labels } = stage
  // Rounded to whole centimetres first, then held within the range.
  settings.heightA = MathUtils.clamp(Math.round(heightA), min, max)
  settings.heightB = MathUtils.clamp(Math.round(heightB), min, max)
  labels.A.setValue(settings.heightA)
  labels.B.setValue(settings.heightB)
  stage.heightAnimation = {
    start: performance.now(),
    duration: 240,
    from: stage.visualHeights,
    to: wanted(stage),
  }
}

export function stepHeights(stage: Stage, now: number): void {
  const { heightAnimation } = stage
  if (!heightAnimation) return
  const { from, to } = heightAnimation
  const progress = easedProgress(heightAnimation, now)
  const at = (person: 'A' | 'B') => MathUtils.lerp(from[person], to[person], progress)
  if (progress === 1) stage.heightAnimation = null
  // The last step takes the goal itself, and its flag asks for the full solve.
  applyHeights(stage, progress === 1 ? to : { A: at('A'), B: at('B') }, progress === 1)
}

export function settleHeights(stage: Stage): void {
  // With no tween running the last step has already been applied, so another solve is spared.
  if (!stage.heightAnimation) return
  stage.heightAnimation = null
  applyHeights(stage, wanted(stage), true)
}
