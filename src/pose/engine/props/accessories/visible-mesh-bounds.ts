import { Box3, Mesh, type Object3D } from 'three'

/** What shows of the bodies and of what they hold; accessories don't count. */
export function visibleMeshBounds(...roots: Object3D[]): Box3 {
  const bounds = new Box3()
  const own = new Box3()
  for (const root of roots) {
    root.updateWorldMatrix(true, true)
    root.traverseVisible((node) => {
      if (!(node instanceof Mesh) || node.userData.accessory) return
      if (!node.geometry.boundingBox) node.geometry.computeBoundingBox()
      bounds.union(own.copy(node.geometry.boundingBox).applyMatrix4(node.matrixWorld))
    })
  }
  return bounds
}
