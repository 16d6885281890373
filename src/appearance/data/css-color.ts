/**
 * Reads colours from CSS text, mixes and measures them, and writes them back as `rgba(...)`.
 * Channels run from 0 to 255 and may be fractions until they are written. Alpha is accepted when
 * reading but not kept, so a caller has to supply it again for writing.
 */
export interface RgbColor {
  r: number
  g: number
  b: number
}

export const WHITE: RgbColor = { r: 255, g: 255, b: 255 }
export const BLACK: RgbColor = { r: 0, g: 0, b: 0 }

/**
 * Takes three, six or eight digits, but not four; the last two of eight are the alpha.
 */
const HEX = /^#([0-9a-f]{3}|[0-9a-f]{6}(?:[0-9a-f]{2})?)$/i
const NUMBER = '([\\d.]+)'
const GAP = '(?:\\s*,\\s*|\\s+)'
const RGB = new RegExp(
  `^rgba?\\(\\s*${NUMBER}${GAP}${NUMBER}${GAP}${NUMBER}(?:\\s*[,/]\\s*[\\d.]+%?)?\\s*\\)$`,
  'i',
)

/** Reads a hex or rgb colour; names and other notations give null. */
export function parseCssColor(text: string | null | undefined): RgbColor | null {
  const value = (text ?? '').trim()
  const hex = HEX.exec(value)?.[1]
  if (hex) {
    // Short notation doubles each digit: #fc0 becomes ff, cc, 00 and so 255, 204, 0.
    const pairs = hex.length === 3 ? [...hex].map((digit) => digit + digit) : hex.match(/../g)
    const [r = 0, g = 0, b = 0] = (pairs ?? []).map((pair) => parseInt(pair, 16))
    return { r, g, b }
  }
  const channels = RGB.exec(value)?.slice(1, 4).map(Number)
  // Also catches text that didn't match and numbers such as 1.2.3, which the pattern lets through
  // but which become NaN.
  if (!channels?.every((channel) => channel >= 0 && channel <= 255)) return null
  const [r = 0, g = 0, b = 0] = channels
  return { r, g, b }
}

export function rgbaCss({ r, g, b }: RgbColor, alpha: number): string {
  // NaN is not above 0, so it gives a fully transparent colour instead of broken CSS.
  const opacity = alpha > 0 ? Math.min(alpha, 1) : 0
  return `rgba(${Math.round(r)}, ${Math.round(g)}, ${Math.round(b)}, ${Number(opacity.toFixed(2))})`
}

export function mixColors(from: RgbColor, to: RgbColor, amount: number): RgbColor {
  const share = Math.min(Math.max(amount, 0), 1)
  const mix = (a: number, b: number) => a + (b - a) * share
  return { r: mix(from.r, to.r), g: mix(from.g, to.g), b: mix(from.b, to.b) }
}

/** From 0 (black) to 1 (white), without gamma correction. */
export function relativeLuminance({ r, g, b }: RgbColor): number {
  return (0.2126 * r + 0.7152 * g + 0.0722 * b) / 255
}

/** A colour that is nearly grey becomes exactly grey; any other stays. */
export function dropFaintHue(color: RgbColor, leastSaturation: number): RgbColor {
  const high = Math.max(color.r, color.g, color.b) / 255
  const low = Math.min(color.r, color.g, color.b) / 255
  const lightness = (high + low) / 2
  // The formula is HSL saturation; equal channels are handled apart because black and white would
  // divide by zero. Pale colours score high: 250, 245, 240 gives 0.5.
  const saturation = high === low ? 0 : (high - low) / (1 - Math.abs(2 * lightness - 1))
  if (saturation >= leastSaturation) return color
  return { r: lightness * 255, g: lightness * 255, b: lightness * 255 }
}
