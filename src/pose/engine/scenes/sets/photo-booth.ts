/*
 * Builds a photo booth with its back wall at -z and its curtains at the +z end, and fills it with
 * a rug, hearts, bulbs, a bench and the camera kiosk. Depths along z are layered by hand: the
 * wall's face lies at -0.585, then come hearts, trim and bulbs, each centred a little further
 * forward. A part moved back by only a few hundredths can vanish into the wall.
 */
import { type Object3D, SphereGeometry } from 'three'
import type { Triple } from '../../geometry/triple'
import { heartGeometry } from '../pieces/heart-geometry'
import type { SceneBuilder } from '../scene-environment'
import { sceneMaterial } from '../scene-materials'
import { addBox, addCylinder, addSceneMesh, castNoShadow } from '../scene-mesh'
import { addKiosk } from './photo-booth/kiosk'

const SIDES = [-1, 1] as const
const LYING: Triple = [-Math.PI / 2, 0, 0]

/** Place on the back wall, and size. */
const HEARTS: readonly Triple[] = [
  [-0.62, 1.85, 0.07],
  [-0.22, 2.02, 0.055],
  [0.18, 1.88, 0.065],
  [0.58, 2, 0.05],
  [-0.48, 1.48, 0.05],
  [0.02, 1.55, 0.075],
  [0.46, 1.42, 0.055],
  [-0.66, 1.12, 0.06],
  [-0.18, 1.08, 0.05],
  [0.28, 1.18, 0.07],
  [0.64, 1.05, 0.05],
  [-0.52, 0.72, 0.055],
  [0.08, 0.68, 0.065],
  [0.5, 0.78, 0.05],
  [-0.28, 0.42, 0.05],
  [0.32, 0.4, 0.06],
]

const trim = () => sceneMaterial(0xe8d8c8, 0.8)
const brass = () =>
  sceneMaterial(0xe8d5a3, 0.55, { metalness: 0.35, emissive: 0x3a2e14, emissiveIntensity: 0.25 })

/** Walls, roof and curtains let the light in, or it would end across the couple's chests. */
export const buildPhotoBooth: SceneBuilder = (root) => {
  const rug = sceneMaterial(0xf7e4ea, 0.95)
  castNoShadow(addCylinder(root, [0.52, 0.52, 0.012], rug, [0, 0.007, 0.08], { segments: 36 }))
  const rugHeart = sceneMaterial(0xe8b0c0, 0.92)
  // LYING tips the upright heart onto the floor; its height of 0.016 is above the rug, which ends
  // at 0.013.
  castNoShadow(addSceneMesh(root, heartGeometry(0.12, 0.008), rugHeart, [0, 0.016, 0.1], LYING))
  addWalls(root)
  addHearts(root)
  addBulbs(root)
  addCurtains(root)
  addBench(root)
  addKiosk(root)
}

function addWalls(root: Object3D): void {
  const wall = sceneMaterial(0xf4efe8, 0.9)
  addBox(root, [1.86, 2.36, 0.07], sceneMaterial(0xf4cdd8, 0.95), [0, 1.18, -0.62])
  for (const y of [2.32, 0.08]) addBox(root, [1.86, 0.08, 0.05], trim(), [0, y, -0.57])
  for (const side of SIDES) {
    addBox(root, [0.08, 2.36, 0.05], trim(), [0.89 * side, 1.18, -0.57])
    castNoShadow(addBox(root, [0.07, 2.36, 1.78], wall, [0.93 * side, 1.18, 0.24]))
  }
  // As wide as the outer faces of both side walls: 2 * (0.93 + 0.035) = 1.93.
  castNoShadow(addBox(root, [1.93, 0.07, 1.78], wall, [0, 2.38, 0.24]))
}

function addHearts(root: Object3D): void {
  HEARTS.forEach(([x, y, size], index) => {
    // Every third heart takes the darker pink, at index 0, 3, 6 and so on: 6 of the 16.
    const pink = index % 3 === 0 ? sceneMaterial(0xd49aaa, 0.88) : sceneMaterial(0xe8b0c0, 0.92)
    castNoShadow(addSceneMesh(root, heartGeometry(size, 0.01), pink, [x, y, -0.575])).name = 'heart'
  })
}

function addBulbs(root: Object3D): void {
  // Nine even steps serve both directions. The top and bottom rows take all of them; the sides
  // drop the first and last, as those corners already have a bulb. That makes 18 + 14 = 32.
  const steps = Array.from({ length: 9 }, (_, step) => step / 8)
  const places = [
    ...steps.flatMap((t) => [2.28, 0.14].map((y) => [-0.86 + 1.72 * t, y] as const)),
    ...steps.slice(1, -1).flatMap((t) => SIDES.map((side) => [0.86 * side, 0.14 + 2.14 * t] as const)),
  ]
  const glass = sceneMaterial(0xfff1c8, 0.35, { emissive: 0xffe7a0, emissiveIntensity: 0.85 })
  for (const [x, y] of places) {
    castNoShadow(addSceneMesh(root, new SphereGeometry(0.032, 14, 10), glass, [x, y, -0.54])).name = 'bulb'
    // A cylinder stands along y, so a quarter turn about x points the socket out of the wall.
    addCylinder(root, [0.016, 0.02, 0.018], brass(), [x, y, -0.56], {
      segments: 12,
      rotation: [Math.PI / 2, 0, 0],
    })
  }
}

function addCurtains(root: Object3D): void {
  castNoShadow(
    addCylinder(root, [0.02, 0.02, 1.92], brass(), [0, 2.34, 1.05], { rotation: [0, 0, Math.PI / 2] }),
  )
  const pinks = [sceneMaterial(0xc48698, 0.86), sceneMaterial(0xd49aaa, 0.88)]
  for (const side of SIDES) {
    addSceneMesh(root, new SphereGeometry(0.035, 16, 12), brass(), [0.96 * side, 2.34, 1.05])
    for (let pleat = 0; pleat < 5; pleat++) {
      // Runs from 0 to 1 over the five pleats. Their centres move out from 0.78 to 0.98 in steps
      // of 0.05, less than a pleat's width of 0.1 or 0.125, so neighbours overlap without a gap.
      // The sine bows the middle one 0.04 forward, to z = 1.12.
      const t = pleat / 4
      const curtain = addBox(
        root,
        [0.1 + 0.025 * (pleat % 2), 2.12, 0.045],
        pinks[pleat % 2],
        [side * (0.78 + 0.2 * t), 1.22, 1.08 + 0.04 * Math.sin(Math.PI * t)],
        [0, 0.1 * side, side * (0.03 - 0.02 * t)],
      )
      castNoShadow(curtain)
    }
    castNoShadow(addBox(root, [0.42, 0.1, 0.1], pinks[0], [0.88 * side, 2.26, 1.08]))
  }
}

function addBench(root: Object3D): void {
  const wood = sceneMaterial(0xc9b49a, 0.75)
  addBox(root, [1.05, 0.07, 0.34], sceneMaterial(0xe9c3ce, 0.9), [0, 0.39, -0.38])
  addBox(root, [1.05, 0.05, 0.34], wood, [0, 0.33, -0.38])
  for (const sideX of SIDES) {
    for (const sideZ of SIDES) {
      // Ends at 0.32, a little inside the board that starts at 0.305, so no gap shows.
      addCylinder(root, [0.025, 0.025, 0.32], wood, [0.44 * sideX, 0.16, -0.38 + 0.11 * sideZ])
    }
  }
}
