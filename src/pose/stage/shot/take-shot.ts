/*
 * Takes one still picture of the stage and hands it back as a PNG. The stage is first settled and
 * given high shadow quality; then a shot camera is prepared, handles and held phones are hidden,
 * and the shot renderer draws into its own canvas. All of this borrows the live stage
 * synchronously, so no frame of the loop can fall in between. Both `finally` blocks put back what
 * was borrowed, even when drawing throws.
 */
import { type Object3D, PerspectiveCamera } from 'three'
import { getQuality } from '../../composer/quality/quality'
import { qualityPreset } from '../../composer/quality/quality-profiles'
import { viewCamera } from '../cameras/active-camera'
import { fitAspects, rootSize } from '../cameras/fit-aspect'
import { frameSelfieCamera } from '../cameras/selfie-framing'
import { hideHighlights } from '../highlights/highlights'
import { placeLabels } from '../labels/labels'
import { fitShadows } from '../loop/apply-quality'
import { drawPhoneScreen, withHidden } from '../loop/phone-screen'
import { aimCameraFill, updateFog } from '../night/night-look'
import { heldPhones } from '../people/held-phone'
import type { Stage } from '../stage'
import { cropToShot } from './screen-crop'
import { settle } from './settle'
import { SHOT, type ShotRenderer } from './shot-renderer'

/** Draws with the camera of the shot, and gives the camera back as it was. */
function withShotCamera(stage: Stage, draw: (camera: PerspectiveCamera, hidden: Object3D[]) => void): void {
  // A fresh camera takes the crop, so the camera on the screen needs no restoring here.
  if (stage.shotFromScreen) {
    const camera = new PerspectiveCamera()
    cropToShot(camera, viewCamera(stage), rootSize(stage))
    draw(camera, [])
    return
  }
  const { selfieCamera } = stage
  selfieCamera.clearViewOffset()
  selfieCamera.aspect = SHOT.width / SHOT.height
  try {
    frameSelfieCamera(stage)
    draw(selfieCamera, heldPhones(stage))
  } finally {
    // The framing was worked out for 1080 / 1920, so the aspect goes back first and the framing is
    // then done again for it.
    fitAspects(stage)
    frameSelfieCamera(stage)
  }
}

function draw(stage: Stage, shots: ShotRenderer): HTMLCanvasElement {
  const { renderer, filmPass } = shots.get()
  const { scene, handles, pose, view, shotFromScreen } = stage
  withShotCamera(stage, (camera, hidden) => {
    placeLabels(stage, performance.now(), camera, SHOT.height)
    updateFog(stage)
    hideHighlights(stage)
    withHidden([...hidden, ...handles.values()], () => {
      renderer.shadowMap.needsUpdate = true
      if (shotFromScreen && view === 'orbit' && pose.phone && getQuality().phonePreview)
        drawPhoneScreen(stage, renderer)
      aimCameraFill(stage, camera)
      // A render clears this flag in three.js, so the phone's picture may have used up the first
      // request.
      renderer.shadowMap.needsUpdate = true
      if (filmPass) filmPass.render(scene, camera, 0, { freezeGrain: true })
      else renderer.render(scene, camera)
    })
  })
  return renderer.domElement
}

const encode = (canvas: HTMLCanvasElement): Promise<Blob> =>
  new Promise((resolve, reject) => {
    canvas.toBlob((blob) => (blob ? resolve(blob) : reject(new Error('无法生成 PNG'))), 'image/png')
  })

/** The couple as a PNG, without anything that is only there to touch. */
export async function takeShot(stage: Stage, shots: ShotRenderer): Promise<Blob> {
  settle(stage)
  // Shots have shadows even where the screen has none.
  fitShadows(stage, qualityPreset('high'))
  let picture: Promise<Blob>
  try {
    // `toBlob` is called before `finally` runs; only the encoding is still open when the stage
    // gets its own shadows back.
    picture = encode(draw(stage, shots))
  } finally {
    fitShadows(stage, getQuality())
    stage.requestRender()
  }
  return picture
}
