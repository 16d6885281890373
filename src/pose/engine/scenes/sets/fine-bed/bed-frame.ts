/*
 * Builds the bed in three parts that a set adds to the same root: frame, mattress and headboard.
 * They share no variables but rely on each other's measures: the frame's slab ends at 0.29, where
 * the mattress begins, and the mattress ends at 0.45, where its quilted sheet lies. The head is at
 * -z, the foot at +z.
 */
import { MathUtils, type Object3D, SphereGeometry } from 'three'
import { tubeThrough } from '../../../geometry/tube'
import { displacedPlane } from '../../pieces/displaced-plane'
import { roundedRectOutline } from '../../pieces/rounded-rect-outline'
import { turnedLegGeometry } from '../../pieces/turned-leg-geometry'
import { fabricMaterial, sceneMaterial } from '../../scene-materials'
import { addBox, addRoundedBox, addSceneMesh, castNoShadow } from '../../scene-mesh'

const SIDES = [-1, 1] as const
const PANELS = 5

/**
 * Made at each call, because the material pool lasts for one build; a constant would be made when
 * the module loads, outside any pool.
 */
const frameWood = () => sceneMaterial(0x8a6e55, 0.62, { metalness: 0.05 })
const darkWood = () => sceneMaterial(0x6a5340, 0.58, { metalness: 0.05 })

export function addBedFrame(root: Object3D): void {
  addRoundedBox(root, [2.04, 0.07, 2.5], [2, 0.02], frameWood(), [0, 0.255, 0])
  addBox(root, [1.94, 0.018, 2.39], darkWood(), [0, 0.298, 0])
  for (const side of SIDES) {
    addBox(root, [1.92, 0.175, 0.046], darkWood(), [0, 0.1925, 1.222 * side])
    addBox(root, [0.046, 0.175, 2.38], darkWood(), [0.992 * side, 0.1925, 0])
    for (const end of SIDES) {
      const leg = addSceneMesh(root, turnedLegGeometry(0.255), frameWood(), [0.92 * side, 0, 1.15 * end])
      // Slims the leg but keeps its height, so that it still ends inside the slab, which spans
      // 0.22 to 0.29.
      leg.scale.set(0.82, 1, 0.82)
    }
  }
}

export function addMattress(root: Object3D): void {
  addRoundedBox(root, [1.9, 0.16, 2.35], [3, 0.045], fabricMaterial(0xf3ebe0, 0.92), [0, 0.37, 0])
  // fabricMaterial does not use the pool, so one material is kept here for both the band and the
  // sheet.
  const cover = fabricMaterial(0xe7dbcf, 0.93)
  addRoundedBox(root, [1.904, 0.012, 2.354], [2, 0.04], cover, [0, 0.37, 0])
  // Six segments a corner give 4 * 7 + 1 = 29 points, and so 116 segments along the tube.
  const edge = roundedRectOutline(0, 0, 1.86, 2.31, 0.05, 0.448, 6)
  root.add(
    tubeThrough(edge, 0.007, fabricMaterial(0xfaf6f0, 0.82), {
      closed: true,
      segments: 4 * edge.length,
      sides: 8,
    }),
  )
  castNoShadow(addSceneMesh(root, displacedPlane(1.82, 2.27, 36, 44, quilting), cover, [0, 0.45, 0]))
}

/** Stitches show at the edges and the foot, where nobody has lain. */
function quilting(x: number, z: number): number {
  // Zero in the middle, where the sheet stays flat at 0.0015. At x = 0.91, z = 0 it is about
  // 0.238, which gives the stitches 52 percent of their depth; towards the foot they reach all of
  // it by z = 0.93.
  const edge = Math.max(0, Math.abs(x) / 0.95 - 0.72, Math.abs(z) / 1.175 - 0.78, (z - 0.7) / 0.5)
  const stitches =
    Math.sin(9.5 * x + 2.4 * z) * Math.sin(7.2 * z + 1.6 * x) + 0.35 * Math.sin(17 * x + 13 * z)
  return 0.0015 + MathUtils.clamp(2.2 * edge, 0, 1) * 0.0055 * stitches
}

export function addHeadboard(root: Object3D): void {
  addBox(root, [2.14, 0.93, 0.15], frameWood(), [0, 0.76, -1.2595])
  for (const side of SIDES) addBox(root, [0.055, 0.96, 0.085], darkWood(), [1.05 * side, 0.77, -1.2])
  addBox(root, [2.18, 0.05, 0.1], darkWood(), [0, 1.19, -1.2])
  addBox(root, [2.04, 0.82, 0.091], frameWood(), [0, 0.75, -1.21])

  const fabrics = [fabricMaterial(0xcec0b0, 0.86), fabricMaterial(0xbeae9c, 0.88)]
  const buttons = fabrics[1]
  for (let panel = 0; panel < PANELS; panel++) {
    // The 2 is the middle one of five panels and 0.396 is 1.98 / 5; both must change along with
    // PANELS.
    const x = (panel - 2) * 0.396
    addRoundedBox(root, [1.98 / PANELS - 0.028, 0.76, 0.08], [3, 0.034], fabrics[panel % 2], [
      x,
      0.75,
      -1.177,
    ])
    for (const y of [0.97, 0.57]) {
      // Flattened, the button still stands about 0.008 out of the panel, whose front is at -1.137.
      addSceneMesh(root, new SphereGeometry(0.018, 14, 10), buttons, [x, y, -1.141]).scale.z = 0.65
    }
  }
}
