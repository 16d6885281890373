/*
 * Gives seven cover materials in a fixed order; callers pick by index.
 */
import type { Material } from 'three'
import { sceneMaterial } from '../scene-materials'

export function bookMaterials(): Material[] {
  return [0x8c2f39, 0x2f5d8c, 0x3c7a46, 0xc9a23a, 0x5c3c7a, 0xb85c2c, 0x34363a].map((color) =>
    sceneMaterial(color, 0.8),
  )
}
