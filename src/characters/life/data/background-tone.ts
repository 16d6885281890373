import type { WidgetTextTone } from './widget-background'

const EDGE = 64
const BRIGHT = 0.54

/** Where a widget's words stand on its picture, when that is drawn 64 pixels wide and high. */
export interface ToneWindow {
  x: number
  y: number
  width: number
  height: number
}

export const ANNIVERSARY_TONE_WINDOW: ToneWindow = { x: 14, y: 15, width: 35, height: 33 }
export const CHARACTER_TONE_WINDOW: ToneWindow = { x: 14, y: 12, width: 36, height: 34 }

/** The tone in which words stay readable on the picture. */
export async function measureBackgroundTextTone(file: Blob, words: ToneWindow): Promise<WidgetTextTone> {
  const picture = await createImageBitmap(file)
  try {
    return (brightnessBehind(picture, words) ?? 1) > BRIGHT ? 'dark' : 'light'
  } finally {
    picture.close()
  }
}

/** Reads the words' window from a small copy of the picture; null where nothing can be drawn. */
export function brightnessBehind(picture: CanvasImageSource, words: ToneWindow): number | null {
  const canvas = document.createElement('canvas')
  canvas.width = canvas.height = EDGE
  const drawing = canvas.getContext('2d', { willReadFrequently: true })
  if (!drawing) return null
  drawing.drawImage(picture, 0, 0, EDGE, EDGE)
  return brightnessOf(drawing.getImageData(words.x, words.y, words.width, words.height).data)
}

/** From 0 (black) to 1 (white), over every fourth pixel. */
function brightnessOf(pixels: Uint8ClampedArray): number {
  let brightness = 0
  let count = 0
  for (let at = 0; at < pixels.length; at += 16, count++) {
    brightness += (0.2126 * pixels[at]! + 0.7152 * pixels[at + 1]! + 0.0722 * pixels[at + 2]!) / 255
  }
  return brightness / count
}

export interface WidgetToneChoice {
  hasCustomBackground: boolean
  storedTone: WidgetTextTone
  iconFamily?: string
  warmNight?: boolean
}

/** On its own picture a widget's words take the measured tone; else only the letter look at night is light. */
export function chooseWidgetTextTone(choice: WidgetToneChoice): WidgetTextTone {
  if (choice.hasCustomBackground) return choice.storedTone === 'light' ? 'light' : 'dark'
  const root = document.documentElement
  const family = choice.iconFamily ?? root.getAttribute('data-cw-icon-family')
  const isNight = choice.warmNight ?? root.getAttribute('data-color-scheme') === 'dark'
  return family === 'letter' && isNight ? 'light' : 'dark'
}
