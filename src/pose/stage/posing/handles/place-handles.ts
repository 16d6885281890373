/*
 * Updates every handle for the current camera: whether it shows, where it sits, how large it is
 * and which color it has. A handle shows only while handles are active, the filter lets it
 * through, the view allows it and its point exists. Handles are changed in place, and picking
 * later reads the visibility and position left here.
 */
import { MathUtils, type PerspectiveCamera, type Vector3 } from 'three'
import { inFrontOfCamera } from '../../cameras/active-camera'
import { type HandleDescriptor, type HandleKind, passesFilter } from '../../handles/handle-table'
import { handlesActive } from '../../handles/handles-active'
import type { Stage } from '../../stage'
import type { Posing } from '../posing'
import { handlePoint } from './handle-points'

const LIMBS: ReadonlySet<HandleKind> = new Set<HandleKind>(['hand', 'foot', 'knee'])
const HELD_COLOR = 0xffd8aa

/** Through somebody's eyes: not their own head, nothing that moves a whole body, nothing behind them. */
function isInEyeView({ view, pose }: Stage, { kind, owner }: HandleDescriptor): boolean {
  const { eyeView } = pose.rig
  if (view !== 'selfie' || !eyeView) return true
  return kind !== 'turn' && kind !== 'move' && !(kind === 'head' && owner === eyeView)
}

function pointToShow(stage: Stage, handle: HandleDescriptor, camera: PerspectiveCamera): Vector3 | null {
  if (!passesFilter(handle, stage.editFilter) || !isInEyeView(stage, handle)) return null
  const point = handlePoint(stage, handle, camera)
  // The check for points behind the camera applies to the views other than orbit.
  return point && (stage.view === 'orbit' || inFrontOfCamera(point, camera)) ? point : null
}

/** Puts the handles where their joints are, as large on the screen wherever the camera is. */
export function placeHandles({ stage, drag }: Posing, camera: PerspectiveCamera): void {
  const isActive = handlesActive(stage)
  // Height of the picture at a distance of one metre: about 0.65 for a field of view of 36
  // degrees. At 2 metres a share of 0.03 then gives a scale of 0.039, the same part of the picture
  // at any distance.
  const perMetre = 2 * Math.tan(MathUtils.degToRad(camera.fov) / 2)
  for (const [key, handle] of stage.handles) {
    const point = isActive ? pointToShow(stage, handle.userData, camera) : null
    handle.visible = point !== null
    if (!point) continue
    const isHeld = drag?.handle === key
    const share = (LIMBS.has(handle.userData.kind) ? 0.038 : 0.03) * (isHeld ? 1.22 : 1)
    handle.position.copy(point)
    handle.scale.setScalar(perMetre * share * point.distanceTo(camera.position))
    handle.material.color.set(isHeld ? HELD_COLOR : 0xffffff)
  }
}
