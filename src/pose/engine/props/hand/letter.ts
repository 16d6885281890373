/*
 * A sealed envelope facing +z, made from the figure's paper and wax materials.
 */
import { ConeGeometry, Group } from 'three'
import { castsShadow } from '../../figures/casts-shadow'
import type { FigureMaterials } from '../../figures/figure-materials'
import { addBall, addPart } from '../parts'
import { roundedBox } from '../rounded-box'

export function buildLetterProp(materials: FigureMaterials): Group {
  const letter = new Group()
  castsShadow(addPart(letter, roundedBox(0.105, 0.072, 0.012, 4, 0.008), materials.paper))
  // Three sides make the cone a triangular flap. Scaling acts before the turn, so it thins the
  // height from 0.04 to 0.0064, and the wax stays in front.
  addPart(letter, new ConeGeometry(0.044, 0.04, 3), materials.paperDark, {
    at: [0, 0.006, 0.007],
    turn: [Math.PI / 2, 0, 0],
    scale: [1, 0.16, 1],
  })
  addBall(letter, 0.009, [12, 8], materials.wax, { at: [0, 0, 0.011], scale: [1, 1, 0.45] })
  return letter
}
