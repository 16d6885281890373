/*
 * An ice cream of two scoops on a cone, the upper one slightly off centre.
 */
import { ConeGeometry, Group } from 'three'
import { castsShadow } from '../../figures/casts-shadow'
import { addBall, addPart, propMaterial } from '../parts'

export function buildIceCreamProp(): Group {
  const iceCream = new Group()
  // The half turn points the tip downwards, leaving the wide mouth at y = 0.06; the lower scoop
  // reaches down into it to 0.033.
  castsShadow(
    addPart(iceCream, new ConeGeometry(0.058, 0.16, 12), propMaterial('#E0B87A', 0.84), {
      at: [0, -0.02, 0],
      turn: [Math.PI, 0, 0],
    }),
  )
  castsShadow(addBall(iceCream, 0.062, [16, 14], propMaterial('#F4CFD6', 0.7), { at: [0, 0.095, 0] }))
  castsShadow(addBall(iceCream, 0.05, [14, 12], propMaterial('#F6EAD0', 0.7), { at: [0.018, 0.16, 0.008] }))
  return iceCream
}
