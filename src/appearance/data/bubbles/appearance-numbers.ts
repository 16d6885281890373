/**
 * Turns loosely typed settings into numbers within fixed ranges, and opacity back into text. Pixel
 * sizes go through wholePx, which reads, rounds and clamps them. The least opacity and the
 * greatest transparency add up to 1, so changing one means changing the other.
 */
export const MIN_FILL_OPACITY = 0.45
export const MAX_BUBBLE_TRANSPARENCY = 0.55

const MAX_AVATAR_RADIUS = 30

const clamp = (value: number, least: number, most: number) => Math.min(most, Math.max(least, value))
/**
 * The small addition lifts halves that floating point leaves just short: 1.005 * 100 is
 * 100.49999999999999, yet this gives 1.01.
 */
const round2 = (value: number) => Math.round(value * 100 + 1e-9) / 100

/** The number of a px text; nothing counts as 0. */
export function pxNumber(value: unknown): number {
  return Number(String(value ?? '').replace(/px\s*$/i, ''))
}

/**
 * The fallback replaces only text that is no number, and it is clamped too. With a range of 4 to
 * 22, '18.6px' gives 19 and '90px' gives 22.
 */
function wholePx(value: unknown, fallback: number, least: number, most: number): number {
  const px = pxNumber(value)
  return clamp(Math.round(Number.isNaN(px) ? fallback : px), least, most)
}

export function parseBubbleRadiusPx(value: unknown, fallback = 18): number {
  return wholePx(value, fallback, 4, 22)
}

export function parseBubblePaddingPx(value: unknown, fallback = 10): number {
  return wholePx(value, fallback, 6, 16)
}

export function parseAvatarSizePx(value: unknown, fallback = 40): number {
  return wholePx(value, fallback, 28, 60)
}

/** The largest radius means a circle, as does a radius in percent. */
export function parseAvatarRadiusPx(value: unknown, fallback = MAX_AVATAR_RADIUS): number {
  const isCircle = String(value ?? '').trim() === '50%'
  return isCircle ? MAX_AVATAR_RADIUS : wholePx(value, fallback, 0, MAX_AVATAR_RADIUS)
}

export function avatarRadiusPx(radius: number): string {
  return `${parseAvatarRadiusPx(radius)}px`
}

export function parseMomentRingSize(value: unknown, fallback = 2): number {
  return wholePx(value, fallback, 0, 12)
}

export function parseFillOpacity(value: unknown, fallback = 1): number {
  const text = String(value ?? '').trim()
  // Number('') is 0, which would be clamped to 0.45, so blank text is made NaN to reach the
  // fallback.
  const opacity = text ? Number(text) : NaN
  return clamp(round2(Number.isNaN(opacity) ? fallback : opacity), MIN_FILL_OPACITY, 1)
}

export function formatFillOpacity(opacity: number): string {
  const parsed = parseFillOpacity(opacity)
  // Two decimals except for full opacity: 0.6 becomes '0.60'.
  return parsed === 1 ? '1' : parsed.toFixed(2)
}

const transparencyOf = (transparency: number) => clamp(round2(transparency), 0, MAX_BUBBLE_TRANSPARENCY)

export function opacityToTransparencyPercent(opacity: unknown): number {
  return Math.round(transparencyOf(1 - parseFillOpacity(opacity)) * 100)
}

export function transparencyPercentToOpacity(percent: unknown): number {
  const transparency = Number(percent) / 100
  // 70 percent is held at 0.55 and gives 0.45; what is no number gives full opacity.
  return Number.isNaN(transparency) ? 1 : parseFillOpacity(1 - transparencyOf(transparency))
}

export function parseBooleanFlag(value: unknown, otherwise = true): boolean {
  const text = flagText(value)
  // Only the two words decide; blank or other text gives `otherwise`.
  return text === 'true' || (text !== 'false' && otherwise)
}

export function isTrueFlag(value: unknown): boolean {
  return flagText(value) === 'true'
}

const flagText = (value: unknown) =>
  String(value ?? '')
    .trim()
    .toLowerCase()
