/**
 * Reads colours written as #RRGGBB, compares them, judges their brightness, and converts them to
 * hue, saturation and value and back. Functions that take an unknown value normalize it first and
 * answer null or false when it is no such colour. The way back from `Hsv` bends its numbers into
 * range instead, so it yields a colour even for NaN.
 */
export interface Hsv {
  /** 0 to 360. */
  h: number
  /** 0 to 1, as is `v`. */
  s: number
  v: number
}

const HEX = /^#[\dA-F]{6}$/
/** Brighter than this, a light mark would be lost. */
const LIGHT = 186

/** The colour as #RRGGBB in capitals, or null. */
export function normalizeColorHex(value: unknown): string | null {
  const hex = typeof value === 'string' ? value.trim().toUpperCase() : ''
  return HEX.test(hex) ? hex : null
}

const channelsOf = (hex: string): [number, number, number] =>
  [1, 3, 5].map((at) => parseInt(hex.slice(at, at + 2), 16)) as [number, number, number]

export function hexColorsDiffer(a: unknown, b: unknown): boolean {
  const [first, second] = [normalizeColorHex(a), normalizeColorHex(b)]
  // False may also mean that one of the two can't be read, not that they are equal.
  return first !== null && second !== null && first !== second
}

export function isLightHexColor(value: unknown): boolean {
  const hex = normalizeColorHex(value)
  if (!hex) return false
  const [red, green, blue] = channelsOf(hex)
  // #FEE500 gives about 210 and is light; #8B5CF6 gives about 124 and is not.
  return 0.299 * red + 0.587 * green + 0.114 * blue > LIGHT
}

export function hexToHsv(value: unknown): Hsv | null {
  const hex = normalizeColorHex(value)
  if (!hex) return null
  const [r, g, b] = channelsOf(hex).map((channel) => channel / 255) as [number, number, number]
  const v = Math.max(r, g, b)
  const d = v - Math.min(r, g, b)
  // Grey has no hue, and the check for it avoids dividing by zero. For #FF0080 the sector is about
  // -0.5, or -30 degrees, which the next line turns into 330.
  const sector = d === 0 ? 0 : v === r ? (g - b) / d : v === g ? (b - r) / d + 2 : (r - g) / d + 4
  return { h: (sector * 60 + 360) % 360, s: v === 0 ? 0 : d / v, v }
}

const fraction = (value: number): number => (Number.isFinite(value) ? Math.min(1, Math.max(0, value)) : 0)

export function hsvToHex({ h, s, v }: Hsv): string {
  // 360 becomes 0 and -30 becomes 330, so the index into `sectors` stays between 0 and 5.
  const hue = Number.isFinite(h) ? ((h % 360) + 360) % 360 : 0
  const value = fraction(v)
  const c = value * fraction(s)
  const x = c * (1 - Math.abs(((hue / 60) % 2) - 1))
  const sectors = [
    [c, x, 0],
    [x, c, 0],
    [0, c, x],
    [0, x, c],
    [x, 0, c],
    [c, 0, x],
  ]
  const channels = sectors[Math.floor(hue / 60)]!.map((each) => Math.round((each + value - c) * 255))
  return `#${channels.map((channel) => channel.toString(16).padStart(2, '0')).join('')}`.toUpperCase()
}
