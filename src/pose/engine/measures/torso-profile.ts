/*
 * Reduces a torso mesh to its convex outline in height and depth, and answers questions about that
 * outline. Vertices are flattened to their Y and Z, hulled, and kept per geometry, so later calls
 * skip the vertex pass. The front-point and projection functions carry the cached outline into
 * figure or world space, while clipping and span queries work on plain point lists in any frame.
 * Functions that start from a figure return null when it has no torso mesh.
 */
import { type BufferGeometry, Matrix4, type Mesh, Vector3 } from 'three'
import type { Figure } from '../figures/figure'
import { findMesh } from './find-mesh'

/** A point of a body seen from its side. */
export type ProfilePoint = readonly [height: number, depth: number]

export const torsoMesh = (figure: Figure): Mesh | null =>
  findMesh(figure, ({ userData }) => userData.collisionPart === 'torso')

const cross = (o: ProfilePoint, a: ProfilePoint, b: ProfilePoint): number =>
  (a[0] - o[0]) * (b[1] - o[1]) - (a[1] - o[1]) * (b[0] - o[0])

/**
 * Builds one side of the hull from points already sorted along it. A point is popped when the next
 * one makes no left turn, which also drops duplicates and points on a straight edge. The last
 * point is left off because the opposite chain begins with it.
 */
function hullChain(points: readonly ProfilePoint[]): ProfilePoint[] {
  const chain: ProfilePoint[] = []
  for (const point of points) {
    while (chain.length >= 2 && cross(chain.at(-2)!, chain.at(-1)!, point) <= 1e-12) chain.pop()
    chain.push(point)
  }
  return chain.slice(0, -1)
}

export function convexHull(points: readonly ProfilePoint[]): ProfilePoint[] {
  const sorted = points.toSorted((a, b) => a[0] - b[0] || a[1] - b[1])
  // Reversing in place is harmless here: `sorted` is a copy and the first chain has already been
  // built.
  return [...hullChain(sorted), ...hullChain(sorted.reverse())]
}

/**
 * Keyed by geometry, so meshes sharing one share the outline; positions edited in place do not
 * refresh it.
 */
const hulls = new WeakMap<BufferGeometry, readonly ProfilePoint[]>()

/** The torso's outline from the side, in the mesh's own frame. */
export function torsoProfileHull({ geometry }: Mesh): readonly ProfilePoint[] {
  const known = hulls.get(geometry)
  if (known) return known
  const vertices = geometry.getAttribute('position')
  const hull = convexHull(
    Array.from({ length: vertices.count }, (_, i) => [vertices.getY(i), vertices.getZ(i)] as const),
  )
  hulls.set(geometry, hull)
  return hull
}

function clipAt(
  polygon: readonly ProfilePoint[],
  level: number,
  isInside: (height: number) => boolean,
): ProfilePoint[] {
  return polygon.flatMap((point, i) => {
    const next = polygon[(i + 1) % polygon.length]
    const kept = isInside(point[0]) ? [point] : []
    if (isInside(point[0]) === isInside(next[0])) return kept
    // The ends lie on different sides, so their heights differ and the divisor is not zero. From
    // [0, 0] to [1, 0] at level 0.25, t is 0.25 and the new point [0.25, 0].
    const t = (level - point[0]) / (next[0] - point[0])
    return [...kept, [level, point[1] + t * (next[1] - point[1])] as const]
  })
}

/** What of a closed outline lies between two heights. */
export const clipSlab = (polygon: readonly ProfilePoint[], low: number, high: number): ProfilePoint[] =>
  clipAt(
    clipAt(polygon, low, (height) => height >= low),
    high,
    (height) => height <= high,
  )

/** The foremost point of the torso between two heights, in fractions of the person's; given in the world. */
export function torsoBandFront(figure: Figure, low: number, high: number): Vector3 | null {
  const mesh = torsoMesh(figure)
  if (!mesh) return null
  // Mesh frame to figure frame, by way of the world; both world matrices must be current.
  const toFigure = new Matrix4().copy(figure.matrixWorld).invert().multiply(mesh.matrixWorld)
  const point = new Vector3()
  const outline = torsoProfileHull(mesh).map(([y, z]): ProfilePoint => {
    point.set(0, y, z).applyMatrix4(toFigure)
    return [point.y, point.z]
  })
  const band = clipSlab(outline, low, high)
  // The reduce below has no starting value and would throw on an empty band.
  if (band.length === 0) return null
  const [height, depth] = band.reduce((front, next) => (next[1] > front[1] ? next : front))
  // The outline carries no sideways position, so the mesh origin's x in the figure's frame stands
  // in.
  return figure.localToWorld(new Vector3(toFigure.elements[12], height, depth))
}

export const lowerTorsoFront = (figure: Figure): Vector3 | null => torsoBandFront(figure, 0.46, 0.64)
export const chestFront = (figure: Figure): Vector3 | null => torsoBandFront(figure, 0.7, 0.84)

/** The outline in the world; its depth is the way along an axis. */
export function projectTorsoProfile(figure: Figure, axis: Vector3): ProfilePoint[] | null {
  const mesh = torsoMesh(figure)
  if (!mesh) return null
  const point = new Vector3()
  return torsoProfileHull(mesh).map(([y, z]) => {
    point.set(0, y, z).applyMatrix4(mesh.matrixWorld)
    return [point.y, point.x * axis.x + point.z * axis.z]
  })
}

/** From where to where an outline reaches at a height; null above and below it. */
export function profileSpanAt(
  polygon: readonly ProfilePoint[],
  height: number,
): readonly [min: number, max: number] | null {
  let min = Infinity
  let max = -Infinity
  const reach = (depth: number) => {
    min = Math.min(min, depth)
    max = Math.max(max, depth)
  }
  polygon.forEach(([y, depth], i) => {
    const [nextY, nextDepth] = polygon[(i + 1) % polygon.length]
    // Skips edges wholly above or wholly below; one that merely touches the height still counts.
    if ((y - height) * (nextY - height) > 0) return
    // A level edge would divide by zero, so both its ends are taken instead.
    if (Math.abs(nextY - y) < 1e-12) {
      reach(depth)
      reach(nextDepth)
    } else reach(depth + ((height - y) / (nextY - y)) * (nextDepth - depth))
  })
  return min <= max ? [min, max] : null
}
