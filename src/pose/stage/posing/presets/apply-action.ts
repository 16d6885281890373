import type { ActionDefinition } from '@/pose/engine/actions/action-types'
import { composeAction } from '@/pose/engine/actions/compose-action'
import { pairDistance } from '@/pose/engine/layout/pair-distance'
import { neutralPose, type PoseRig } from '@/pose/engine/layout/pose-rig'
import type { PoseState } from '@/pose/engine/layout/pose-state'
import type { SceneEnvironment } from '@/pose/engine/scenes/scene-environment'
import { solvePose } from '@/pose/engine/solve/solve-pose'
import { aimHeads } from '../../cameras/aim-heads'
import { scoreArms, solveActionArms } from './action-arms'
import { applyActionFields, layOutStance } from './action-fields'
import { applyRecipe } from './action-recipe'
import { fitBedSupport } from './bed-support'

/** The couple at rest again; what the hands hold stays. */
export function resetPoseRig(rig: PoseRig): void {
  Object.assign(rig, neutralPose(), { bodyCollision: null })
}

/**
 * Lets the couple do an action in its set, which is already built. False when the hands or the bed leave no
 * way to do it: then the couple is at rest.
 */
export function applyAction(
  state: PoseState,
  definition: ActionDefinition,
  scene: Pick<SceneEnvironment, 'anchors' | 'colliders'>,
): boolean {
  const { rig, heightA, heightB } = state
  const action = composeAction(definition, heightA, heightB)
  const separation = pairDistance(heightA, heightB)
  resetPoseRig(rig)
  rig.skipCrossArmClearance = false
  rig.sceneAnchors = scene.anchors
  rig.manualOverlap = action.manualOverlap
  layOutStance(rig, action, separation)
  applyActionFields(rig, action, separation)

  const safety = solveActionArms(state, action)
  rig.actionSafety = safety
  const refuse = () => {
    resetPoseRig(rig)
    solvePose(state)
    return false
  }
  if (safety.requireClear && !safety.safe) return refuse()
  rig.posePresetId = rig.actionId = action.id
  const support = fitBedSupport(state, scene.colliders)
  rig.sceneCollision = support
  if (!support.safe) return refuse()
  if (support.corrections > 0) {
    const report = scoreArms(rig)
    rig.actionSafety = { ...safety, ...report, safe: report.score === 0 }
  }
  if (action.recipe) {
    applyRecipe(rig, action.recipe)
    solvePose(state)
  }
  aimHeads(state, state.pair.position, 0)
  // A hand on a head goes where that head now is.
  if (rig.armAnchorTargets.some(({ kind }) => kind === 'head')) solvePose(state)
  return true
}
