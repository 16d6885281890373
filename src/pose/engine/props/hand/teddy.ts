/*
 * Models a teddy bear from overlapping balls, given in small base units that a common factor
 * enlarges. Body and head go through `castsShadow`, and the small parts that sit on them do not.
 */
import { Group } from 'three'
import { castsShadow } from '../../figures/casts-shadow'
import type { Triple } from '../../geometry/triple'
import { addBall, propMaterial } from '../parts'

/**
 * Applied to radii and places alike, so the proportions hold: the body's radius becomes 0.048 *
 * 1.7 = 0.0816.
 */
const SIZE = 1.7
const grown = ([x, y, z]: Triple): Triple => [SIZE * x, SIZE * y, SIZE * z]

export function buildTeddyProp(): Group {
  const teddy = new Group()
  const fur = propMaterial('#C49A6C', 0.86)
  const innerEar = propMaterial('#E0B8A0', 0.84)
  const dark = propMaterial('#3A2A22', 0.55)
  // `scale` is passed on unchanged because it is a ratio to the radius, which has already grown.
  // Growing it too would count the factor twice.
  const ball = (radius: number, sides: [number, number], material = fur, at: Triple, scale?: Triple) =>
    addBall(teddy, SIZE * radius, sides, material, { at: grown(at), scale })

  castsShadow(ball(0.048, [14, 12], fur, [0, 0.02, 0], [1, 1.1, 0.9]))
  castsShadow(ball(0.04, [14, 12], fur, [0, 0.085, 0]))
  for (const side of [-1, 1]) {
    ball(0.016, [10, 8], fur, [side * 0.028, 0.118, 0])
    ball(0.009, [8, 7], innerEar, [side * 0.03, 0.118, 0.008])
    ball(0.016, [10, 8], fur, [side * 0.05, 0.03, 0.01], [0.85, 1.15, 0.8])
    ball(0.018, [10, 8], fur, [side * 0.026, -0.02, 0.02], [1, 0.8, 1.15])
    // Before growing, the eye's centre is 0.036 from the head's centre. With its own radius of
    // 0.0055 it stands out of the head's 0.04 by about 0.0016.
    ball(0.0055, [8, 7], dark, [side * 0.014, 0.094, 0.032])
  }
  ball(0.016, [10, 8], propMaterial('#E8D0B0', 0.84), [0, 0.078, 0.03], [1.05, 0.8, 0.75])
  // Placed at the front of the muzzle, which ends at z 0.042, so that about half of it shows.
  ball(0.006, [8, 7], dark, [0, 0.082, 0.044])
  ball(0.011, [10, 8], propMaterial('#D97A86', 0.7), [0, 0.048, 0.042], [1.6, 0.55, 0.5])
  return teddy
}
