/*
 * Builds a cushion from two rounded boxes of one material, in a group that carries its place and
 * its turn.
 */
import type { Material, Object3D } from 'three'
import type { Triple } from '../../geometry/triple'
import { addRoundedBox } from '../scene-mesh'
import { pieceGroup } from './piece-group'

export interface CushionTurn {
  readonly yaw?: number
  readonly pitch?: number
  readonly roll?: number
}

/** Soft, and fuller in the middle. */
export function addCushion(
  parent: Object3D,
  [width, height, depth]: Triple,
  position: Triple,
  { yaw = 0, pitch = 0, roll = 0 }: CushionTurn,
  material: Material,
): void {
  const cushion = pieceGroup(parent, position)
  cushion.rotation.set(pitch, yaw, roll)
  // Staying under half the shortest side leaves room for both roundings: a side of 0.15 gives
  // 0.066, below 0.075.
  const radius = 0.44 * Math.min(width, height, depth)
  addRoundedBox(cushion, [width, height, depth], [4, radius], material, [0, 0, 0])
  const belly: Triple = [0.78 * width, 0.55 * height, 0.72 * depth]
  addRoundedBox(cushion, belly, [3, 0.8 * radius], material, [0, 0.18 * height, 0])
}
