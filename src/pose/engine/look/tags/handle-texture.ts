/*
 * Paints the round picture of a joint handle: a hand for `move`, a curved arrow for `turn`, a
 * ringed dot for `limb`. Each starts from a ringed disc and adds its sign on top. The coordinates
 * are written for a 96-pixel square with its middle at 48, so `SIZE` can't change alone.
 */
import type { CanvasTexture } from 'three'
import { createDrawing, drawnTexture } from './drawing'

export type HandleKind = 'move' | 'turn' | 'limb'

const SIZE = 96
const CREAM = 'rgba(255, 254, 250, 0.98)'

/** The picture on a joint handle. */
export function createHandleTexture(kind: HandleKind = 'limb'): CanvasTexture {
  const drawing = createDrawing(SIZE, SIZE)
  if (kind === 'move') drawHand(drawing.context)
  else if (kind === 'turn') drawTurn(drawing.context)
  else drawJoint(drawing.context)
  return drawnTexture(drawing)
}

function disc(
  context: CanvasRenderingContext2D,
  radius: number,
  fill: string,
  x = SIZE / 2,
  y = SIZE / 2,
): void {
  context.beginPath()
  context.arc(x, y, radius, 0, 2 * Math.PI)
  context.fillStyle = fill
  context.fill()
}

function ringedDisc(
  context: CanvasRenderingContext2D,
  radius: number,
  fill: string,
  width: number,
  ring: string,
): void {
  disc(context, radius, fill)
  context.lineWidth = width
  context.strokeStyle = ring
  // Filling leaves the path in place, so this strokes the circle that `disc` has just made.
  context.stroke()
}

function drawHand(context: CanvasRenderingContext2D): void {
  ringedDisc(context, 39, 'rgba(46, 40, 35, 0.74)', 4, 'rgba(255, 253, 248, 0.78)')
  // Palm, four fingers and thumb share one path and one fill, so their overlaps don't show through
  // the slightly clear colour.
  context.beginPath()
  roundedRectangle(context, 31, 43, 34, 31, 12)
  ;[30, 38, 46, 54].forEach((x, finger) => {
    // The fingers lie 1.5, 0.5, 0.5 and 1.5 from the middle, so their tops stand at 28, 26, 26 and
    // 28.
    roundedRectangle(context, x, 25 + 2 * Math.abs(finger - 1.5), 6, 31, 3)
  })
  roundedRectangle(context, 24, 47, 10, 19, 5)
  context.fillStyle = 'rgba(255, 253, 248, 0.98)'
  context.fill()
}

/** Older web views lack `roundRect`. */
function roundedRectangle(
  context: CanvasRenderingContext2D,
  x: number,
  y: number,
  width: number,
  height: number,
  radius: number,
): void {
  // Adds to the current path without beginning one, which is what lets the hand be a single shape.
  context.moveTo(x + radius, y)
  context.arcTo(x + width, y, x + width, y + height, radius)
  context.arcTo(x + width, y + height, x, y + height, radius)
  context.arcTo(x, y + height, x, y, radius)
  context.arcTo(x, y, x + width, y, radius)
  context.closePath()
}

function drawTurn(context: CanvasRenderingContext2D): void {
  ringedDisc(context, 38, 'rgba(46, 40, 35, 0.66)', 3, 'rgba(255, 253, 248, 0.76)')
  context.beginPath()
  // Runs clockwise through 1.73π and ends near (51, 27), where the arrowhead sits in the gap.
  context.arc(48, 49, 22, -0.18 * Math.PI, 1.55 * Math.PI)
  context.lineWidth = 7
  context.lineCap = 'round'
  context.strokeStyle = CREAM
  context.stroke()
  context.beginPath()
  context.moveTo(58, 17)
  context.lineTo(75, 27)
  context.lineTo(56, 34)
  context.closePath()
  context.fillStyle = CREAM
  context.fill()
}

function drawJoint(context: CanvasRenderingContext2D): void {
  ringedDisc(context, 30, 'rgba(255, 253, 248, 0.2)', 7, 'rgba(48, 39, 34, 0.52)')
  disc(context, 12, CREAM)
  disc(context, 4, 'rgba(255, 255, 255, 0.76)', 44, 43)
}
