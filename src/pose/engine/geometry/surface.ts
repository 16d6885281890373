import { BufferGeometry, Float32BufferAttribute, type Vector3 } from 'three'

export interface SurfaceShape {
  readonly rows: number
  readonly columns: number
  /** The last column lies on the first. */
  readonly closed?: boolean
}

/** A smooth sheet over a grid of points. Its front looks along (next row) × (next column). */
export function surfaceThrough(
  { rows, columns, closed = false }: SurfaceShape,
  pointAt: (row: number, column: number) => Vector3,
): BufferGeometry {
  const points: number[] = []
  const uvs: number[] = []
  const triangles: number[] = []
  for (let row = 0; row < rows; row++) {
    for (let column = 0; column < columns; column++) {
      points.push(...pointAt(row, column))
      uvs.push(column / (columns - 1), row / (rows - 1))
      if (row === rows - 1 || column === columns - 1) continue
      const k = row * columns + column
      triangles.push(k, k + columns, k + 1, k + 1, k + columns, k + columns + 1)
    }
  }
  const surface = new BufferGeometry()
  surface.setAttribute('position', new Float32BufferAttribute(points, 3))
  surface.setAttribute('uv', new Float32BufferAttribute(uvs, 2))
  surface.setIndex(triangles)
  surface.computeVertexNormals()
  if (closed) closeSeam(surface, rows, columns)
  return surface
}

/** Both ends of a row get one normal, or light breaks where they meet. */
function closeSeam(surface: BufferGeometry, rows: number, columns: number): void {
  const normals = surface.getAttribute('normal')
  for (let row = 0; row < rows; row++) {
    const first = row * columns
    const last = first + columns - 1
    const sum = [0, 1, 2].map((axis) => normals.getComponent(first, axis) + normals.getComponent(last, axis))
    const length = Math.hypot(...sum) || 1
    for (const end of [first, last]) normals.setXYZ(end, sum[0] / length, sum[1] / length, sum[2] / length)
  }
}
