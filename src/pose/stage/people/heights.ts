import { MathUtils } from 'three'
import { findAction } from '../../engine/actions/pose-actions'
import type { Both } from '../../engine/figures/person'
import { HEIGHT_RANGE_CM } from '../../engine/figures/proportions'
import { isOfficialKiss } from '../../engine/official/kiss-variants'
import { setKissHeights } from '../../engine/solve/solve-kiss'
import { setPoseHeights, solvePose } from '../../engine/solve/solve-pose'
import { easedProgress } from '../animations'
import { fitOrbitDefault } from '../cameras/orbit-framing'
import type { Stage } from '../stage'
import { poseChanged } from './pose-changed'

const wanted = ({ settings: { heightA, heightB } }: Stage): Both<number> => ({ A: heightA, B: heightB })

/** Shows the couple at these heights. Feet find the floor with a full solve, which is worth it only at the end. */
function applyHeights(stage: Stage, heights: Both<number>, isLast: boolean): void {
  const { pose, posing } = stage
  const { actionId } = pose.rig
  stage.visualHeights = heights
  if (isLast && isOfficialKiss(actionId)) setKissHeights(pose, heights.A, heights.B)
  else {
    setPoseHeights(pose, heights.A, heights.B)
    const isComposed = actionId !== null && findAction(actionId)?.compose !== undefined
    if (posing && isComposed && !stage.userEdited) posing.reapplyAction()
    else if (isLast) solvePose(pose)
  }
  fitOrbitDefault(stage, heights)
  poseChanged(stage)
}

export function setHeights(stage: Stage, heightA: number, heightB: number): void {
  const { min, max } = HEIGHT_RANGE_CM
  const { settings, labels } = stage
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
  applyHeights(stage, progress === 1 ? to : { A: at('A'), B: at('B') }, progress === 1)
}

export function settleHeights(stage: Stage): void {
  if (!stage.heightAnimation) return
  stage.heightAnimation = null
  applyHeights(stage, wanted(stage), true)
}
