/*
 * Assembles a rose from a tapered stem, two mirrored leaves and a flattened bloom, with the origin
 * on the upper half of the stem.
 */
import { CylinderGeometry, Group } from 'three'
import type { FigureMaterials } from '../../figures/figure-materials'
import { addBall, addPart } from '../parts'

export function buildRoseProp(materials: FigureMaterials): Group {
  const rose = new Group()
  addPart(rose, new CylinderGeometry(0.0045, 0.0055, 0.19, 10), materials.stem, { at: [0, -0.03, 0] })
  // The sign mirrors both place and tilt, so both leaves rise outwards while their inner ends
  // reach the stem.
  for (const side of [-1, 1]) {
    addBall(rose, 0.025, [10, 7], materials.leaf, {
      at: [side * 0.023, 0.025, 0.002],
      turn: [0, 0, side * 0.45],
      scale: [1.1, 0.42, 0.55],
    })
  }
  // Its underside is at 0.085 - 0.041 * 0.82 = 0.051, so the stem, which ends at 0.065, runs into
  // it.
  addBall(rose, 0.041, [14, 10], materials.rose, { at: [0, 0.085, 0], scale: [1, 0.82, 1] })
  addBall(rose, 0.018, [10, 8], materials.roseDark, { at: [0, 0.09, 0.033], scale: [0.8, 0.8, 0.35] })
  return rose
}
