import { type Material, Mesh } from 'three'
import { castsShadow } from '../../figures/casts-shadow'
import { copyWorldPlace } from './torso-frame'

/** The same shape in another material, wider by `radial`. The figure goes on owning the geometry. */
export function overlayMesh(original: Mesh, material: Material, radial = 1): Mesh {
  const overlay = copyWorldPlace(new Mesh(original.geometry, material), original)
  overlay.scale.x *= radial
  overlay.scale.z *= radial
  overlay.userData.borrowsGeometry = true
  return castsShadow(overlay)
}
