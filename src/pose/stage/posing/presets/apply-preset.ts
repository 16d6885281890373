import { Vector3 } from 'three'
import type { ActionDefinition } from '../../../engine/actions/action-types'
import { findAction } from '../../../engine/actions/pose-actions'
import { emptyHands } from '../../../engine/layout/pose-rig'
import { getOfficialKissVariant } from '../../../engine/official/kiss-variants'
import { getOfficialSelfieVariant } from '../../../engine/official/selfie-variants'
import { applyOfficialKissPose } from '../../../engine/solve/solve-kiss'
import { solvePose } from '../../../engine/solve/solve-pose'
import { gazeTarget, setGazeWeight } from '../../cameras/gaze'
import { fitOrbitDefault, FRONT, resetOrbitCamera } from '../../cameras/orbit-framing'
import { poseChanged } from '../../people/pose-changed'
import { useScene } from '../../scene/use-scene'
import type { Stage } from '../../stage'
import type { Posing } from '../posing'
import { applyAction } from './apply-action'
import { applySelfie } from './apply-selfie'
import { fitBikeKiss } from './bike-kiss/fit-bike-kiss'

function poseCouple({ pose, environment }: Stage, action: ActionDefinition): boolean {
  const selfie = getOfficialSelfieVariant(action.id)
  const kiss = getOfficialKissVariant(action.id)
  pose.rig.handProps = emptyHands()
  if (selfie) applySelfie(pose, selfie)
  else if (kiss) applyOfficialKissPose(pose, kiss)
  else return applyAction(pose, action, environment!)
  return true
}

function frameCouple(stage: Stage, { id, camera }: ActionDefinition): void {
  fitOrbitDefault(stage)
  if (stage.view !== 'orbit') return
  if (getOfficialSelfieVariant(id)) {
    stage.controls.target.set(0.02, 0.98, 0)
    stage.orbitCamera.position.copy(new Vector3(...FRONT).setLength(3.45).setY(1.08))
    resetOrbitCamera(stage, 'fit')
  } else if (camera || getOfficialKissVariant(id)) resetOrbitCamera(stage, 'action')
}

/** Nothing goes on that was begun with the pose before. */
export function endMoves({ stage }: Posing): void {
  stage.liftAnimations = { A: null, B: null }
  stage.userEdited = false
}

/**
 * Lets the couple do an action, with only what it puts into their hands itself. False when there is no such
 * action, or when it doesn't fit these two: then the pose before it stays.
 */
export function applyPreset(posing: Posing, id: string, { keepCamera = false } = {}): boolean {
  const { stage } = posing
  const { pose } = stage
  const action = findAction(id)
  if (!action) return false
  // An action writes new tables into the rig, so the old ones stay whole.
  const { sceneAnchors: _, ...before } = pose.rig
  const sceneBefore = stage.environment?.id ?? 'studio'
  useScene(stage, action.scene)
  if (!poseCouple(stage, action)) {
    useScene(stage, sceneBefore)
    Object.assign(pose.rig, before)
    solvePose(pose)
    poseChanged(stage)
    return false
  }
  endMoves(posing)
  posing.drag = null
  poseChanged(stage)
  setGazeWeight(stage, gazeTarget(stage), { animate: false })
  if (!keepCamera) frameCouple(stage, action)
  fitBikeKiss(stage)
  return true
}
