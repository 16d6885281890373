/*
 * Builds the frame, fork, handlebar and small fittings out of straight rods, rounded boxes and
 * short cylinders. The rods come from two tables, one drawn once and the other drawn again with x
 * mirrored. Points are metres in the bicycle's own axes, written as literals, so a change to the
 * shared dimensions has to be repeated here by hand. Other bicycle parts draw their rods through
 * the same helper.
 */
import { CylinderGeometry, type Group, Vector3 } from 'three'
import { RoundedBoxGeometry } from 'three/addons/geometries/RoundedBoxGeometry.js'
import { castsShadow } from '../../figures/casts-shadow'
import { rodBetween } from '../../geometry/rod'
import type { Triple } from '../../geometry/triple'
import { addBall, addPart } from '../parts'
import type { BicycleMaterials } from './bicycle-materials'

/**
 * The optional last number is the radius at the far end; left out, the rod keeps one thickness.
 */
type Tube = readonly [
  material: keyof BicycleMaterials,
  from: Triple,
  to: Triple,
  radius: number,
  end?: number,
]

/**
 * These lie on the middle plane or, like the handlebar, already span both sides, so mirroring them
 * would double them.
 */
const TUBES: readonly Tube[] = [
  ['frame', [0, 0.79, 0.355], [0, 0.97, 0.4], 0.018],
  ['frame', [0, 0.955, 0.404], [0, 0.712, -0.26], 0.0155],
  ['frame', [0, 0.81, 0.365], [0, 0.305, -0.05], 0.0185],
  ['frame', [0, 0.285, -0.05], [0, 0.75, -0.264], 0.016],
  ['bright', [0, 0.72, -0.26], [0, 0.996, -0.28], 0.008],
  ['bright', [0, 0.976, 0.408], [0, 1.05, 0.468], 0.011],
  ['frame', [-0.23, 1.05, 0.48], [0.23, 1.05, 0.48], 0.0095],
]

/** On both sides; x is that of the +x side. */
const PAIRED_TUBES: readonly Tube[] = [
  ['frame', [0.018, 0.285, -0.05], [0.018, 0.332, -0.54], 0.011],
  ['frame', [0.016, 0.71, -0.26], [0.016, 0.342, -0.54], 0.01],
  // The fork: a bright leg in a dark one.
  ['chrome', [0.017, 0.765, 0.347], [0.017, 0.5657, 0.4336], 0.0085],
  ['dark', [0.017, 0.5657, 0.4336], [0.018, 0.338, 0.536], 0.0135, 0.015],
  ['dark', [0.017, 0.5703, 0.4316], [0.017, 0.5611, 0.4356], 0.012],
  ['grip', [0.155, 1.05, 0.48], [0.235, 1.05, 0.48], 0.013, 0.0135],
  ['dark', [0.11, 1.048, 0.49], [0.12, 1.04, 0.52], 0.0042, 0.0032],
]

/**
 * Angle of the fork from the vertical: atan2(0.197, 0.455) ≈ 0.409 radians, about 23 degrees.
 */
const FORK_TILT = Math.atan2(0.54 - 0.343, 0.775 - 0.32)

/**
 * With side -1 both ends change the sign of x, so one table row serves left and right.
 */
export function addTube(
  bicycle: Group,
  materials: BicycleMaterials,
  [material, from, to, radius, endRadius = radius]: Tube,
  side = 1,
): void {
  const at = ([x, y, z]: Triple) => new Vector3(side * x, y, z)
  bicycle.add(rodBetween(at(from), at(to), radius, materials[material], { endRadius }))
}

export function addFrame(bicycle: Group, materials: BicycleMaterials): void {
  const { bright, dark, grip } = materials
  for (const tube of TUBES) addTube(bicycle, materials, tube)
  for (const side of [-1, 1]) {
    for (const tube of PAIRED_TUBES) addTube(bicycle, materials, tube, side)
    // Rounds off the outer end of the grip, which stops at x = 0.235 with this same radius.
    addBall(bicycle, 0.0135, [12, 8], grip, { at: [0.235 * side, 1.05, 0.48] })
  }
  // Cylinders are modelled along y; this quarter turn lays them along x.
  const across = [0, 0, Math.PI / 2] as const
  const box = (size: Triple, at: Triple, turn?: Triple, corner = 0.008) =>
    castsShadow(addPart(bicycle, new RoundedBoxGeometry(...size, 2, corner), dark, { at, turn }))
  castsShadow(
    addPart(bicycle, new CylinderGeometry(0.024, 0.024, 0.052, 14), bright, {
      at: [0, 0.285, -0.05],
      turn: across,
    }),
  )
  // The turn is negative because the fork's top lies behind its foot, so the block has to lean
  // towards -z.
  box([0.056, 0.036, 0.038], [0, 0.775, 0.343], [-FORK_TILT, 0, 0])
  addPart(bicycle, new CylinderGeometry(0.013, 0.013, 0.048, 12), dark, { at: [0, 0.44, 0.53], turn: across })
  box([0.022, 0.032, 0.028], [-0.032, 0.375, 0.54])
  box([0.022, 0.03, 0.026], [-0.032, 0.372, -0.52])
  addPart(bicycle, new CylinderGeometry(0.016, 0.016, 0.012, 14), bright, { at: [0, 0.986, 0.406] })
  box([0.028, 0.022, 0.032], [0, 1.05, 0.476])
}
