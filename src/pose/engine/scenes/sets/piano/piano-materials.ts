/*
 * Defines the materials that a piano's parts share; one call makes one set, so a finish changed
 * here changes on every part that uses it.
 */
import type { Material } from 'three'
import { lacquerMaterial, sceneMaterial } from '../../scene-materials'

export interface PianoMaterials {
  readonly lacquer: Material
  readonly softLacquer: Material
  readonly wood: Material
  readonly brass: Material
  readonly darkBrass: Material
}

export function pianoMaterials(): PianoMaterials {
  return {
    lacquer: lacquerMaterial(0x121214, 0.2, 0.3),
    softLacquer: lacquerMaterial(0x1a1a1d, 0.28, 0.22),
    wood: sceneMaterial(0x6b4a32, 0.7),
    brass: sceneMaterial(0xc8a85a, 0.32, { metalness: 0.7 }),
    darkBrass: sceneMaterial(0xb8954a, 0.4, { metalness: 0.55 }),
  }
}
