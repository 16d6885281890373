import { type BufferGeometry, Shape } from 'three'

/** The wing of a grand piano: keyboard along the front, tail towards +y. */
export function pianoCaseOutline(width: number, margin: number, length: number): Shape {
  const half = width / 2 + margin
  const outline = new Shape()
  outline.moveTo(-half, -0.04)
  outline.lineTo(half, -0.04)
  outline.lineTo(half, 0.2)
  outline.bezierCurveTo(half + 0.04, 0.48, 0.62 * half, 0.58 * length, 0.08, length)
  outline.bezierCurveTo(-0.12, length + 0.05, -0.48 * half, length + 0.02, -0.92 * half, 0.58 * length)
  outline.bezierCurveTo(-1.18 * half, 0.32 * length, -1.05 * half, 0.32, -half, 0.16)
  outline.closePath()
  return outline
}

/** Lays an upright outline down: its y becomes depth, and its extrusion runs downwards. */
export function layFlat<T extends BufferGeometry>(geometry: T): T {
  return geometry.rotateX(Math.PI / 2)
}
