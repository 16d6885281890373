/*
 * Adds what carries the piano, the pedals on their rods, and the bench. Heights count from the
 * floor at 0 and the leg lengths are fixed numbers, so a raised case or seat needs new ones here.
 */
import { type Object3D, SphereGeometry, Vector3 } from 'three'
import { rodBetween } from '../../../geometry/rod'
import { turnedLegGeometry } from '../../pieces/turned-leg-geometry'
import { sceneMaterial } from '../../scene-materials'
import { addBox, addCylinder, addSceneMesh } from '../../scene-mesh'
import type { PianoMaterials } from './piano-materials'

const SIDES = [-1, 1] as const
const LEGS = [
  [-0.664, 0.56],
  [0.664, 0.56],
  [-0.12, 1.5004],
] as const

export function addLegs(root: Object3D, { lacquer, darkBrass }: PianoMaterials): void {
  for (const [x, z] of LEGS) {
    addSceneMesh(root, turnedLegGeometry(0.612), lacquer, [x, 0.026, z])
    addCylinder(root, [0.03, 0.03, 0.016], darkBrass, [x, 0.012, z])
    addSceneMesh(root, new SphereGeometry(0.015, 14, 10), darkBrass, [x, 0.007, z])
  }
}

export function addPedals(root: Object3D, { lacquer, softLacquer, brass }: PianoMaterials): void {
  const rod = (
    from: readonly [number, number, number],
    to: readonly [number, number, number],
    radius: number,
  ) => root.add(rodBetween(new Vector3(...from), new Vector3(...to), radius, softLacquer, { sides: 10 }))
  addBox(root, [0.055, 0.045, 0.04], lacquer, [0, 0.625, 0.59])
  // The outer rods spread on their way down, from 0.025 to 0.07 off the middle.
  for (const side of SIDES) rod([0.025 * side, 0.6, 0.47], [0.07 * side, 0.14, 0.48], 0.007)
  // Ends at 0.12, inside the crossbar, which spans 0.116 to 0.134.
  rod([0, 0.6, 0.47], [0, 0.12, 0.48], 0.008)
  addBox(root, [0.28, 0.018, 0.06], lacquer, [0, 0.125, 0.485])
  addBox(root, [0.26, 0.012, 0.09], brass, [0, 0.1, 0.52])
  for (const x of [-0.075, 0, 0.075]) {
    addBox(root, [0.042, 0.011, 0.085], brass, [x, 0.108, 0.525])
    addCylinder(root, [0.006, 0.006, 0.03], brass, [x, 0.12, 0.49])
  }
}

/** Two sit on it; its top lies at 0.555. */
export function addBench(root: Object3D, { softLacquer }: PianoMaterials): void {
  const z = 0.02
  const cover = sceneMaterial(0x4a2c38, 0.9)
  addBox(root, [1.42, 0.075, 0.34], cover, [0, 0.5, z])
  // This upper layer sets the height of the seat: 0.54 + 0.015 = 0.555.
  addBox(root, [1.38, 0.03, 0.3], cover, [0, 0.54, z])
  addBox(root, [1.42, 0.05, 0.34], sceneMaterial(0x3a222c, 0.92), [0, 0.44, z])
  for (const sideX of SIDES) {
    for (const sideZ of SIDES) {
      const leg = addSceneMesh(root, turnedLegGeometry(0.41), softLacquer, [
        0.6 * sideX,
        0.022,
        z + 0.11 * sideZ,
      ])
      // Slims the leg in x and z only; y stays 1, as a shorter leg would no longer reach the seat.
      leg.scale.set(0.62, 1, 0.62)
    }
  }
}
