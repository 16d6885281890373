import { type PerspectiveCamera, Vector3 } from 'three'
import type { Stage } from '../stage'

/** The camera of the chosen view, even while another view still fades over to it. */
export const viewCamera = ({ view, selfieCamera, orbitCamera }: Stage): PerspectiveCamera =>
  view === 'selfie' ? selfieCamera : orbitCamera

/** The camera that draws the next picture. */
export const activeCamera = (stage: Stage): PerspectiveCamera =>
  stage.viewTransition ? stage.transitionCamera : viewCamera(stage)

/** Whether something at this point could be touched: before the lens, and not far outside the picture. */
export function inFrontOfCamera(point: Vector3, camera: PerspectiveCamera): boolean {
  const depth = -point.clone().applyMatrix4(camera.matrixWorldInverse).z
  const { x, y } = point.clone().project(camera)
  return depth >= 0.12 && Math.abs(x) <= 1.4 && Math.abs(y) <= 1.4
}
