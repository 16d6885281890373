/*
 * Paints one frame of the heart in a fixed 92 by 88 coordinate space, which the transform scales
 * to device pixels. The layers go on in order: glass with its shadow, liquid, a highlight, and a
 * glow near the end, with all but the glass clipped to the outline. Progress is expected between 0
 * and 1 and sets the level, wave and pulse. The context's drawing state is saved and restored
 * around the layers, so frames don't affect each other.
 */
import { HEART_COLORS, type ProactivePalette } from './heart-palettes'

export const HEART_WIDTH = 92
export const HEART_HEIGHT = 88
const OUTLINE =
  'M48 75 C44 76 40 72 34 67 C22 58 11 48 9 36 C7 25 13 16 23 14 C34 11 43 15 47 23 C52 15 60 12 68 14 C80 15 86 24 84 36 C83 47 74 57 63 66 C56 71 52 74 48 75 Z'
/**
 * The surface runs from y = 78, just below the tip of the outline, to 78 - 69 = 9, just above its
 * top. Half progress puts it at 43.5.
 */
const EMPTY_Y = 78
const DEPTH = 69
/** From here on the liquid begins to glow. */
const GLOW_FROM = 0.74

export interface HeartLook {
  progress: number
  palette: ProactivePalette
  isDark: boolean
  isStill: boolean
  pixelRatio: number
}

type Stop = readonly [offset: number, color: string]

function fillWith(context: CanvasRenderingContext2D, gradient: CanvasGradient, stops: readonly Stop[]): void {
  for (const [offset, color] of stops) gradient.addColorStop(offset, color)
  context.fillStyle = gradient
}

/** A glass heart with liquid in it. */
export function drawHeart(context: CanvasRenderingContext2D, look: HeartLook): void {
  const { progress: p, palette, isDark, isStill, pixelRatio } = look
  const wave = isStill ? 0 : Math.sin(Math.PI * p) * 2.4
  // Zero at the start, the middle and the end, which gives two beats per filling. At p = 0.25 it
  // is about 0.011, so the heart grows by roughly one percent.
  const pulse = isStill ? 0 : Math.sin(2 * Math.PI * p) ** 2 * Math.sin(Math.PI * p) * 0.016
  const y = EMPTY_Y - DEPTH * p
  const { liquid, light } = HEART_COLORS[palette]

  // Replaces the transform instead of multiplying it, so repeated frames don't add up their
  // scaling.
  context.setTransform(pixelRatio, 0, 0, pixelRatio, 0, 0)
  context.clearRect(0, 0, HEART_WIDTH, HEART_HEIGHT)
  context.save()
  context.translate(HEART_WIDTH / 2, HEART_HEIGHT / 2)
  context.scale(1 + 0.65 * pulse, 1 + pulse)
  context.translate(-HEART_WIDTH / 2, -HEART_HEIGHT / 2)

  const outline = new Path2D(OUTLINE)
  const glass = isDark ? ['#c7c4c1', '#a9a39d', '#756b63'] : ['#fffffc', '#f8f6f3', '#e7e1db']
  fillWith(context, context.createLinearGradient(24, 12, 65, 78), [
    [0, glass[0]!],
    [0.44, glass[1]!],
    [1, glass[2]!],
  ])
  context.save()
  context.shadowColor = isDark ? 'rgba(0,0,0,.36)' : 'rgba(57,60,63,.13)'
  // Canvas shadows ignore the current transform, so blur and offset are scaled by hand. The inner
  // save and restore keep the shadow off the later layers.
  context.shadowBlur = 6 * pixelRatio
  context.shadowOffsetY = 2 * pixelRatio
  context.fill(outline)
  context.restore()
  // Comes after the glass, because the clip would cut off the shadow outside the outline.
  context.clip(outline)

  const surface = liquidSurface(y, wave, Math.sin(4 * p) * wave)
  // The gradient is 88 - y long, so this stop lies 8 units down, 5 below the surface. At half
  // progress it is 8 / 44.5, about 0.18; when empty it is 0.8, still within the 0 to 1 range that
  // addColorStop demands.
  const begin = 8 / (HEART_HEIGHT - y)
  fillWith(context, context.createLinearGradient(0, y - 3, 0, 85), [
    [0, 'rgba(255,255,255,0)'],
    [begin, liquid[0]],
    [begin + (1 - begin) * 0.53, liquid[1]],
    [1, liquid[2]],
  ])
  context.fill(surface)

  fillWith(context, context.createRadialGradient(29, 28, 1, 30, 31, 43), [
    [0, 'rgba(255,255,253,.79)'],
    [0.48, 'rgba(255,255,251,.39)'],
    [1, 'rgba(255,255,251,0)'],
  ])
  context.fillRect(0, 0, HEART_WIDTH, HEART_HEIGHT)

  if (p > GLOW_FROM) {
    // Fades in from zero: at p = 0.87 it is 0.13 / 0.26 = 0.5, or 0.38 in the dark look.
    context.globalAlpha = ((p - GLOW_FROM) / (1 - GLOW_FROM)) * (isDark ? 0.76 : 1)
    fillWith(context, context.createLinearGradient(23, 18, 67, 75), [
      [0, light[0]],
      [0.46, light[1]],
      [1, light[2]],
    ])
    context.fill(surface)
  }
  context.restore()
}

function liquidSurface(y: number, wave: number, shift: number): Path2D {
  const path = new Path2D()
  path.moveTo(0, y + shift)
  path.bezierCurveTo(30, y - wave - shift, 61, y + wave, HEART_WIDTH, y - shift)
  path.lineTo(HEART_WIDTH, HEART_HEIGHT)
  path.lineTo(0, HEART_HEIGHT)
  path.closePath()
  return path
}
