import type { Mesh, Object3D } from 'three'

/** The first mesh below a node, or the node itself, that is what is looked for. */
export function findMesh(node: Object3D, isWanted: (mesh: Mesh) => boolean): Mesh | null {
  if ((node as Mesh).isMesh && isWanted(node as Mesh)) return node as Mesh
  for (const child of node.children) {
    const found = findMesh(child, isWanted)
    if (found) return found
  }
  return null
}
