/*
 * Places the orbit camera: at a default distance from the heights, around the box of what is
 * there, or pinned to given coordinates. A pin sets `orbitLocked`, which stops `fitOrbitDefault`
 * and the user's controls until `resetOrbitCamera` lifts it. Both framing paths set the distance
 * limits and then go through `placeOrbit`, which also records the reference distance.
 */
import { Box3, MathUtils, Vector3 } from 'three'
import type { Triple } from '../../engine/geometry/triple'
import type { Both } from '../../engine/figures/person'
import type { OrbitReset } from '../pose-stage-api'
import type { OrbitFraming, Stage } from '../stage'

export const DEFAULT_ORBIT_FRAMING: OrbitFraming = Object.freeze({ fov: 30, fitMargin: 1.18 })
export const FRONT: Triple = [0.11, 0.17, 0.98]

const halfTangent = (degrees: number): number => Math.tan(MathUtils.degToRad(degrees) / 2)
/** How much nearer a lens goes than one of 30° for the same picture. */
const fovRatio = ({ fov }: OrbitFraming): number => halfTangent(30) / halfTangent(fov)

/**
 * Is 1 for the default framing. A lens of 36° with a margin of 1.4 gives 0.825 * 1.4 / 1.18, about
 * 0.98.
 */
export const framingDistanceScale = (framing: OrbitFraming): number =>
  (fovRatio(framing) * framing.fitMargin) / DEFAULT_ORBIT_FRAMING.fitMargin

export const canOrbit = ({ view, orbitDisabled, orbitLocked }: Stage): boolean =>
  view === 'orbit' && !orbitDisabled && !orbitLocked

function placeOrbit(stage: Stage, position: Vector3, target: Vector3, distance: number): void {
  const { orbitCamera, controls } = stage
  orbitCamera.fov = stage.orbitFraming.fov
  orbitCamera.up.set(0, 1, 0)
  orbitCamera.position.copy(position)
  orbitCamera.updateProjectionMatrix()
  controls.target.copy(target)
  // Turns the camera to the target and holds it within the distance limits, so callers set those
  // beforehand.
  controls.update()
  stage.referenceOrbitDistance = distance
}

/** The couple from the front, as tall as the taller of the two asks for. Heights are centimetres. */
export function fitOrbitDefault(stage: Stage, heights: Both<number> = stage.visualHeights): void {
  if (stage.orbitLocked) return
  const { controls, framingDistanceScale: scale } = stage
  const tallest = Math.max(heights.A, heights.B) / 100
  // For heights of 165 and 185 at scale 1 this is 2.63 * 1.85 = 4.87, with limits of 3.50 and
  // 6.33. The floor of 3.35 takes over below about 127 centimetres.
  const distance = Math.max(3.35, 2.63 * tallest) * scale
  const middle = 0.53 * tallest
  controls.minDistance = Math.max(2.9 * scale, 0.72 * distance)
  controls.maxDistance = 1.3 * distance
  placeOrbit(
    stage,
    new Vector3(0.11 * distance, middle + 0.44, distance),
    new Vector3(0.025, middle, 0),
    distance,
  )
}

/** The couple with their name tags, and the set unless the action's camera leaves it out. */
function framedBox({ pose, environment }: Stage): Box3 {
  const box = new Box3().setFromObject(pose.pair)
  if (environment && pose.rig.actionCamera?.frame !== 'people') {
    box.union(new Box3().setFromObject(environment.group))
  }
  for (const { userData } of [pose.personA, pose.personB]) {
    const tag = userData.tagAnchor.getWorldPosition(new Vector3())
    box.expandByPoint(tag)
    // `setY` changes `tag` itself, so the anchor's own point has to be added first.
    box.expandByPoint(tag.setY(tag.y + 0.13 * userData.height))
  }
  return box
}

function orbitDirection({ pose, orbitCamera, controls }: Stage, mode: OrbitReset): Vector3 {
  const { actionCamera } = pose.rig
  if (mode === 'reset') return new Vector3(...FRONT).normalize()
  if (mode === 'action' && actionCamera) return new Vector3(...actionCamera.direction).normalize()
  // Keeps the side the user looks from; an action without a camera of its own ends here too.
  return orbitCamera.position.clone().sub(controls.target).normalize()
}

/** Frames all there is, and lets a pinned camera go. */
export function resetOrbitCamera(stage: Stage, mode: OrbitReset = 'fit'): void {
  const { controls, orbitCamera, orbitFraming, framingDistanceScale: scale } = stage
  // Has to come before `canOrbit`, which refuses while the lock is set.
  stage.orbitLocked = false
  controls.enabled = canOrbit(stage)
  const box = framedBox(stage)
  // With nothing to frame the camera stays where it is, though the pin is already gone.
  if (box.isEmpty()) return
  const action = mode === 'action' ? stage.pose.rig.actionCamera : null
  const size = box.getSize(new Vector3())
  const half = halfTangent(orbitFraming.fov)
  // The largest of three distances: for the height, for the width and a least one. A box 2 high
  // and 1.2 wide at 30° and aspect 0.75 asks for 3.73 and 2.99, so 3.73 counts; the margin of 1.18
  // makes it 4.40, inside the range of 2.9 to 5.8.
  const fitting = Math.max(
    size.y / (2 * half),
    size.x / (2 * half * orbitCamera.aspect),
    2.9 * fovRatio(orbitFraming),
  )
  const distance = MathUtils.clamp(
    fitting * orbitFraming.fitMargin * (action?.distanceScale ?? 1),
    2.9 * scale,
    5.8 * scale,
  )
  const target = box.getCenter(new Vector3())
  if (action) {
    target.y += action.targetLift ?? 0
    // One number that isn't finite drops the whole offset, as it would spoil the camera's
    // position.
    if (action.targetOffset?.every(Number.isFinite)) target.add(new Vector3(...action.targetOffset))
  }
  // Has to be read before `placeOrbit` moves the camera. It has length 1, so multiplying by the
  // distance gives the exact offset.
  const direction = orbitDirection(stage, mode)
  controls.minDistance = Math.max(2.7 * scale, 0.68 * distance)
  controls.maxDistance = 1.45 * distance
  placeOrbit(stage, direction.multiplyScalar(distance).add(target), target, distance)
}

/** Pins the camera: nothing moves it until `resetOrbitCamera`. */
export function setOrbitCamera(
  stage: Stage,
  position: Triple | undefined,
  target: Triple | undefined,
  fov?: number,
): void {
  if (!position || !target) return
  const { orbitCamera, controls } = stage
  stage.orbitLocked = true
  controls.enabled = false
  // Without a lens given, the present one stays.
  if (fov !== undefined) orbitCamera.fov = fov
  orbitCamera.up.set(0, 1, 0)
  orbitCamera.position.set(...position)
  controls.target.set(...target)
  // Aims directly, as `controls.update()` would force the position into the distance limits.
  orbitCamera.lookAt(controls.target)
  orbitCamera.updateProjectionMatrix()
  Object.assign(window, { __lastOrbitCam: { position, target, fov: orbitCamera.fov, locked: true } })
}

export function setOrbitEnabled(stage: Stage, isEnabled: boolean): void {
  // A flag apart from the pin, so enabling the orbit again doesn't release a pinned camera.
  stage.orbitDisabled = !isEnabled
  stage.controls.enabled = canOrbit(stage)
}
