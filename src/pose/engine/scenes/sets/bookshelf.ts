/*
 * Builds a bookshelf against the back and fills it with books of random size and colour. The fixed
 * seed gives the same books at each build, as long as the order of the draws stays: width, height,
 * cover. One more draw would change every book after it.
 */
import { bookMaterials } from '../pieces/books'
import { seededRandom } from '../pieces/seeded-random'
import type { SceneBuilder } from '../scene-environment'
import { sceneMaterial } from '../scene-materials'
import { addBox } from '../scene-mesh'

const BOARDS = [0.02, 0.36, 0.7, 1.04, 1.38, 1.7, 2.02]

export const buildBookshelf: SceneBuilder = (root) => {
  const wood = sceneMaterial(0x6b4a33, 0.85)
  addBox(root, [1.8, 2.04, 0.03], wood, [0, 1.02, -0.82])
  for (const side of [-1, 1]) addBox(root, [0.04, 2.04, 0.32], wood, [0.9 * side, 1.02, -0.66])
  for (const y of BOARDS) addBox(root, [1.8, 0.03, 0.32], wood, [0, y, -0.66])

  const random = seededRandom(7)
  const covers = bookMaterials()
  // The topmost board carries no books. Below it the narrowest gap is 0.29, and a book stays under
  // that height.
  for (const board of BOARDS.slice(0, -1)) {
    for (let x = -0.86; x < 0.82;) {
      const width = 0.035 + 0.03 * random()
      const height = 0.2 + 0.09 * random()
      const cover = covers[Math.floor(covers.length * random())]
      addBox(root, [width, height, 0.2496], cover, [x + width / 2, board + 0.015 + height / 2, -0.676])
      x += width + 0.004
    }
  }
}
