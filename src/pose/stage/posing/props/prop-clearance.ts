import { type Box3, Box3 as Box, type Mesh, type Object3D, Vector3 } from 'three'
import type { CollisionPart } from '../../../engine/figures/figure'
import type { PoseState } from '../../../engine/layout/pose-state'

export const isMesh = (node: Object3D): node is Mesh => (node as Mesh).isMesh === true

/** Calls back for every mesh that is seen, with the part of the body that it belongs to. */
export function eachVisibleMesh(
  node: Object3D,
  visit: (mesh: Mesh, part: CollisionPart | undefined) => void,
  inherited?: CollisionPart,
): void {
  if (!node.visible) return
  const part = (node.userData.collisionPart as CollisionPart | undefined) ?? inherited
  if (isMesh(node)) visit(node, part)
  for (const child of node.children) eachVisibleMesh(child, visit, part)
}

export function boxOfMesh(mesh: Mesh): Box3 {
  if (!mesh.geometry.boundingBox) mesh.geometry.computeBoundingBox()
  return new Box().copy(mesh.geometry.boundingBox!).applyMatrix4(mesh.matrixWorld)
}

/** Below 0 within the box: how deep. */
export function signedBoxDistance({ min, max }: Box3, { x, y, z }: Vector3): number {
  const dx = Math.max(min.x - x, x - max.x)
  const dy = Math.max(min.y - y, y - max.y)
  const dz = Math.max(min.z - z, z - max.z)
  const deepest = Math.max(dx, dy, dz)
  return deepest <= 0 ? deepest : Math.hypot(Math.max(0, dx), Math.max(0, dy), Math.max(0, dz))
}

/** Points spread over a mesh, at most about `count` of them, in the mesh's own space. */
export function sampleVertices({ geometry }: Mesh, count: number): Vector3[] {
  const points = geometry.getAttribute('position')
  if (!points) return []
  const step = Math.max(1, Math.floor(points.count / count))
  const samples: Vector3[] = []
  for (let i = 0; i < points.count; i += step) samples.push(new Vector3().fromBufferAttribute(points, i))
  return samples
}

/** Heads and torsos of both, and what stands in the scene. */
export function propObstacles({ personA, personB }: PoseState, colliders: readonly { box: Box3 }[]): Box3[] {
  const boxes = colliders.map(({ box }) => box)
  for (const figure of [personA, personB]) {
    eachVisibleMesh(figure, (mesh, part) => {
      if (part) boxes.push(boxOfMesh(mesh))
    })
  }
  const outer: Box3[] = []
  const depth = ({ min, max }: Box3) => max.z - min.z
  // Eyes and cheeks lie within the head: nothing comes nearer to them than to it.
  for (const box of boxes.sort((one, other) => depth(other) - depth(one)))
    if (!outer.some((known) => known.containsBox(box))) outer.push(box)
  return outer
}

/** What of a prop may touch somebody's head: the parasol's canopy, the balloon itself. */
const SOFT_PARTS: Readonly<Record<string, readonly string[]>> = {
  parasol: ['canopy', 'lining', 'cap', 'tip', 'rib'],
  balloon: ['balloon', 'highlight', 'knot'],
}

const FREE = 1
const point = new Vector3()

/** Measures how far a prop is from everything, wherever it is put. Built once for many tries. */
export function clearanceMeter(prop: Object3D, propId: string, obstacles: readonly Box3[]) {
  prop.updateWorldMatrix(true, true)
  const toProp = prop.matrixWorld.clone().invert()
  const samples: Vector3[] = []
  prop.traverse((node) => {
    if (!isMesh(node) || SOFT_PARTS[propId]?.includes(node.name)) return
    const toRoot = toProp.clone().multiply(node.matrixWorld)
    samples.push(...sampleVertices(node, 64).map((sample) => sample.applyMatrix4(toRoot)))
  })
  /** Stops as soon as the prop turns out to be no freer than `enough`. */
  return (enough = -Infinity): number => {
    prop.updateWorldMatrix(true, false)
    let clearance = FREE
    for (const sample of samples) {
      point.copy(sample).applyMatrix4(prop.matrixWorld)
      if (point.y < -0.002) clearance = Math.min(clearance, point.y)
      for (const obstacle of obstacles) clearance = Math.min(clearance, signedBoxDistance(obstacle, point))
      if (clearance <= enough) return clearance
    }
    return clearance
  }
}
