import { frameSelfieCamera } from '../cameras/selfie-framing'
import type { Stage } from '../stage'
import { showHeldPhone } from './held-phone'

/** After every solve: what it built anew gets its looks, and the phone's camera its place. */
export function poseChanged(stage: Stage): void {
  showHeldPhone(stage)
  frameSelfieCamera(stage)
  stage.shadowsDirty = true
}
