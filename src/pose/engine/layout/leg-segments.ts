/*
 * Measures a figure's legs from its joints' current world positions. A leg shown articulated gives
 * a thigh and a shin that meet at the knee; a straight one gives a single capsule of the thigh's
 * radius.
 */
import { type Object3D, Vector3 } from 'three'
import type { Figure } from '../figures/figure'

export interface Capsule {
  readonly start: Vector3
  readonly end: Vector3
  readonly radius: number
}

const placeOf = (node: Object3D): Vector3 => new Vector3().setFromMatrixPosition(node.matrixWorld)

/** The legs as capsules, in the world. */
export function legSegments(figure: Figure): Capsule[] {
  // Brings parents and children up to date first, as placeOf reads the matrices as they stand.
  figure.updateWorldMatrix(true, true)
  const { height, preset, poseRig } = figure.userData
  // At height 1.7 and legRadius 1 the thigh's radius is 0.0697 and the shin's 0.0561.
  const thigh = 0.041 * height * preset.legRadius
  const shin = 0.033 * height * preset.legRadius
  return poseRig.legs.flatMap((leg) => {
    const [root, knee, ankle] = [leg.root, leg.knee, leg.ankle].map(placeOf)
    return leg.articulated.visible
      ? [
          { start: root, end: knee, radius: thigh },
          { start: knee, end: ankle, radius: shin },
        ]
      : [{ start: root, end: ankle, radius: thigh }]
  })
}
