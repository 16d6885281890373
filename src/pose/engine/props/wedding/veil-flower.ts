/*
 * Models a small silk flower from flattened balls, five petals around a raised heart, centred on
 * its group's origin.
 */
import { Group } from 'three'
import { cachedPhysicalMaterial } from '../accessories/cached-materials'
import { addBall } from '../parts'

const PETALS = 5

export function buildVeilFlower(size: number, color: string): Group {
  const flower = new Group()
  const silk = cachedPhysicalMaterial(color, {
    roughness: 0.52,
    metalness: 0.04,
    sheen: 0.7,
    sheenColor: '#FFF4EE',
    sheenRoughness: 0.5,
  })
  addBall(flower, 0.48 * size, [8, 6], silk, { scale: [1, 0.72, 1] })
  for (let petal = 0; petal < PETALS; petal++) {
    // Petals stand 72° apart. At size 0.02 their centres are 0.0076 out, less than their own
    // 0.0084, so they overlap in the middle.
    const angle = (2 * Math.PI * petal) / PETALS
    addBall(flower, 0.42 * size, [7, 5], silk, {
      at: [Math.cos(angle) * 0.38 * size, -0.06 * size, Math.sin(angle) * 0.38 * size],
      turn: [0.4, angle, 0],
      scale: [1.15, 0.3, 0.8],
    })
  }
  return flower
}
