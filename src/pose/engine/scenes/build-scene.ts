/*
 * Turns a set's id into a group with anchors, colliders and an optional update, and later takes it
 * down again. The builder fills the group and both collections inside one material pool; then the
 * set is either frozen piece by piece or merged into fewer meshes. Whoever holds the result hands
 * it to the disposer when the set goes.
 */
import { type BufferGeometry, Group, type Material, type Mesh, type Texture } from 'three'
import { hasMovingPoints, mergeStaticMeshes } from './merge-static-meshes'
import { SCENE_BUILDERS } from './scene-builders'
import type { SceneCollider, SceneEnvironment } from './scene-environment'
import { isSceneId, SCENE_ANCHOR_NAMES } from './scene-ids'
import { withMaterialPool } from './scene-materials'
import { setSceneAnchor } from './scene-mesh'

/** Builds a set. An id that names none gives an empty one. */
export function buildSceneEnvironment(id: string): SceneEnvironment {
  return withMaterialPool(() => {
    const group = new Group()
    group.name = `scene-${id}`
    group.userData.sceneId = id
    const anchors: SceneEnvironment['anchors'] = new Map()
    const colliders: SceneCollider[] = []
    // Anchors get a default place first; the builder receives the same map and can set them anew.
    if (isSceneId(id)) for (const name of SCENE_ANCHOR_NAMES[id]) setSceneAnchor(anchors, name, [0, 1, 0])
    const update = (isSceneId(id) && SCENE_BUILDERS[id]?.(group, anchors, colliders)) || null
    for (const anchor of anchors.values()) group.add(anchor)
    // Sets with an update keep their separate nodes for it to move.
    if (update || id === 'bedroom') freeze(group)
    else mergeStaticMeshes(group)
    return { id, group, anchors, colliders, update }
  })
}

function freeze(root: Group): void {
  // Has to come first: once automatic updates are off, a node keeps the matrix it has, and one not
  // yet computed would leave it at its parent's origin.
  root.updateMatrixWorld(true)
  root.traverse((node) => {
    // The root stays free, so the set as a whole can still be moved.
    if (node !== root && !node.userData.dynamic && !hasMovingPoints(node)) node.matrixAutoUpdate = false
  })
}

const TEXTURE_SLOTS = [
  'map',
  'normalMap',
  'emissiveMap',
  'roughnessMap',
  'metalnessMap',
  'alphaMap',
  'aoMap',
  'bumpMap',
] as const

type Textured = Material & { readonly [slot in (typeof TEXTURE_SLOTS)[number]]?: Texture | null }

export function disposeSceneEnvironment(environment: SceneEnvironment | null): void {
  if (!environment) return
  // A loop that still holds the environment finds nothing more to run.
  environment.update = null
  // Sets, so that a geometry or material shared by several meshes is disposed once.
  const geometries = new Set<BufferGeometry>()
  const materials = new Set<Textured>()
  environment.group.traverse((node) => {
    const { geometry, material } = node as Partial<Mesh>
    if (geometry) geometries.add(geometry)
    // A node may have one material, a list or none; all three become a flat list.
    for (const one of [material ?? []].flat()) materials.add(one)
  })
  for (const geometry of geometries) geometry.dispose()
  for (const material of materials) {
    for (const slot of TEXTURE_SLOTS) material[slot]?.dispose()
    material.dispose()
  }
  environment.group.removeFromParent()
}
