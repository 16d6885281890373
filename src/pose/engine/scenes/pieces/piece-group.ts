import { Group, type Object3D } from 'three'
import type { Triple } from '../../geometry/triple'

/** A place of its own for a piece of furniture, turned about the upright axis. */
export function pieceGroup(parent: Object3D, position: Triple, yaw = 0): Group {
  const group = new Group()
  group.position.set(...position)
  group.rotation.y = yaw
  parent.add(group)
  return group
}
