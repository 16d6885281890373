/*
 * Builds a shadow-casting cylinder mesh between two points. The cylinder stands along +Y around
 * its own middle, so the mesh is placed at the midpoint and turned from UP to the rod's direction.
 */
import { CylinderGeometry, type Material, Mesh, Vector3 } from 'three'

const UP = new Vector3(0, 1, 0)
const SHORTEST = 0.0001

export interface RodOptions {
  /** At the far end, when the rod tapers. */
  readonly endRadius?: number
  readonly sides?: number
  readonly capped?: boolean
}

/** A straight rod from one point to another. */
export function rodBetween(
  from: Vector3,
  to: Vector3,
  radius: number,
  material: Material,
  { endRadius = radius, sides = 16, capped = true }: RodOptions = {},
): Mesh<CylinderGeometry> {
  const along = to.clone().sub(from)
  const length = Math.max(SHORTEST, along.length())
  // The top radius comes first and the top ends up at `to`, so endRadius belongs there.
  const rod = new Mesh(new CylinderGeometry(endRadius, radius, length, sides, 1, !capped), material)
  rod.position.addVectors(from, to).multiplyScalar(0.5)
  rod.quaternion.setFromUnitVectors(UP, along.normalize())
  rod.castShadow = rod.receiveShadow = true
  return rod
}
