/*
 * Makes a wrapped bunch of three flowers from a paper box, a paper collar, stems, blooms and one
 * leaf. Each flower's stem, bloom and centre are all derived from a single table row.
 */
import { ConeGeometry, CylinderGeometry, DoubleSide, Group } from 'three'
import { castsShadow } from '../../figures/casts-shadow'
import type { Triple } from '../../geometry/triple'
import { addBall, addPart, propMaterial } from '../parts'
import { roundedBox } from '../rounded-box'

const FLOWERS: readonly { at: Triple; size: number; bloom: string; centre: string }[] = [
  { at: [0, 0.18, 0.01], size: 0.048, bloom: '#D77F84', centre: '#A85762' },
  { at: [0.036, 0.16, -0.016], size: 0.042, bloom: '#E8B07A', centre: '#C48A52' },
  { at: [-0.032, 0.165, -0.012], size: 0.04, bloom: '#E4A0B0', centre: '#C07084' },
]

export function buildBouquetProp(): Group {
  const bouquet = new Group()
  const paper = propMaterial('#F4EEE4', 0.88, { side: DoubleSide })
  const stem = propMaterial('#6A8A6A', 0.82)
  castsShadow(addPart(bouquet, roundedBox(0.08, 0.12, 0.08, 4, 0.02), paper, { at: [0, -0.03, 0] }))
  // The half turn puts the cone's wide end on top. It has no base, so the paper has to be
  // double-sided for its inside to show.
  addPart(bouquet, new ConeGeometry(0.07, 0.07, 8, 1, true), paper, {
    at: [0, 0.05, 0],
    turn: [Math.PI, 0, 0],
  })
  for (const { at, size, bloom, centre } of FLOWERS) {
    const [x, y, z] = at
    // Stems stand at 0.4 of the bloom's distance from the middle, which gathers them inside the
    // wrap: x = 0.036 becomes 0.0144.
    addPart(bouquet, new CylinderGeometry(0.006, 0.007, 0.15, 8), stem, { at: [0.4 * x, 0.05, 0.4 * z] })
    addBall(bouquet, size, [12, 9], propMaterial(bloom, 0.74), { at, scale: [1, 0.78, 1] })
    // Pushed towards +z by 0.55 of the size, so the centre shows on the bloom's front.
    addBall(bouquet, 0.38 * size, [8, 7], propMaterial(centre, 0.7), {
      at: [x, y + 0.008, z + 0.55 * size],
      scale: [0.85, 0.7, 0.4],
    })
  }
  addBall(bouquet, 0.038, [10, 7], propMaterial('#789B77', 0.8), {
    at: [0.05, 0.09, 0.012],
    turn: [0, 0, 0.5],
    scale: [1.15, 0.38, 0.55],
  })
  return bouquet
}
