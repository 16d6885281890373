/*
 * Brings all that depends on the pose or the camera up to date and then renders one picture. The
 * order matters: heads turn before the selfie camera is framed, and the camera is settled before
 * tags, handles and the night's camera lamp are placed by it.
 */
import { isOfficialSelfie } from '../../engine/official/selfie-variants'
import { activeCamera } from '../cameras/active-camera'
import { turnHeads } from '../cameras/gaze'
import { frameSelfieCamera } from '../cameras/selfie-framing'
import { placeHighlights } from '../highlights/highlights'
import { placeLabels } from '../labels/labels'
import { aimCameraFill, updateFog } from '../night/night-look'
import type { Stage } from '../stage'
import { updatePhoneScreen } from './phone-screen'
import { solesOf } from './soles'

/** Draws the stage as it is now, `pixelHeight` high when at rest. */
export function drawFrame(
  stage: Stage,
  now: number,
  { pixelHeight, isReduced }: { readonly pixelHeight: number; readonly isReduced: boolean },
): void {
  const { renderer, filmPass, scene, posing } = stage
  turnHeads(stage)
  if (isOfficialSelfie(stage.pose.rig.actionId)) frameSelfieCamera(stage)
  const camera = activeCamera(stage)
  // Tags and handles are placed before the renderer would refresh this matrix itself.
  camera.updateMatrixWorld()
  placeLabels(stage, now, camera, pixelHeight)
  posing?.placeHandles(camera)
  updateFog(stage)
  stage.floor.follow(solesOf(stage.pose))
  aimCameraFill(stage, camera)
  placeHighlights(stage)

  const { shadowMap } = renderer
  // The phone's picture would use up the new shadows that the stage's own asks for.
  shadowMap.needsUpdate = false
  if (!isReduced) updatePhoneScreen(stage, now)
  // With shadow maps off the mark stays set, so the shadows are drawn anew once they are on again.
  if (stage.shadowsDirty && shadowMap.enabled) {
    shadowMap.needsUpdate = true
    stage.shadowsDirty = false
  }
  // The film pass takes its time in seconds.
  if (filmPass) filmPass.render(scene, camera, now / 1000)
  else renderer.render(scene, camera)
}
