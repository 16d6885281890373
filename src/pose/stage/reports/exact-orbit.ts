/*
 * Draws the couple by themselves on the live renderer, from a given camera place, and returns the
 * picture with measurements of the same pose. captureExactOrbit makes its own camera,
 * drawCoupleAlone borrows the scene and renderer for one draw and then puts them back, and
 * copyPicture reads the pixels out. The world points are taken afterwards and projected through
 * that same camera, so they match the picture. The arm and phone figures come from reportSelfie.
 */
import { BackSide, Color, type Material, type Mesh, type Object3D, PerspectiveCamera, Vector3 } from 'three'
import type { Triple } from '../../engine/geometry/triple'
import { collisionBox } from '../../engine/layout/collision-box'
import { hideHighlights } from '../highlights/highlights'
import { withHidden } from '../loop/phone-screen'
import { aimCameraFill } from '../night/night-look'
import type { Stage } from '../stage'
import { jointsInWorld } from './arm-world'
import { phoneArmOf, reportSelfie } from './selfie-report'

export interface ExactOrbitOptions {
  readonly position: Triple
  readonly target: Triple
  readonly fov?: number
  readonly width?: number
  readonly height?: number
  readonly pixelRatio?: number
  /** Null leaves the stage's own. */
  readonly background?: string | number | null
}

export type ExactOrbit = ReturnType<typeof captureExactOrbit>

/**
 * A mesh drawn from its inside counts as sky. Nodes without a material, such as lights, give
 * undefined here and stay.
 */
const isSky = (node: Object3D): boolean =>
  ((node as Mesh).material as Material | undefined)?.side === BackSide

/** What the live renderer just drew, as a picture of its own. */
function copyPicture({ renderer }: Stage): string {
  const { width, height } = renderer.domElement
  const context = renderer.getContext()
  const bytes = new Uint8ClampedArray(4 * width * height)
  // The pixels must be read in the same turn as the render, because WebGL may clear the drawing
  // buffer once the page has been shown.
  context.readPixels(0, 0, width, height, context.RGBA, context.UNSIGNED_BYTE, bytes)
  const picture = new ImageData(width, height)
  const row = 4 * width
  // WebGL hands over the bottom row first, while ImageData starts at the top. With a height of
  // 1800, picture row 0 takes row 1799 of the bytes.
  for (let y = 0; y < height; y++)
    picture.data.set(bytes.subarray((height - 1 - y) * row, (height - y) * row), y * row)
  const canvas = Object.assign(document.createElement('canvas'), { width, height })
  canvas.getContext('2d')?.putImageData(picture, 0, 0)
  return canvas.toDataURL('image/png')
}

function drawCoupleAlone(
  stage: Stage,
  camera: PerspectiveCamera,
  options: Required<ExactOrbitOptions>,
): string {
  const { scene, renderer, labels, handles, floor, environment, fog } = stage
  const { width, height, pixelRatio, background } = options
  const before = scene.background
  hideHighlights(stage)
  const hidden = [
    floor.group,
    labels.A.sprite,
    labels.B.sprite,
    ...handles.values(),
    ...(environment ? [environment.group] : []),
    ...scene.children.filter(isSky),
  ]
  return withHidden(hidden, () => {
    try {
      if (background !== null) scene.background = new Color(background)
      scene.fog = null
      renderer.setDrawingBufferSize(width, height, pixelRatio)
      aimCameraFill(stage, camera)
      renderer.render(scene, camera)
      return copyPicture(stage)
    } finally {
      // Runs even when the draw throws, so the live scene gets its background and fog back, and
      // resize is called because the drawing buffer was given another size.
      Object.assign(scene, { background: before, fog })
      stage.resize()
    }
  })
}

function measurePoints({ pose }: Stage) {
  // 'aLeft' only keeps the lookup valid when no arm holds the phone. The next line then yields
  // null joints, not those of that arm.
  const arm = pose.armStates[phoneArmOf(pose) ?? 'aLeft']
  const joints = phoneArmOf(pose) && arm ? jointsInWorld(pose, arm) : null
  const place = (node: Object3D | null) => node && node.getWorldPosition(new Vector3())
  const [boxA, boxB] = [pose.personA, pose.personB].map((figure) => collisionBox(figure, ['head']))
  // The middle of the head's box, which need not be where the head node has its origin. The crowns
  // keep its x and z and take the top of the box.
  const [visualHeadA, visualHeadB] = [boxA, boxB].map((box) => box.getCenter(new Vector3()))
  return {
    shoulder: joints?.shoulder ?? null,
    wrist: joints?.wrist ?? null,
    phone: place(pose.phone),
    headA: place(pose.personA.userData.head),
    headB: place(pose.personB.userData.head),
    visualHeadA,
    visualHeadB,
    crownA: visualHeadA.clone().setY(boxA.max.y),
    crownB: visualHeadB.clone().setY(boxB.max.y),
  }
}

/** The couple alone, from exactly there, with where its joints are in the picture. */
export function captureExactOrbit(stage: Stage, given: ExactOrbitOptions) {
  const options = { fov: 50, width: 1440, height: 900, pixelRatio: 2, background: 0xffffff, ...given }
  const { position, target, fov, width, height } = options
  const camera = new PerspectiveCamera(fov, width / height, 0.01, 1000)
  camera.position.set(...position)
  camera.lookAt(...target)
  // This also refreshes the inverse world matrix, which project reads below.
  camera.updateMatrixWorld()
  const image = drawCoupleAlone(stage, camera, options)

  const points = measurePoints(stage)
  // Pixels are counted in width by height from the top left, before pixelRatio. At 1440 by 900 the
  // middle, ndc (0, 0), gives (720, 450), which at ratio 2 is (1440, 900) in the image itself. A
  // point is visible only if its depth is also between the near and far planes, and nothing tests
  // whether something covers it.
  const toPixels = (point: Vector3 | null) => {
    if (!point) return null
    const ndc = point.clone().project(camera)
    return {
      x: (ndc.x * 0.5 + 0.5) * width,
      y: (0.5 - ndc.y * 0.5) * height,
      ndc: ndc.toArray(),
      visible: Math.max(Math.abs(ndc.x), Math.abs(ndc.y), Math.abs(ndc.z)) <= 1,
    }
  }
  // Unit vectors from the phone arm's shoulder, null when no arm holds the phone.
  const direction = (to: Vector3 | null) =>
    points.shoulder && to ? to.clone().sub(points.shoulder).normalize().toArray() : null
  const each = <Value>(read: (point: Vector3 | null) => Value) =>
    Object.fromEntries(Object.entries(points).map(([name, point]) => [name, read(point)]))
  const report = reportSelfie(stage)
  const holderKey = phoneArmOf(stage.pose)
  const arm = holderKey && report.arms[holderKey]
  return {
    image,
    width,
    height,
    fov,
    aspect: camera.aspect,
    camera: { position, target, fov, quaternion: camera.quaternion.toArray() },
    holderKey,
    world: each((point) => point?.toArray() ?? null),
    pixels: each(toPixels),
    dirs: { shoulderToPhone: direction(points.phone), shoulderToWrist: direction(points.wrist) },
    elbow: arm ? arm.elbowAngleDeg : null,
    chainM: arm ? arm.chainM : null,
    restChainM: arm ? arm.restChainM : null,
    wristFlexDeg: report.phoneOrientation?.wristFlexDeg ?? null,
    hits: report.armTorsoHits,
    frame: report.officialSelfieFrame,
    headGapM: report.headGapM,
  }
}
