/*
 * Cuts the draw calls of a finished set: meshes with the same key become one mesh under the root,
 * and other still nodes stop recomputing their local matrix. mergeStaticMeshes first sorts the
 * tree into groups, then joinedGeometry bakes each mesh's world matrix into its points and
 * replaceByOne swaps the result in. The baked points are in world space, so the root itself must
 * stand untransformed at the origin.
 */
import { type BufferGeometry, DynamicDrawUsage, type Light, Mesh, type Object3D } from 'three'
import { mergeGeometries } from 'three/addons/utils/BufferGeometryUtils.js'

const isMesh = (node: Object3D): node is Mesh => (node as Mesh).isMesh === true
const isLight = (node: Object3D): node is Light => (node as Light).isLight === true

/** Whether the node's points are rewritten while it shows. */
export function hasMovingPoints(node: Object3D): boolean {
  const position = (node as Mesh).geometry?.getAttribute('position')
  // An interleaved attribute has no usage of its own, so it counts as not moving.
  return position !== undefined && 'usage' in position && position.usage === DynamicDrawUsage
}

export function isMergeableMesh(node: Object3D): node is Mesh {
  return (
    isMesh(node) &&
    node.visible &&
    !Array.isArray(node.material) &&
    !('isSkinnedMesh' in node) &&
    !node.morphTargetInfluences?.length &&
    !node.userData.dezazLamp &&
    !node.userData.noMerge &&
    !hasMovingPoints(node)
  )
}

function mergeKey(mesh: Mesh): string {
  const material = Array.isArray(mesh.material) ? mesh.material[0] : mesh.material
  // Sorted, so that the order in which attributes were set does not split a group; geometries with
  // different attributes cannot be merged.
  const attributes = Object.keys(mesh.geometry.attributes).sort().join(',')
  return [
    material.uuid,
    Number(mesh.castShadow),
    Number(mesh.receiveShadow),
    mesh.layers.mask,
    attributes,
  ].join('|')
}

/** Joins what looks alike into one mesh each, and freezes all that stands still. */
export function mergeStaticMeshes(root: Object3D): void {
  root.updateMatrixWorld(true)
  const groups = new Map<string, Mesh[]>()
  root.traverse((node) => {
    if (node === root) return
    // A mesh that passes is merged whatever its userData.dynamic says, so one that moves needs
    // noMerge as well.
    if (isMergeableMesh(node)) {
      const key = mergeKey(node)
      groups.set(key, [...(groups.get(key) ?? []), node])
    } else if (!isLight(node) && !node.userData.dezazLamp && !node.userData.dynamic) {
      node.matrixAutoUpdate = false
    }
  })
  // Meshes leave the tree only now, because taking children out during traverse would upset its
  // walk.
  for (const meshes of groups.values()) {
    const geometry = meshes.length > 1 ? joinedGeometry(meshes) : null
    if (geometry) replaceByOne(root, meshes, geometry)
    else for (const mesh of meshes) mesh.matrixAutoUpdate = false
  }
  root.updateMatrixWorld(true)
}

function joinedGeometry(meshes: readonly Mesh[]): BufferGeometry | null {
  // mergeGeometries wants every geometry indexed or none, so the index goes; clone keeps
  // applyMatrix4 off the original points.
  const copies = meshes.map(({ geometry, matrixWorld }) =>
    (geometry.index ? geometry.toNonIndexed() : geometry.clone()).applyMatrix4(matrixWorld),
  )
  const merged = mergeGeometries(copies, false)
  for (const copy of copies) copy.dispose()
  return merged
}

function replaceByOne(root: Object3D, meshes: readonly Mesh[], geometry: BufferGeometry): void {
  const [first] = meshes
  const one = new Mesh(geometry, first.material)
  one.castShadow = first.castShadow
  one.receiveShadow = first.receiveShadow
  one.layers.mask = first.layers.mask
  one.name = `${first.name || 'merged'}-merged`
  one.matrixAutoUpdate = false
  one.updateMatrix()
  root.add(one)
  for (const mesh of meshes) {
    mesh.removeFromParent()
    mesh.geometry.dispose()
  }
}
