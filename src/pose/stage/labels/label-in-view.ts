import { MathUtils, type PerspectiveCamera, type Sprite, Vector3 } from 'three'

/** The text spans this much of its tag. */
const TEXT_SHARE = 0.7

interface Span {
  readonly left: number
  readonly right: number
  /** Metres across the picture, where the tag is. */
  readonly width: number
}

/** From where to where the text reaches in the picture, of which -1 and 1 are the edges; null behind it. */
function textSpan({ position, scale }: Sprite, camera: PerspectiveCamera): Span | null {
  const half = Math.tan(MathUtils.degToRad(camera.fov) / 2)
  const width = 2 * camera.position.distanceTo(position) * half * camera.aspect
  const { x, z } = position.clone().project(camera)
  if (width < 1e-6 || Math.abs(z) > 1) return null
  const reach = (TEXT_SHARE * scale.x) / width
  return { left: x - reach, right: x + reach, width }
}

export function fitsView(label: Sprite, camera: PerspectiveCamera, margin: number): boolean {
  const span = textSpan(label, camera)
  return span !== null && span.left >= margin - 1 && span.right <= 1 - margin
}

/** Moves a tag sideways until its text is inside the picture. */
export function pullIntoView(label: Sprite, camera: PerspectiveCamera, margin: number): void {
  const span = textSpan(label, camera)
  if (!span) return
  let shift = 0
  if (span.left < margin - 1) shift = margin - 1 - span.left
  if (span.right > 1 - margin) shift = 1 - margin - span.right
  if (shift === 0) return
  const right = new Vector3(1, 0, 0).transformDirection(camera.matrixWorld).setY(0).normalize()
  label.position.addScaledVector(right, (span.width / 2) * shift)
}
