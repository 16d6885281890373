/*
 * Sweeps a ring of vertices along a curve and joins neighbouring rings with triangles into an
 * indexed, smoothly lit geometry without end caps. Centres and frames are both taken at equal
 * steps of arc length, so ring i fits frame i. The normals are computed first and then evened out
 * along the seam; the other order would overwrite the seam.
 */
import { BufferGeometry, type Curve, Float32BufferAttribute, Vector3 } from 'three'

/** A tube whose radius changes along the curve; both are asked by the fraction of its length. */
export function buildTubeAlongCurve(
  curve: Curve<Vector3>,
  radiusAt: (fraction: number) => number,
  segments = 40,
  sides = 16,
): BufferGeometry {
  const { normals, binormals } = curve.computeFrenetFrames(segments, false)
  const positions: number[] = []
  const uvs: number[] = []
  const indices: number[] = []
  const point = new Vector3()
  // The ring repeats its first place at the end, so that the texture can run from 0 to 1 without
  // jumping back. With 16 sides a ring has 17 vertices.
  const ring = sides + 1
  for (let i = 0; i <= segments; i++) {
    const fraction = i / segments
    const center = curve.getPointAt(fraction)
    const radius = radiusAt(fraction)
    for (let j = 0; j <= sides; j++) {
      const angle = (2 * Math.PI * j) / sides
      point
        .copy(center)
        .addScaledVector(normals[i], -radius * Math.cos(angle))
        .addScaledVector(binormals[i], radius * Math.sin(angle))
      positions.push(point.x, point.y, point.z)
      uvs.push(fraction, j / sides)
      if (i === 0 || j === 0) continue
      const here = ring * i + j
      const before = here - ring
      // Two triangles for the patch behind this vertex, wound so that the front looks outwards.
      // With a ring of 17, i = 1 and j = 1 give here 18 and before 1: triangles 0, 17, 1 and 17,
      // 18, 1.
      indices.push(before - 1, here - 1, before, here - 1, here, before)
    }
  }
  const geometry = new BufferGeometry()
  geometry.setIndex(indices)
  geometry.setAttribute('position', new Float32BufferAttribute(positions, 3))
  geometry.setAttribute('uv', new Float32BufferAttribute(uvs, 2))
  geometry.computeVertexNormals()
  closeSeam(geometry, segments, ring)
  geometry.computeBoundingSphere()
  return geometry
}

/** The first and the last vertex of a ring share their place; one normal for both hides the seam. */
function closeSeam(geometry: BufferGeometry, segments: number, ring: number): void {
  const normals = geometry.getAttribute('normal')
  const first = new Vector3()
  const last = new Vector3()
  for (let i = 0; i <= segments; i++) {
    const [a, b] = [i * ring, i * ring + ring - 1]
    first.fromBufferAttribute(normals, a).add(last.fromBufferAttribute(normals, b)).normalize()
    normals.setXYZ(a, first.x, first.y, first.z)
    normals.setXYZ(b, first.x, first.y, first.z)
  }
}
