/*
 * Stacks a cup, its drink, lid and straw from cylinders, then moves the whole stack relative to
 * the hand.
 */
import { CylinderGeometry, Group } from 'three'
import { castsShadow } from '../../figures/casts-shadow'
import { addPart, propMaterial } from '../parts'

export function buildMilkTeaProp(): Group {
  const cup = new Group()
  const white = propMaterial('#F7F3EE', 0.64)
  castsShadow(
    addPart(cup, new CylinderGeometry(0.058, 0.05, 0.16, 20), propMaterial('#F3E4D0', 0.7), {
      at: [0, 0.02, 0],
    }),
  )
  addPart(cup, new CylinderGeometry(0.06, 0.055, 0.055, 20), propMaterial('#D8B48A', 0.82))
  addPart(cup, new CylinderGeometry(0.05, 0.05, 0.012, 16), propMaterial('#C4966A', 0.45), {
    at: [0, 0.09, 0],
  })
  addPart(cup, new CylinderGeometry(0.06, 0.06, 0.016, 20), white, { at: [0, 0.105, 0] })
  addPart(cup, new CylinderGeometry(0.015, 0.018, 0.016, 12), white, { at: [0, 0.12, 0] })
  addPart(cup, new CylinderGeometry(0.007, 0.007, 0.18, 10), propMaterial('#E8A8B0', 0.7), {
    at: [0.012, 0.2, 0],
    turn: [0, 0, -0.12],
  })
  // Shifts the parts rather than the group, whose own position stays at zero. The places above are
  // therefore before the shift, and a part added after this loop would miss it: the body goes from
  // y = 0.02 to -0.02.
  for (const part of cup.children) {
    part.position.y -= 0.04
    part.position.z += 0.08
  }
  return cup
}
