import { LatheGeometry, Vector2 } from 'three'

/** A leg from the lathe: small foot, slim shaft, wide collar at the top. */
export function turnedLegGeometry(height: number): LatheGeometry {
  const profile: readonly (readonly [radius: number, y: number])[] = [
    [0.001, 0],
    [0.024, 0],
    [0.024, 0.01],
    [0.04, 0.02],
    [0.034, 0.045],
    [0.021, 0.08],
    [0.02, 0.11],
    [0.028, 0.135],
    [0.02, 0.155],
    [0.017, 0.48 * height],
    [0.022, 0.58 * height],
    [0.016, 0.72 * height],
    [0.03, 0.84 * height],
    [0.042, 0.9 * height],
    [0.036, 0.94 * height],
    [0.046, height - 0.012],
    [0.046, height],
    [0.001, height],
  ]
  return new LatheGeometry(
    profile.map(([radius, y]) => new Vector2(radius, y)),
    22,
  )
}
