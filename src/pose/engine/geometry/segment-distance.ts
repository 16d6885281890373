import type { Vector3 } from 'three'

/** Squared length below which a segment counts as a point. */
const POINT = 1e-7

const clamp01 = (value: number): number => Math.min(1, Math.max(0, value))

/** The shortest distance between the segments p1-q1 and p2-q2. Searches call it thousands of times, so it makes no vectors. */
export function segmentDistance(p1: Vector3, q1: Vector3, p2: Vector3, q2: Vector3): number {
  const d1x = q1.x - p1.x
  const d1y = q1.y - p1.y
  const d1z = q1.z - p1.z
  const d2x = q2.x - p2.x
  const d2y = q2.y - p2.y
  const d2z = q2.z - p2.z
  const rx = p1.x - p2.x
  const ry = p1.y - p2.y
  const rz = p1.z - p2.z
  const a = d1x * d1x + d1y * d1y + d1z * d1z
  const e = d2x * d2x + d2y * d2y + d2z * d2z
  const f = d2x * rx + d2y * ry + d2z * rz
  let s = 0
  let t = 0
  if (a > POINT) {
    const c = d1x * rx + d1y * ry + d1z * rz
    if (e <= POINT) s = clamp01(-c / a)
    else {
      const b = d1x * d2x + d1y * d2y + d1z * d2z
      const denominator = a * e - b * b
      if (denominator !== 0) s = clamp01((b * f - c * e) / denominator)
      t = (b * s + f) / e
      if (t < 0) {
        t = 0
        s = clamp01(-c / a)
      } else if (t > 1) {
        t = 1
        s = clamp01((b - c) / a)
      }
    }
  } else if (e > POINT) t = clamp01(f / e)
  const x = rx + d1x * s - d2x * t
  const y = ry + d1y * s - d2y * t
  const z = rz + d1z * s - d2z * t
  return Math.sqrt(x * x + y * y + z * z)
}
