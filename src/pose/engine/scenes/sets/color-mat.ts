/*
 * Lays a flat mat on the floor with 24 discs, six in each of four columns, one material to a
 * column.
 */
import type { SceneBuilder } from '../scene-environment'
import { sceneMaterial } from '../scene-materials'
import { addBox, addCylinder, castNoShadow } from '../scene-mesh'

const COLUMNS = [0xe0567f, 0xe58b2e, 0x3b98d6, 0x8a62c4]
const ROWS = 6

/** A play mat with four columns of discs. */
export const buildColorMat: SceneBuilder = (root) => {
  addBox(root, [1.5, 0.008, 2.1], sceneMaterial(0xf4efe7, 0.95), [0, 0.004, 0])
  COLUMNS.forEach((color, column) => {
    const material = sceneMaterial(color)
    for (let row = 0; row < ROWS; row++) {
      // Centred on the mat: columns run from -0.54 to 0.54, rows from -0.85 to 0.85. The discs
      // rest on its top at 0.008.
      const place = [-0.54 + 0.36 * column, 0.01, -0.85 + 0.34 * row] as const
      castNoShadow(addCylinder(root, [0.13, 0.13, 0.004], material, place, { segments: 28 }))
    }
  })
}
