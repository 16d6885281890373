/*
 * Splits the triangles that cross a level line and leaves the others as they are. New vertices are
 * appended behind the old ones, so existing vertex numbers stay valid. Just the positions grow:
 * normals, colours and other attributes have to be made after the last cut.
 */
import { type BufferGeometry, Float32BufferAttribute } from 'three'

/** Gives a shape vertices along a level line, so that a band of colour can end there. */
export function cutAtHeight(geometry: BufferGeometry, height: number): void {
  const points = [...geometry.getAttribute('position').array]
  const triangles: number[] = []
  // A vertex exactly on the line counts as below. The two ends of a cut edge therefore differ in
  // height, and the division in `cut` never meets zero.
  const isAbove = (vertex: number) => points[3 * vertex + 1] > height
  const cuts = new Map<string, number>()
  const cut = (from: number, to: number): number => {
    // The smaller number comes first, so both triangles at an edge find the same new vertex and
    // the surface stays joined.
    const key = from < to ? `${from} ${to}` : `${to} ${from}`
    const known = cuts.get(key)
    if (known !== undefined) return known
    const vertex = points.length / 3
    const [a, b] = [3 * from, 3 * to]
    // For a line at 1 and ends at 0.8 and 1.3 this is 0.2 / 0.5 = 0.4 of the way.
    const share = (height - points[a + 1]) / (points[b + 1] - points[a + 1])
    for (let axis = 0; axis < 3; axis++) {
      points.push(points[a + axis] + (points[b + axis] - points[a + axis]) * share)
    }
    cuts.set(key, vertex)
    return vertex
  }
  const index = geometry.getIndex()?.array ?? Array.from({ length: points.length / 3 }, (_, vertex) => vertex)
  for (let start = 0; start < index.length; start += 3) {
    const corners = [index[start], index[start + 1], index[start + 2]]
    const above = corners.filter(isAbove)
    if (above.length % 3 === 0) {
      triangles.push(...corners)
      continue
    }
    // One corner lies alone on its side.
    const first = corners.findIndex((corner) => isAbove(corner) === (above.length === 1))
    // Turns the corners round without changing their order, which keeps the new triangles facing
    // the same way as the old one.
    const [alone, next, last] = [0, 1, 2].map((step) => corners[(first + step) % 3])
    const [toNext, toLast] = [cut(alone, next), cut(alone, last)]
    triangles.push(alone, toNext, toLast, toNext, next, last, toNext, last, toLast)
  }
  geometry.setAttribute('position', new Float32BufferAttribute(points, 3))
  geometry.setIndex(triangles)
}
