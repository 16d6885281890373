/*
 * Turns a pointer event into a ray from the active camera, and lets a point follow such rays
 * across a fixed plane. A Pointer carries page pixels, normalized coordinates and the ray
 * together, so whatever handles one event works from the same reading.
 */
import { Plane, type Ray, Raycaster, type Vector2, Vector3 } from 'three'
import { activeCamera } from '../../cameras/active-camera'
import { pointerToNdc } from '../../pointer/screen-points'
import type { Stage } from '../../stage'

export interface Pointer {
  readonly clientX: number
  readonly clientY: number
  readonly ndc: Vector2
  readonly raycaster: Raycaster
  readonly ray: Ray
}

export function readPointer(
  stage: Stage,
  { clientX, clientY }: Pick<PointerEvent, 'clientX' | 'clientY'>,
): Pointer {
  const ndc = pointerToNdc({ clientX, clientY }, stage.renderer.domElement.getBoundingClientRect())
  const raycaster = new Raycaster()
  raycaster.setFromCamera(ndc, activeCamera(stage))
  return { clientX, clientY, ndc, raycaster, ray: raycaster.ray }
}

/** Follows the pointer on the plane through a point that the camera looks at straight. */
export function followOnPlane(stage: Stage, through: Vector3): (pointer: Pointer) => Vector3 | null {
  // Read once, so the plane keeps its place and tilt while later pointers move over it. A ray that
  // misses it gives null.
  const facing = activeCamera(stage).getWorldDirection(new Vector3())
  const plane = new Plane().setFromNormalAndCoplanarPoint(facing, through)
  return ({ ray }) => ray.intersectPlane(plane, new Vector3())
}
