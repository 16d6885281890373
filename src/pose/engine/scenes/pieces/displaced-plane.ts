import { type BufferGeometry, PlaneGeometry } from 'three'

/** A sheet that lies on something, with the height that `heightAt` gives. */
export function displacedPlane(
  width: number,
  depth: number,
  segmentsX: number,
  segmentsZ: number,
  heightAt: (x: number, z: number) => number,
): BufferGeometry {
  const geometry = new PlaneGeometry(width, depth, segmentsX, segmentsZ).rotateX(-Math.PI / 2)
  const points = geometry.getAttribute('position')
  for (let index = 0; index < points.count; index++) {
    points.setY(index, heightAt(points.getX(index), points.getZ(index)))
  }
  geometry.computeVertexNormals()
  return geometry
}
