/*
 * Walks a figure's tree and unites the world boxes of its visible meshes, optionally just those of
 * certain parts. A hidden node drops its whole subtree, as it does when drawn.
 */
import { Box3, type Mesh, type Object3D } from 'three'
import type { CollisionPart, Figure } from '../figures/figure'

const isMesh = (node: Object3D): node is Mesh => (node as Mesh).isMesh === true

const meshBox = new Box3()

/** The box of what is seen of a figure, or of some of its parts only. Empty when there is nothing. */
export function collisionBox(figure: Figure, parts: readonly CollisionPart[] | null = null): Box3 {
  figure.updateWorldMatrix(true, true)
  const box = new Box3()
  const visit = (node: Object3D, inherited: CollisionPart | undefined): void => {
    if (!node.visible) return
    // A node without a tag of its own belongs to the part of its nearest tagged ancestor.
    const part = (node.userData.collisionPart as CollisionPart | undefined) ?? inherited
    if (
      isMesh(node) &&
      node.geometry.getAttribute('position') &&
      (!parts || (part && parts.includes(part)))
    ) {
      if (!node.geometry.boundingBox) node.geometry.computeBoundingBox()
      // This boxes the turned box, not the turned vertices, so a rotated mesh may get a larger box
      // than it fills.
      if (node.geometry.boundingBox)
        box.union(meshBox.copy(node.geometry.boundingBox).applyMatrix4(node.matrixWorld))
    }
    for (const child of node.children) visit(child, part)
  }
  visit(figure, undefined)
  return box
}

export const bodyBox = (figure: Figure): Box3 => collisionBox(figure, ['torso', 'head'])
