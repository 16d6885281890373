/*
 * Chooses the tag's colours and paints its name and height. The layout is worked out in units of
 * 640 by 150, and a scale maps these to the canvas's real pixels, so the same numbers serve every
 * resolution. A drawing clears the canvas, measures the sections that are shown, centres them as
 * one block and writes them from left to right.
 */
import type { StageTheme } from '../stage-theme'

export const TAG_WIDTH = 640
export const TAG_HEIGHT = 150

interface TagStyle {
  readonly shadow: string
  readonly blur: number
  readonly offsetY: number
  readonly outline: string
  readonly outlineWidth: number
  readonly fill: string
}

const NIGHT: TagStyle = {
  shadow: 'rgba(16, 12, 40, 0.85)',
  blur: 16,
  offsetY: 1,
  outline: 'rgba(16, 12, 40, 0.72)',
  outlineWidth: 7,
  fill: '#FFF8E7',
}
const DAY: TagStyle = {
  shadow: 'rgba(255, 255, 255, 0.95)',
  blur: 16,
  offsetY: 0,
  outline: 'rgba(255, 255, 255, 0.92)',
  outlineWidth: 7,
  fill: '#191919',
}
const UNDER_PARASOL: TagStyle = {
  shadow: 'rgba(255, 248, 231, 0.95)',
  blur: 6,
  offsetY: 0,
  outline: 'rgba(255, 248, 231, 0.98)',
  outlineWidth: 9,
  fill: '#191919',
}
const STUDIO: TagStyle = {
  shadow: 'rgba(35, 28, 24, 0.72)',
  blur: 10,
  offsetY: 3,
  outline: 'rgba(48, 39, 34, 0.9)',
  outlineWidth: 5,
  fill: '#fffdf9',
}

/**
 * The order of the questions counts: night comes before the parasol, and a theme other than dezaz
 * ignores both. The results are shared constants, so callers must not change them.
 */
export function tagStyle(theme: StageTheme, isNight: boolean, isUnderParasol: boolean): TagStyle {
  if (theme !== 'dezaz') return STUDIO
  if (isNight) return NIGHT
  return isUnderParasol ? UNDER_PARASOL : DAY
}

const NAME_FONT = '700 70px "PingFang SC", "Hiragino Sans GB", sans-serif'
const DIGIT_FONT = '600 78px "SFMono-Regular", Menlo, monospace'
const UNIT_FONT = '700 61px "Helvetica Neue", "PingFang SC", sans-serif'
const SECTION_GAP = 16
const UNIT_GAP = 8
const MIDDLE = TAG_HEIGHT / 2

export interface TagContent {
  /** None when the section is hidden. */
  readonly name: string | null
  /** The numbers to show and where each stands above or below the middle; none when hidden. */
  readonly digits: readonly { readonly text: string; readonly offset: number }[] | null
}

/** Paints name and height, centred together. */
export function drawHeightTag(
  context: CanvasRenderingContext2D,
  { name, digits }: TagContent,
  style: TagStyle,
): void {
  const { canvas } = context
  const scale = canvas.width / TAG_WIDTH
  // Drops any transform left over, so the clear below covers the whole canvas in real pixels.
  context.setTransform(1, 0, 0, 1, 0, 0)
  context.clearRect(0, 0, canvas.width, canvas.height)
  // Comes after the clear, so hiding both sections leaves an empty tag and not the last drawing.
  if (name === null && digits === null) return

  context.save()
  context.scale(scale, canvas.height / TAG_HEIGHT)
  context.beginPath()
  context.rect(0, 0, TAG_WIDTH, TAG_HEIGHT)
  context.clip()
  context.textBaseline = 'middle'
  context.lineJoin = 'round'
  context.lineWidth = style.outlineWidth
  context.strokeStyle = style.outline
  context.fillStyle = style.fill

  const measure = (text: string, font: string): number => {
    context.font = font
    return context.measureText(text).width
  }
  const write = (text: string, font: string, align: CanvasTextAlign, x: number, y: number): void => {
    context.font = font
    context.textAlign = align
    context.shadowColor = style.shadow
    // A canvas doesn't scale shadows with the rest.
    context.shadowBlur = style.blur * scale
    context.shadowOffsetY = style.offsetY * scale
    context.strokeText(text, x, y)
    // The outline has cast the shadow already; a second one from the fill would darken or blur the
    // outline.
    context.shadowColor = 'transparent'
    context.fillText(text, x, y)
  }

  const nameWidth = name === null ? 0 : measure(name, NAME_FONT)
  // Room for three digits is kept whatever the number, so name and unit stand still while the
  // digits roll.
  const digitWidth = measure('000', DIGIT_FONT)
  const heightWidth = digits === null ? 0 : digitWidth + UNIT_GAP + measure('cm', UNIT_FONT)
  const gap = name !== null && digits !== null ? SECTION_GAP : 0
  // With a name 140 wide and a height 220 wide, the gap of 16 makes 376. The block then starts at
  // 132 and the height at 132 + 156 = 288.
  let x = (TAG_WIDTH - nameWidth - gap - heightWidth) / 2
  if (name !== null) write(name, NAME_FONT, 'left', x, MIDDLE)
  x += nameWidth + gap
  if (digits !== null) {
    // During a roll there are two numbers, both centred on the same x and set apart only by their
    // offsets.
    for (const { text, offset } of digits)
      write(text, DIGIT_FONT, 'center', x + digitWidth / 2, MIDDLE + offset)
    write('cm', UNIT_FONT, 'left', x + digitWidth + UNIT_GAP, MIDDLE + 8)
  }
  context.restore()
}
