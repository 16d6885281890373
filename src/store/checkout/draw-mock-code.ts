/**
 * Paints a 220 by 220 picture: a white ground, three corner marks, then black cells picked by a
 * generator that is seeded from the order number, so the same number gives the same picture again.
 */
const CELLS = 29
const SIZE = 220
const MARKS = [
  [0, 0],
  [22, 0],
  [0, 22],
] as const

type Canvas = Pick<CanvasRenderingContext2D, 'fillStyle' | 'fillRect'>

/** Looks like a code to scan and says nothing; each order number has its own picture. */
export function drawMockCode(canvas: Canvas, orderNo: string): void {
  const cell = SIZE / CELLS
  let seed = 0
  for (const character of (orderNo || 'mock').split(''))
    seed = (seed * 31 + character.charCodeAt(0)) % 2 ** 32
  const draw = () => {
    seed = (Math.imul(seed, 1_664_525) + 1_013_904_223) >>> 0
    return seed / 2 ** 32
  }

  canvas.fillStyle = '#fff'
  canvas.fillRect(0, 0, SIZE, SIZE)
  for (const [column, row] of MARKS) {
    for (const [inset, colour] of [
      [0, '#000'],
      [1, '#fff'],
      [2, '#000'],
    ] as const) {
      // Insets 0, 1 and 2 give edges of 7, 5 and 3 cells.
      const edge = (7 - 2 * inset) * cell
      canvas.fillStyle = colour
      canvas.fillRect((column + inset) * cell, (row + inset) * cell, edge, edge)
    }
  }
  canvas.fillStyle = '#000'
  for (let row = 0; row < CELLS; row += 1) {
    for (let column = 0; column < CELLS; column += 1) {
      // The marks are 7 cells wide; the eighth row and column stay white around them.
      const isMark = (row < 8 && (column < 8 || column >= 21)) || (row >= 21 && column < 8)
      // A cell is about 7.59 wide, so squares of 8 overlap and leave no seams.
      if (!isMark && draw() > 0.45) canvas.fillRect(column * cell, row * cell, 8, 8)
    }
  }
}
