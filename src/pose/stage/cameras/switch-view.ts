/*
 * Switches between the orbit and selfie views, at once or by moving a third camera from one to the
 * other. setView stores both end poses in stage.viewTransition, stepViewTransition blends between
 * them for the time it is given, and endViewTransition clears the field. As long as that field is
 * set, the orbit controls stay off.
 */
import { MathUtils, type PerspectiveCamera } from 'three'
import { type CameraPose, easedProgress } from '../animations'
import { showHeldPhone } from '../people/held-phone'
import type { StageView } from '../pose-stage-api'
import type { Stage } from '../stage'
import { activeCamera, viewCamera } from './active-camera'
import { gazeTarget, setGazeWeight } from './gaze'
import { canOrbit } from './orbit-framing'
import { frameSelfieCamera } from './selfie-framing'

/**
 * Position and quaternion are cloned, so a stored end of the move doesn't change when its camera
 * does.
 */
const poseOf = ({ position, quaternion, fov }: PerspectiveCamera): CameraPose => ({
  position: position.clone(),
  quaternion: quaternion.clone(),
  fov,
})

export function setView(stage: Stage, asked: StageView, { animate = true } = {}): void {
  const view = asked === 'selfie' ? 'selfie' : 'orbit'
  // Asking for the current view again still counts as new during a move, so with animate off it
  // cuts that move short.
  const isNew = view !== stage.view || stage.viewTransition !== null
  if (isNew) frameSelfieCamera(stage)
  // Read before the view and the running transition are overwritten below, so the move starts from
  // the camera used until now.
  const from = poseOf(activeCamera(stage))
  stage.view = view
  stage.root.dataset.view = view
  showHeldPhone(stage)
  if (isNew) {
    const { transitionCamera, orbitCamera } = stage
    stage.viewTransition = null
    if (animate) {
      const to = poseOf(viewCamera(stage))
      transitionCamera.aspect = orbitCamera.aspect
      stage.viewTransition = { start: performance.now(), duration: 300, from, to }
      // Puts the transition camera at its start right away, before the first step.
      place(transitionCamera, from, from, 0)
    }
    setGazeWeight(stage, gazeTarget(stage), { animate })
  }
  stage.controls.enabled = !stage.viewTransition && canOrbit(stage)
}

function place(camera: PerspectiveCamera, from: CameraPose, to: CameraPose, progress: number): void {
  camera.position.lerpVectors(from.position, to.position, progress)
  camera.quaternion.slerpQuaternions(from.quaternion, to.quaternion, progress)
  camera.fov = MathUtils.lerp(from.fov, to.fov, progress)
  camera.updateProjectionMatrix()
  camera.updateMatrixWorld(true)
}

export function endViewTransition(stage: Stage): void {
  stage.viewTransition = null
  stage.controls.enabled = canOrbit(stage)
}

export function stepViewTransition(stage: Stage, now: number): void {
  const { viewTransition } = stage
  if (!viewTransition) return
  const progress = easedProgress(viewTransition, now)
  place(stage.transitionCamera, viewTransition.from, viewTransition.to, progress)
  if (progress === 1) endViewTransition(stage)
}
