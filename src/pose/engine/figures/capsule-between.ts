import { CapsuleGeometry, type Material, Mesh, type Object3D, Vector3 } from 'three'
import { castsShadow } from './casts-shadow'
import { sharedGeometry } from './shared-resources'

const UP = new Vector3(0, 1, 0)

/** Capsules of the same size share one geometry, since each solve makes its hands and props anew. */
export function addCapsuleBetween(
  parent: Object3D,
  from: Vector3,
  to: Vector3,
  radius: number,
  material: Material,
): Mesh {
  const along = to.clone().sub(from)
  const length = Math.max(0.001, along.length() - 2 * radius)
  const geometry = sharedGeometry(
    `cap:${radius.toFixed(4)}:${length.toFixed(4)}:8:16`,
    () => new CapsuleGeometry(radius, length, 8, 16),
  )
  const capsule = castsShadow(new Mesh(geometry, material))
  capsule.position.addVectors(from, to).multiplyScalar(0.5)
  capsule.quaternion.setFromUnitVectors(UP, along.normalize())
  parent.add(capsule)
  return capsule
}
