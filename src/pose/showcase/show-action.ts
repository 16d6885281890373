/*
 * Changes what the couple does on a running stage, in one go and without a fade. The set is
 * exchanged first, then the figures are posed, and the gaze and the camera follow from the new
 * pose. An id that no action has leaves the stage untouched.
 */
import { applyAction } from '../stage/posing/presets/apply-action'
import { applySelfie } from '../stage/posing/presets/apply-selfie'
import { findAction } from '../engine/actions/pose-actions'
import { emptyHands } from '../engine/layout/pose-rig'
import { getOfficialKissVariant } from '../engine/official/kiss-variants'
import { getOfficialSelfieVariant } from '../engine/official/selfie-variants'
import { applyOfficialKissPose } from '../engine/solve/solve-kiss'
import { gazeTarget, setGazeWeight } from '../stage/cameras/gaze'
import { resetOrbitCamera } from '../stage/cameras/orbit-framing'
import { poseChanged } from '../stage/people/pose-changed'
import { useScene } from '../stage/scene/use-scene'
import type { Stage } from '../stage/stage'

/** Lets the couple on a stage without posing do something. */
export function showAction(stage: Stage, id: string): void {
  const action = findAction(id)
  if (!action) return
  // Must precede the posing, because `applyAction` is handed the stage's environment and takes it
  // to be there.
  useScene(stage, action.scene)
  stage.pose.rig.handProps = emptyHands()
  const selfie = getOfficialSelfieVariant(id)
  const kiss = getOfficialKissVariant(id)
  if (selfie) applySelfie(stage.pose, selfie)
  else if (kiss) applyOfficialKissPose(stage.pose, kiss)
  else applyAction(stage.pose, action, stage.environment!)
  poseChanged(stage)
  setGazeWeight(stage, gazeTarget(stage), { animate: false })
  // Reads the posed figures and the action's camera from the rig, so it can't move ahead of the
  // posing.
  resetOrbitCamera(stage, 'action')
  stage.requestRender()
}
