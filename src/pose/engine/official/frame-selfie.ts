/*
 * Aims a phone camera at two heads and chooses roll, field of view and, as a last resort, a step
 * backwards. The heads are projected again after each change, because turning or zooming moves
 * their box on the screen. The order matters: roll is measured from an unrolled view, the field of
 * view is derived from the recentred one, and the camera moves back just when the widest view
 * still leaves too little margin. The camera is left in its final placement, and the returned
 * record describes it.
 */
import { MathUtils, type Object3D, type PerspectiveCamera, Vector3 } from 'three'
import type { Triple } from '../geometry/triple'
import {
  type FrameMargins,
  frameMargins,
  type ProjectedHeads,
  projectHeads,
  type ScreenRect,
  worldBox,
} from './projected-bounds'

export interface SelfieFrame {
  /** Degrees. */
  readonly fov: number
  /**
   * The angle the heads would ask for before the limits are applied; it may lie outside them.
   */
  readonly unclampedFov: number
  /** How far the camera moved back behind the phone. */
  readonly dollyM: number
  readonly rollDeg: number
  readonly lookAt: Triple
  readonly boundCenter: Triple
  readonly margins: FrameMargins | Readonly<Record<keyof FrameMargins, null>>
  readonly box: ScreenRect | null
  readonly perHead: { readonly A: FrameMargins; readonly B: FrameMargins } | null
}

/** Free on every side of the heads, as a share of the frame. */
const FRAME_MARGIN = 0.08
const FOV = { min: 90, max: 100 }
const MAX_ROLL = MathUtils.degToRad(8)
const MAX_DOLLY = 0.7
const NO_MARGINS = { left: null, right: null, bottom: null, top: null }

const triple = ({ x, y, z }: Vector3): Triple => [x, y, z]

/** How many times too wide the heads are for the frame. */
function need(heads: ProjectedHeads | null): number {
  // Heads that can't be projected count as infinitely too wide, which leads to the plain, unrolled
  // aim.
  if (!heads) return Infinity
  const { left, right, bottom, top } = heads.box
  // Box edges run from -1 to 1 across the frame. An outermost edge at 0.84 gives 0.84 / (1 - 0.16)
  // = 1, an exact fit with the margin kept.
  return Math.max(...[left, right, bottom, top].map(Math.abs)) / (1 - 2 * FRAME_MARGIN)
}

const fits = (heads: ProjectedHeads | null): boolean =>
  heads !== null && Object.values(frameMargins(heads.box)).every((margin) => margin >= FRAME_MARGIN)

/** The roll that lays the line through both heads level, as far as a hand would turn the phone. */
function levelling(camera: PerspectiveCamera, a: Vector3, b: Vector3): number {
  const [from, to] = [a, b].map((center) => center.clone().project(camera))
  if (Math.abs(to.x - from.x) <= 1e-4) return 0
  let slope = Math.atan2(to.y - from.y, to.x - from.x)
  // Folds the slope into a quarter turn either way, so it doesn't matter which head is on the
  // left. A slope of 170° becomes -10°, and the roll is then held at 8°.
  if (slope > Math.PI / 2) slope -= Math.PI
  else if (slope < -Math.PI / 2) slope += Math.PI
  return MathUtils.clamp(-slope, -MAX_ROLL, MAX_ROLL)
}

/** Places, turns and zooms the phone's camera so that both heads are in the picture. */
export function frameOfficialSelfie(
  camera: PerspectiveCamera,
  phonePosition: Vector3,
  headA: Object3D,
  headB: Object3D,
): SelfieFrame {
  const boxes = [worldBox(headA), worldBox(headB)] as const
  const [centerA, centerB] = boxes.map((box) => box.getCenter(new Vector3()))
  const boundCenter = boxes[0].clone().union(boxes[1]).getCenter(new Vector3())
  const view = boundCenter.clone().sub(phonePosition)
  const degenerate = view.length() < 1e-9
  if (degenerate) view.set(0, 0, -1)
  view.normalize()

  const aim = (target: Vector3, roll: number, position = phonePosition) => {
    camera.position.copy(position)
    camera.up.set(0, 1, 0)
    // The roll lives in `camera.up`, so the later `lookAt` calls in `recentre` keep it.
    if (Math.abs(roll) > 1e-6) camera.up.applyAxisAngle(view, -roll)
    camera.lookAt(target)
    camera.updateMatrixWorld(true)
  }
  const setFov = (fov: number) => {
    camera.fov = fov
    camera.updateProjectionMatrix()
  }
  const project = () => projectHeads(camera, headA, headB)
  const halfHeight = () => Math.tan(MathUtils.degToRad(camera.fov) / 2)

  // Turns the camera towards the middle of the heads' box, in at most four rounds since each turn
  // shifts the box a little. With a 90° view, aspect 1 and depth 0.5, a middle at cx 0.1 moves the
  // target 0.05 to the right.
  const recentre = (): Vector3 => {
    const target = boundCenter.clone()
    for (let round = 0; round < 4; round++) {
      const heads = project()
      if (!heads) break
      const { left, right, bottom, top } = heads.box
      const [cx, cy] = [(left + right) / 2, (bottom + top) / 2]
      if (Math.hypot(cx, cy) < 1e-4) break
      const depth = (camera.position.distanceTo(centerA) + camera.position.distanceTo(centerB)) / 2
      const ty = halfHeight()
      camera.localToWorld(target.set(cx * ty * camera.aspect * depth, cy * ty * depth, -depth))
      camera.lookAt(target)
      camera.updateMatrixWorld(true)
    }
    return target
  }

  setFov(FOV.min)
  aim(boundCenter, 0)
  let roll = project() ? levelling(camera, centerA, centerB) : 0
  aim(boundCenter, roll)
  const far = need(project()) > 2
  if (far) {
    roll = 0
    aim(boundCenter, roll)
  } else recentre()

  const heads = project()
  // Scales the tangent of the half angle, not the angle itself: at 90° a need of 1.1 gives 2 ·
  // atan(1.1), about 95.5°.
  const unclampedFov = heads
    ? MathUtils.radToDeg(2 * Math.atan(halfHeight() * Math.max(need(heads), 1e-6)))
    : camera.fov
  setFov(heads ? MathUtils.clamp(unclampedFov, FOV.min, FOV.max) : camera.fov)
  let lookAt = boundCenter
  if (far) aim(boundCenter, roll)
  else lookAt = recentre()

  let dollyM = 0
  if (camera.fov >= FOV.max && !degenerate && !fits(project())) {
    const place = (distance: number) => {
      aim(boundCenter, roll, phonePosition.clone().addScaledVector(view, -distance))
      return fits(project())
    }
    dollyM = MAX_DOLLY
    if (place(MAX_DOLLY)) {
      // Halves the range between a distance that fails and one that fits; ten steps narrow 0.7 m
      // to under a millimetre. If even 0.7 m fails, that distance stays.
      let tooNear = 0
      for (let step = 0; step < 10; step++) {
        const middle = (tooNear + dollyM) / 2
        if (place(middle)) dollyM = middle
        else tooNear = middle
      }
    }
    // The last distance tried may have been a failing one, so the camera is put back at the chosen
    // one.
    place(dollyM)
    lookAt = boundCenter
  }

  const found = project()
  return {
    fov: camera.fov,
    unclampedFov,
    dollyM,
    rollDeg: MathUtils.radToDeg(roll),
    lookAt: triple(lookAt),
    boundCenter: triple(boundCenter),
    margins: found ? frameMargins(found.box) : NO_MARGINS,
    box: found?.box ?? null,
    perHead: found && { A: frameMargins(found.A), B: frameMargins(found.B) },
  }
}
