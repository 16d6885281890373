/*
 * Extrudes a heart with its tip at -0.72 * size and its notch at 0.42 * size; the second curve
 * mirrors the first.
 */
import { ExtrudeGeometry, Shape } from 'three'

export function heartGeometry(size = 0.05, depth = 0.012): ExtrudeGeometry {
  const heart = new Shape()
  heart.moveTo(0, -0.72 * size)
  heart.bezierCurveTo(0.9 * size, 0.05 * size, 0.55 * size, 0.95 * size, 0, 0.42 * size)
  heart.bezierCurveTo(-0.55 * size, 0.95 * size, -0.9 * size, 0.05 * size, 0, -0.72 * size)
  return new ExtrudeGeometry(heart, { depth, bevelThickness: 0.004, bevelSize: 0.003, bevelSegments: 1 })
}
