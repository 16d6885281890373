/*
 * Works out how a level badge looks and which numbers it shows on the way to a new level.
 * bondBadgeStyle tries the rose look first, then the cap, then the colour bands, with defaults
 * where no plate is given. bondLevelSteps compares two such styles to choose between counting up
 * and jumping.
 */
import { bondColor, type BondBand, type BondLevelPlate } from './bond-plate'

export interface BondBadgeStyle {
  background: string
  color: string
  /** At the top of the plate. */
  cap: boolean
  /** Far beyond it. */
  rose?: true
}

export const BOND_PLATE_INK = '#3C2A24'
export const BOND_CAP_GOLD = '#FFE566'
export const BOND_CAP_GLOW = '#FFF6B0'

export const DEFAULT_BOND_BANDS: readonly BondBand[] = [
  { min: 1, fill: '#DDD8D2' },
  { min: 3, fill: '#FEE500' },
  { min: 31, fill: '#C4B5E8' },
  { min: 55, fill: '#D4A574' },
]

export const BOND_ROSE_PALETTE = {
  fillTop: '#7A3040',
  fill: '#4E1824',
  fillBot: '#2C0E16',
  metalHi: '#F6D8C4',
  metal: '#E7B6A0',
  metalLo: '#C49078',
  type: '#F8E6E0',
  glow: 'rgba(248, 210, 208, 0.62)',
  shade: 'rgba(0, 0, 0, 0.22)',
  bar: '#4E1824',
} as const

const DEFAULT_TOP_LEVEL = 60
const ROSE_LEVEL = 100
/** A larger rise is shown at once. */
const MOST_STEPS = 3

export function bondBadgeStyle(level: number, plate: BondLevelPlate | null): BondBadgeStyle | null {
  if (!Number.isInteger(level) || level < 1) return null
  if (level >= ROSE_LEVEL) {
    return { background: BOND_ROSE_PALETTE.fill, color: BOND_ROSE_PALETTE.type, cap: true, rose: true }
  }
  // Has to come after the rose check, since level 100 is past the default top of 60 too and would
  // get the cap's colours.
  if (level >= (plate?.maxLevel ?? DEFAULT_TOP_LEVEL)) {
    const { background = BOND_PLATE_INK, color = BOND_CAP_GOLD } = plate?.cap ?? {}
    return { background, color, cap: true }
  }
  const bands = plate?.bands ?? DEFAULT_BOND_BANDS
  // The last band whose min is not above the level wins, so bands must ascend: by default 30 takes
  // the one from 3, and 31 the next. A level below every min takes the first band.
  const band = bands.findLast(({ min }) => min <= level) ?? bands[0]!
  return { background: band.fill, color: BOND_PLATE_INK, cap: false }
}

/** The numbers to show one after another when a level changes; into another colour it jumps. */
export function bondLevelSteps(from: number, to: number, plate: BondLevelPlate | null): number[] {
  const [before, after] = [bondBadgeStyle(from, plate), bondBadgeStyle(to, plate)]
  // A level without a style can't force a jump; stepsOfRise then decides alone.
  const staysAlike =
    !before ||
    !after ||
    (before.background === after.background && before.cap === after.cap && before.rose === after.rose)
  return staysAlike ? stepsOfRise(from, to) : [to]
}

export function stepsOfRise(from: number, to: number): number[] {
  // 3 to 5 gives 4 and 5; a fall, or a rise of four, gives just the target.
  const isSmallRise = Number.isInteger(from) && Number.isInteger(to) && to > from && to - from <= MOST_STEPS
  return isSmallRise ? Array.from({ length: to - from }, (_, index) => from + 1 + index) : [to]
}

export function bondPlateGlowEdge(color: unknown): string {
  const hex = bondColor(color) ?? BOND_CAP_GLOW
  const channels = [1, 3, 5].map((at) => Number.parseInt(hex.slice(at, at + 2), 16))
  return `rgba(${channels.join(', ')}, 0.62)`
}

/** As wide as the wider of two levels, so that a badge keeps its width while the digits flip. */
export function bondLevelSizerText(...levels: [number, number]): string {
  // An invalid level counts as no digits, and two is the least: 9 and 100 give 000.
  const digits = levels.map((level) => (Number.isInteger(level) && level >= 1 ? String(level).length : 0))
  return '0'.repeat(Math.max(2, ...digits))
}
