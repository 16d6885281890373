import {
  MeshBasicMaterial,
  type Object3D,
  PerspectiveCamera,
  RepeatWrapping,
  SRGBColorSpace,
  type Texture,
  Vector3,
  type WebGLRenderer,
  WebGLRenderTarget,
} from 'three'
import { getQuality } from '../../composer/quality/quality'
import type { QualityProfile } from '../../composer/quality/quality-profiles'
import { FIGURE_PROPORTIONS } from '../../engine/figures/proportions'
import { markShared } from '../../engine/figures/shared-resources'
import type { Stage } from '../stage'

/** What the phone in the couple's hand shows: the two, as its front camera sees them. */
export interface PhoneScreen {
  readonly target: WebGLRenderTarget
  readonly camera: PerspectiveCamera
  readonly material: MeshBasicMaterial
  drawnAt: number
}

export function createPhoneScreen({ phonePreviewSize: [width, height] }: QualityProfile): PhoneScreen {
  const target = new WebGLRenderTarget(width, height)
  const { texture } = target
  texture.colorSpace = SRGBColorSpace
  texture.wrapS = texture.wrapT = RepeatWrapping
  // Every solve frees the phone that it built before, but not what is shared.
  const material = markShared(new MeshBasicMaterial({ map: texture, toneMapped: false }))
  return { target, camera: new PerspectiveCamera(56, width / height, 0.01, 10), material, drawnAt: 0 }
}

const faceOf = ({ userData: { head, height } }: Stage['pose']['personA']): Vector3 => {
  const point = head.getWorldPosition(new Vector3())
  return point.setY(point.y + FIGURE_PROPORTIONS.headLocalY * height)
}

/** Shows the picture mirrored, as a front camera does, and upright however the phone is held. */
function turnPicture({ repeat, offset }: Texture, phone: Object3D): void {
  const isUpright = new Vector3(0, 1, 0).transformDirection(phone.matrixWorld).y >= 0
  repeat.set(isUpright ? -1 : 1, isUpright ? 1 : -1)
  offset.set(isUpright ? 1 : 0, isUpright ? 0 : 1)
}

/** Draws with the shadows there are: the caller sees to it that none are asked for. */
export function drawPhoneScreen(stage: Stage, renderer: WebGLRenderer): void {
  const { pose, phoneScreen, labels, handles, scene } = stage
  const { phone, personA, personB } = pose
  if (!phone) return
  const { camera, target } = phoneScreen
  const place = phone.getWorldPosition(new Vector3())
  const middle = faceOf(personA).lerp(faceOf(personB), 0.5)
  camera.position.copy(middle).sub(place).setLength(0.06).add(place)
  camera.lookAt(middle)
  turnPicture(target.texture, phone)
  withHidden([phone, labels.A.sprite, labels.B.sprite, ...handles.values()], () => {
    renderer.setRenderTarget(target)
    renderer.render(scene, camera)
    renderer.setRenderTarget(null)
  })
}

/** Does something while these can't be seen, and brings back those that could, even when it throws. */
export function withHidden<Result>(nodes: readonly Object3D[], run: () => Result): Result {
  const shown = nodes.filter(({ visible }) => visible)
  for (const node of shown) node.visible = false
  try {
    return run()
  } finally {
    for (const node of shown) node.visible = true
  }
}

export function updatePhoneScreen(stage: Stage, now: number): void {
  const { pose, view, viewTransition, phoneScreen, renderer } = stage
  const { phonePreview, phonePreviewMinMs } = getQuality()
  if (!phonePreview || !pose.phone || view === 'selfie' || viewTransition) return
  if (now - phoneScreen.drawnAt < phonePreviewMinMs) return
  phoneScreen.drawnAt = now
  drawPhoneScreen(stage, renderer)
}
