/**
 * Lays out the city map in one coordinate system. Neighbouring grid lines bound the cells that
 * buildCity turns into parks or blocks, and the inner lines are also the straight streets, so
 * moving a line moves both. Curved streets, roundabouts and the river are fixed shapes that don't
 * follow the grid. Blocks and trees draw from one seeded sequence, so an added or reordered draw
 * changes what comes after it.
 */
export const WORLD = { left: -140, top: -140, right: 680, bottom: 540 }
export const GRID_X = [-140, -20, 80, 175, 300, 395, 500, 560, 680]
export const GRID_Y = [-140, -20, 70, 150, 240, 310, 390, 410, 540]

const SEED = 20261008
const PARK = '#dcebdc'
const FILLS = ['#e4e7eb', '#e1e4e9', '#e7e9ed']

interface Rect {
  x: number
  y: number
  w: number
  h: number
}
export interface CityBlock extends Rect {
  radius: number
  fill: string
}
export interface CityTree {
  x: number
  y: number
  radius: number
}

/** Numbers in 0..1 that are the same on every phone. */
export function seededNumbers(seed: number): () => number {
  let state = seed | 0
  return () => {
    state = (state + 1831565813) | 0
    let z = Math.imul(state ^ (state >>> 15), state | 1)
    z ^= z + Math.imul(z ^ (z >>> 7), z | 61)
    // The unsigned shift and the division by 2^32 keep the result at 0 or more and below 1.
    return ((z ^ (z >>> 14)) >>> 0) / 4294967296
  }
}

/** The blocks, parks and trees of the one city in which everybody lives. */
export function buildCity(): { blocks: CityBlock[]; trees: CityTree[] } {
  const next = seededNumbers(SEED)
  const blocks: CityBlock[] = []
  const trees: CityTree[] = []

  function addPark({ x, y, w, h }: Rect): void {
    blocks.push({ x, y, w, h, radius: 20, fill: PARK })
    for (let tree = 0; tree < 7; tree += 1) {
      // Keeps the tree's centre 10 units away from the park's edges.
      trees.push({ x: x + 10 + next() * (w - 20), y: y + 10 + next() * (h - 20), radius: 4 + next() * 3 })
    }
  }
  function addBlocks({ x, y, w, h }: Rect, depth: number): void {
    // A piece this small is dropped and leaves a gap.
    if (w < 30 || h < 26) return
    // A number is drawn just when depth and area allow a cut, so the order of these tests is part
    // of the sequence.
    if (depth < 2 && w * h > 3800 && next() < 0.8) {
      const isWide = w > h
      const cut = (isWide ? w : h) * (0.35 + next() * 0.3)
      // Cuts the longer side at 35 to 65 percent and leaves 6 units between the parts: a width of
      // 100 cut at 50 gives two pieces of 47.
      addBlocks(isWide ? { x, y, w: cut - 3, h } : { x, y, w, h: cut - 3 }, depth + 1)
      addBlocks(
        isWide ? { x: x + cut + 3, y, w: w - cut - 3, h } : { x, y: y + cut + 3, w, h: h - cut - 3 },
        depth + 1,
      )
      return
    }
    const radius = 6 + next() * 6
    blocks.push({ x, y, w, h, radius, fill: FILLS[Math.floor(next() * FILLS.length)]! })
  }

  for (let column = 0; column < GRID_X.length - 1; column += 1) {
    for (let row = 0; row < GRID_Y.length - 1; row += 1) {
      const x = GRID_X[column]! + 9
      const y = GRID_Y[row]! + 9
      // Nine units stay free on each side for the street: between 80 and 175 the cell starts at 89
      // and is 77 wide.
      const cell = { x, y, w: GRID_X[column + 1]! - x - 9, h: GRID_Y[row + 1]! - y - 9 }
      // A fixed pattern instead of a random draw: column 0, row 2 gives 6 and becomes a park.
      const kind = (7 * column + 3 * row) % 9
      if (kind === 2 || kind === 6) addPark(cell)
      else addBlocks(cell, 0)
    }
  }
  return { blocks, trees }
}

const street = (path: string, width: number) => ({ path, width })

export const STREETS = [
  ...GRID_X.slice(1, -1).map((x) => street(`M${x} ${WORLD.top}L${x} ${WORLD.bottom}`, x === 300 ? 9 : 6)),
  ...GRID_Y.slice(1, -1).map((y) => street(`M${WORLD.left} ${y}L${WORLD.right} ${y}`, y === 150 ? 9 : 6)),
  street('M-139 390 L-20 330 C 120 260, 300 150, 560 40 L680 -11', 9),
  street('M-24 -140 L60 -20 C 130 80, 210 150, 260 240 S 330 360, 420 410 L550 482', 6),
  street('M330 100 A 90 90 0 0 1 480 180', 6),
]
/**
 * Chosen by width, so widening a street to 9 makes it a main road too.
 */
export const MAIN_ROADS = STREETS.filter(({ width }) => width >= 9)
export const ROUNDABOUTS = [
  { x: 215, y: 205 },
  { x: 395, y: 118 },
  { x: 120, y: 300 },
]
export const RIVER =
  'M-138 425 L-30 380 C 90 330, 140 300, 230 320 S 380 360, 470 300 S 540 220, 580 230 L700 260'
