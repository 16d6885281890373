import { BoxGeometry, type BufferGeometry, CylinderGeometry, type Material, Mesh, Object3D } from 'three'
import { RoundedBoxGeometry } from 'three/addons/geometries/RoundedBoxGeometry.js'
import type { Triple } from '../geometry/triple'
import type { SceneAnchors } from './scene-environment'

export function addSceneMesh(
  parent: Object3D,
  geometry: BufferGeometry,
  material: Material,
  position: Triple,
  rotation?: Triple,
): Mesh {
  const mesh = new Mesh(geometry, material)
  mesh.position.set(...position)
  if (rotation) mesh.rotation.set(...rotation)
  mesh.castShadow = mesh.receiveShadow = true
  parent.add(mesh)
  return mesh
}

/** For flat and tiny pieces: their shadow would cost more than it shows. */
export function castNoShadow<T extends Object3D>(mesh: T): T {
  mesh.castShadow = false
  return mesh
}

/** `size` is width, height and depth. */
export function addBox(
  parent: Object3D,
  size: Triple,
  material: Material,
  position: Triple,
  rotation?: Triple,
): Mesh {
  return addSceneMesh(parent, new BoxGeometry(...size), material, position, rotation)
}

/** `rounding` is the number of segments at an edge and its radius. */
export function addRoundedBox(
  parent: Object3D,
  size: Triple,
  rounding: readonly [segments: number, radius: number],
  material: Material,
  position: Triple,
  rotation?: Triple,
): Mesh {
  return addSceneMesh(parent, new RoundedBoxGeometry(...size, ...rounding), material, position, rotation)
}

/** `size` is the radius at the top, the radius at the bottom, and the height. */
export function addCylinder(
  parent: Object3D,
  size: Triple,
  material: Material,
  position: Triple,
  { segments = 18, rotation, open = false }: { segments?: number; rotation?: Triple; open?: boolean } = {},
): Mesh {
  return addSceneMesh(parent, new CylinderGeometry(...size, segments, 1, open), material, position, rotation)
}

/** Places a named point, in place of an older one of that name. */
export function setSceneAnchor(anchors: SceneAnchors, name: string, position: Triple): void {
  const anchor = new Object3D()
  anchor.name = name
  anchor.position.set(...position)
  anchors.set(name, anchor)
}
