import { Vector3 } from 'three'

const CORNERS = [
  [1, 1],
  [-1, 1],
  [-1, -1],
  [1, -1],
] as const

/** A closed line around a lying rectangle; its last point is the first one again. */
export function roundedRectOutline(
  centerX: number,
  centerZ: number,
  width: number,
  depth: number,
  radius: number,
  y: number,
  segments = 5,
): Vector3[] {
  const points = CORNERS.flatMap(([sideX, sideZ], corner) =>
    Array.from({ length: segments + 1 }, (_, step) => {
      const angle = (corner + step / segments) * (Math.PI / 2)
      return new Vector3(
        centerX + sideX * (width / 2 - radius) + radius * Math.cos(angle),
        y,
        centerZ + sideZ * (depth / 2 - radius) + radius * Math.sin(angle),
      )
    }),
  )
  return [...points, points[0].clone()]
}
