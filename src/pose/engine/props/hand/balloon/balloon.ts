/*
 * Builds an upright balloon on a string and leaves its movable parts in userData, where the
 * function that leans it finds them.
 */
import { CylinderGeometry, Group, type Mesh } from 'three'
import { castsShadow } from '../../../figures/casts-shadow'
import { addBall, addPart, propMaterial } from '../../parts'

export interface BalloonParts {
  readonly string: Mesh
  readonly balloon: Mesh
  readonly knot: Mesh
  readonly highlight: Mesh
}

/**
 * The cylinder is centred on its middle, so a string starting at the hand sits at half its length:
 * 0.52 long, placed at 0.26.
 */
export const balloonStringGeometry = (length: number) => new CylinderGeometry(0.0035, 0.0035, length, 8)

export function buildBalloonProp(): Group {
  const group = new Group()
  const pink = propMaterial('#E9899A', 0.58)
  const parts: BalloonParts = {
    string: addPart(group, balloonStringGeometry(0.52), propMaterial('#EFE6DC', 0.86), {
      name: 'string',
      at: [0, 0.26, 0],
    }),
    balloon: castsShadow(
      addBall(group, 0.12, [20, 16], pink, { name: 'balloon', at: [0, 0.62, 0], scale: [1, 1.12, 1] }),
    ),
    knot: addBall(group, 0.02, [8, 8], pink, { name: 'knot', at: [0, 0.5, 0] }),
    highlight: addBall(group, 0.03, [8, 8], propMaterial('#F8D4DA', 0.4), {
      name: 'highlight',
      at: [-0.045, 0.66, 0.065],
      scale: [1, 0.7, 0.5],
    }),
  }
  // The key and the shape of this record must match what the leaning code reads.
  group.userData.balloon = parts
  return group
}
