/*
 * Turns what the host passes at mount into settings, names and swatches. Values are checked at run
 * time whatever their declared type, and what doesn't hold becomes a default, an empty string or a
 * dropped entry.
 */
import { DEFAULT_POSE_SETTINGS, type PoseSettings } from '../engine/figures/proportions'
import type { ColorSwatch, CoupleSelfieMountOptions, PeopleNames } from './mount-types'

const HEX_COLOR = /^#[\da-f]{6}$/

/** `#` and six digits in lower case, or nothing. */
function readColor(value: unknown): string {
  const color = typeof value === 'string' ? value.trim().toLowerCase() : ''
  return HEX_COLOR.test(color) ? color : ''
}

/**
 * A number in a string, such as `'172'`, gets the usual height. Finite numbers pass as they are,
 * with no limit to a range.
 */
const readHeight = (value: unknown, usual: number): number =>
  typeof value === 'number' && Number.isFinite(value) ? value : usual

export const readGender = (value: unknown): string => (value === '男' || value === '女' ? value : '')

export const readNames = ({ maskName, peerName }: CoupleSelfieMountOptions): PeopleNames => ({
  A: maskName?.trim() || 'Ruvi',
  B: peerName?.trim() || 'Halden',
})

/** The host's colours count only together. */
export function readSettings(options: CoupleSelfieMountOptions): PoseSettings & { hasHostColors: boolean } {
  // With `#c3b2ce` and `grey` the second reads as empty, so both defaults stay and the valid first
  // colour is dropped too.
  const [colorA, colorB] = [readColor(options.colorA), readColor(options.colorB)]
  const hasHostColors = Boolean(colorA && colorB)
  return {
    ...DEFAULT_POSE_SETTINGS,
    ...(hasHostColors && { colorA, colorB }),
    heightA: readHeight(options.heightA, DEFAULT_POSE_SETTINGS.heightA),
    heightB: readHeight(options.heightB, DEFAULT_POSE_SETTINGS.heightB),
    hasHostColors,
  }
}

/**
 * `Number.isFinite` converts nothing, so a missing height or one given as text counts as absent.
 */
export const hasBothHeights = ({ heightA, heightB }: CoupleSelfieMountOptions): boolean =>
  Number.isFinite(heightA) && Number.isFinite(heightB)

/**
 * An entry needs both a readable colour and a label that isn't blank. `#FFF` falls out because
 * only six digits are read.
 */
export const readSwatches = (swatches: readonly ColorSwatch[] = []): ColorSwatch[] =>
  swatches
    .map(({ color, label }) => ({ color: readColor(color), label: String(label ?? '').trim() }))
    .filter(({ color, label }) => color && label)

/** The catalogue speaks of "Ruvi" and "Halden"; people see their own names. */
export const withNames = (label: string, names: PeopleNames): string =>
  label.replace(/Ruvi|Halden/g, (name) => (name === 'Ruvi' ? names.A : names.B))
