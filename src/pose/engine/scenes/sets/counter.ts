/*
 * Furnishes a work corner in front of a wall at -z: window, bookcase, rug, and a desk with two
 * places. Chairs and laptops share their x and both look towards +z, so each chair faces its own
 * screen. Things on the desk are placed at DESK_TOP, while addDesk has its own heights; the two
 * must be changed together. Nothing moves, so no update is returned.
 */
import type { Object3D } from 'three'
import { bookMaterials } from '../pieces/books'
import { addWoodenChair } from '../pieces/chairs'
import { addDeskLamp, addMug, addPottedPlant } from '../pieces/desk-things'
import { addLaptop } from '../pieces/laptop'
import { seededRandom } from '../pieces/seeded-random'
import type { SceneBuilder } from '../scene-environment'
import { sceneMaterial } from '../scene-materials'
import { addBox, addCylinder, castNoShadow } from '../scene-mesh'

const SIDES = [-1, 1] as const
const DESK_TOP = 0.76

/** A corner to work in: the desk's top lies at 0.76, the chairs' seats at 0.45. */
export const buildCounter: SceneBuilder = (root) => {
  addBox(root, [3.4, 2.3, 0.05], sceneMaterial(0xe7dccb, 0.92), [0, 1.15, -1.05])
  addBox(root, [3.4, 0.08, 0.06], sceneMaterial(0xd4c4ae, 0.8), [0, 0.04, -1.02])
  addWindow(root)
  addBookcase(root)
  castNoShadow(addBox(root, [2.2, 0.012, 1.7], sceneMaterial(0x9a634e, 0.95), [0, 0.006, 0.15]))
  // Its top lies at 0.0145, above the larger rug's 0.012, so the inner colour shows without
  // flicker.
  castNoShadow(addBox(root, [2, 0.013, 1.52], sceneMaterial(0xb57a62, 0.95), [0, 0.008, 0.15]))
  addDesk(root)
  for (const side of SIDES) {
    addWoodenChair(root, { x: 0.3 * side, z: -0.06, seat: 0.45 })
    addLaptop(root, [0.3 * side, DESK_TOP, 0.5])
  }
  addDeskLamp(root, [0.02, DESK_TOP, 0.7])
  addMug(root, [-0.58, DESK_TOP, 0.34])
  addPottedPlant(root, [-1.15, 0, 0.25], 1.05)
  addPottedPlant(root, [0.82, DESK_TOP, 0.68], 0.42)
}

function addWindow(root: Object3D): void {
  const frame = sceneMaterial(0xf4eee4, 0.7)
  const glass = sceneMaterial(0xcde4f4, 0.25, {
    metalness: 0.15,
    emissive: 0xb8d8f0,
    emissiveIntensity: 0.28,
    transparent: true,
    opacity: 0.92,
  })
  addBox(root, [0.84, 1.05, 0.04], frame, [-0.95, 1.35, -1.02])
  // The frame is a solid box that ends at -1, so the glass comes 0.002 further forward to be seen;
  // the bars stand out more.
  castNoShadow(addBox(root, [0.74, 0.95, 0.02], glass, [-0.95, 1.35, -1.008]))
  addBox(root, [0.04, 0.95, 0.03], frame, [-0.95, 1.35, -1])
  addBox(root, [0.74, 0.04, 0.03], frame, [-0.95, 1.35, -1])
  addBox(root, [0.88, 0.04, 0.1], frame, [-0.95, 0.8, -0.98])
}

/** Open at the front, so that the books show. */
function addBookcase(root: Object3D): void {
  const wood = sceneMaterial(0x6b4a32, 0.68)
  const shelf = sceneMaterial(0x8a6244, 0.62)
  for (const side of SIDES) {
    // The sides stand at 0.6 and 1.3, top and bottom at 1.53 and 0.43, all counted from the middle
    // at 0.95 and 0.98.
    addBox(root, [0.02, 1.12, 0.24], wood, [0.95 + 0.35 * side, 0.98, -0.88])
    addBox(root, [0.72, 0.02, 0.24], wood, [0.95, 0.98 + 0.55 * side, -0.88])
  }
  addBox(root, [0.68, 1.08, 0.04], sceneMaterial(0xe7dccb, 0.92), [0.95, 0.98, -0.98])
  for (const y of [0.48, 0.82, 1.16, 1.5]) addBox(root, [0.68, 0.025, 0.22], shelf, [0.95, y, -0.88])

  const random = seededRandom(11)
  const covers = bookMaterials()
  ;[0.5, 0.84, 1.18].forEach((level, row) => {
    // A book takes less than 0.066 with its gap, so nine starting at 0.65 end before 1.244, short
    // of the right side's inner face at 1.29.
    for (let book = 0, x = 0.65; book < 9 && x <= 1.25; book++) {
      const width = 0.038 + 0.022 * random()
      const height = 0.16 + 0.12 * random()
      // Each row starts three covers further on: at 0, 3 and 6 of the seven. The colour takes no
      // random number, so the sizes don't depend on it.
      const cover = covers[(3 * row + book) % covers.length]
      addBox(root, [width, height, 0.16], cover, [x + width / 2, level + height / 2, -0.87])
      x += width + 0.006
    }
  })
}

function addDesk(root: Object3D): void {
  const frame = sceneMaterial(0x8a6244, 0.62)
  const wood = sceneMaterial(0x6b4a32, 0.68)
  // Its upper face is at 0.7605, half a millimetre above DESK_TOP, so things set there sink in
  // slightly and show no gap.
  addBox(root, [1.85, 0.045, 0.62], sceneMaterial(0xb08962, 0.58), [0, 0.738, 0.54])
  for (const z of [0.28, 0.8]) addBox(root, [1.78, 0.05, 0.04], frame, [0, 0.69, z])
  addBox(root, [0.42, 0.07, 0.02], wood, [0, 0.67, 0.25])
  // A cylinder stands along y; the quarter turn points this one along z, so that it sticks out of
  // the panel's front at 0.24.
  addCylinder(
    root,
    [0.01, 0.01, 0.02],
    sceneMaterial(0xc4a46a, 0.38, { metalness: 0.55 }),
    [0, 0.67, 0.232],
    {
      rotation: [Math.PI / 2, 0, 0],
    },
  )
  for (const side of SIDES) {
    addBox(root, [0.04, 0.05, 0.5], frame, [0.88 * side, 0.69, 0.54])
    // The legs reach 0.67, just into the rails, which begin at 0.665.
    for (const z of [0.3, 0.78]) addCylinder(root, [0.024, 0.032, 0.67], wood, [0.84 * side, 0.335, z])
  }
}
