import { isDictionary, listOf, trimmedText } from '@/platform/read-values'

/** The colours of level badges, as the server wants them. */
export interface BondLevelPlate {
  readonly maxLevel: number
  readonly bands: readonly BondBand[]
  readonly cap: BondCap
}

/** From level `min` on. */
export interface BondBand {
  readonly min: number
  readonly fill: string
}

export interface BondCap {
  readonly background: string
  readonly color: string
  readonly glow: string
}

const TOP_LEVEL = 60
const MOST_BANDS = 16

/** Null when any of it is wrong: half a palette would mislead. */
export function normalizeBondLevelPlate(value: unknown): BondLevelPlate | null {
  if (!isDictionary(value)) return null
  const maxLevel = wholeNumberOf(value.maxLevel)
  const cap = normalizeCap(value.cap)
  const bands = listOf(value.bands).map(normalizeBand)
  if (maxLevel === null || maxLevel < 2 || maxLevel > TOP_LEVEL || !cap) return null
  if (!bands.length || bands.length > MOST_BANDS || !bands.every((band) => band !== null)) return null
  const inOrder = bands.every(({ min }, index) => min > (bands[index - 1]?.min ?? 0) && min < maxLevel)
  return inOrder && bands[0]?.min === 1 ? { maxLevel, bands, cap } : null
}

function normalizeBand(value: unknown): BondBand | null {
  if (!isDictionary(value)) return null
  const min = wholeNumberOf(value.min)
  const fill = bondColor(value.fill)
  return min !== null && fill ? { min, fill } : null
}

function normalizeCap(value: unknown): BondCap | null {
  if (!isDictionary(value)) return null
  const [background, color, glow] = [value.background, value.color, value.glow].map(bondColor)
  return background && color && glow ? { background, color, glow } : null
}

/** `#RRGGBB` in upper case, or null. */
export function bondColor(value: unknown): string | null {
  const color = trimmedText(value)
  return /^#[0-9a-f]{6}$/i.test(color) ? color.toUpperCase() : null
}

/** A finite number, also from its text; null for everything else. */
export function numberOf(value: unknown): number | null {
  const isNumeric = typeof value === 'number' || trimmedText(value) !== ''
  const number = isNumeric ? Number(value) : Number.NaN
  return Number.isFinite(number) ? number : null
}

export function wholeNumberOf(value: unknown): number | null {
  const number = numberOf(value)
  return Number.isInteger(number) ? number : null
}
