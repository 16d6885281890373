/*
 * Draws random values for the creator's form: options, whole numbers, ages, birthdays,
 * personalities and sets of tags. The draws try to differ from the current value where one is
 * given and another choice exists. Each takes its source of numbers as a parameter, with
 * randomUnit as the default, so a test can fix the outcome. pickOther serves the draws from lists,
 * and wholeBetween those of numbers.
 */
import type { EditorOption, EditorTemplateField } from '@/characters/data/editor-template'
import { personalityTextForPicks } from '@/characters/data/personality-presets'
import { maxSelectionsOf } from './field-settings'
import { daysInMonth, formatBirthday } from './profile-dates'

type Random = () => number

/**
 * Each row is lowest age, highest age, weight. The weights add up to 100, so with all bands open
 * they read as percentages.
 */
const AGE_BANDS = [
  [18, 24, 45],
  [25, 34, 40],
  [35, 49, 12],
  [50, 80, 3],
] as const
/** Below it a personality stays alone. */
const PAIR_CHANCE = 0.55

export function randomUnit(): number {
  if (typeof crypto === 'undefined' || !crypto.getRandomValues) return Math.random()
  // Dividing a 32-bit number by 2 ** 32 gives 0 up to but not including 1, the same range as
  // Math.random.
  return crypto.getRandomValues(new Uint32Array(1))[0]! / 2 ** 32
}

/**
 * The cap keeps the index in the list even if a source returns 1. The count must be at least 1, or
 * the result is -1.
 */
const below = (count: number, random: Random): number => Math.min(count - 1, Math.floor(random() * count))

/** Anything but the current one, as long as there is something else. */
export function pickOther<Item>(
  list: readonly Item[],
  current?: Item,
  random: Random = randomUnit,
): Item | undefined {
  const others = list.length > 1 ? list.filter((each) => each !== current) : list
  // The others can be empty although the list is longer than one, when all its items equal the
  // current one; then the first item is returned.
  return others.length ? others[below(others.length, random)] : list[0]
}

const valuesOf = (options: readonly EditorOption[]): string[] =>
  options.map(({ value }) => value.trim()).filter(Boolean)

export function randomGender(options: readonly EditorOption[], current = '', random: Random = randomUnit) {
  const binary = options.map(({ value }) => value).filter((value) => value === '男' || value === '女')
  return pickOther(binary, current, random) ?? current
}

export const randomOptionValue = (
  options: readonly EditorOption[],
  current = '',
  random: Random = randomUnit,
): string => pickOther(valuesOf(options), current, random) ?? current

/** Between two bounds; a repeated number moves to its neighbour. */
function wholeBetween(low: number, high: number, current: string, random: Random): string {
  const drawn = low + below(high - low + 1, random)
  if (String(drawn) !== current.trim() || high === low) return String(drawn)
  // At the upper bound the step goes down, elsewhere up, so the result stays within the bounds.
  return String(drawn === high ? drawn - 1 : drawn + 1)
}

export function randomInteger(min: number, max: number, current = '', random: Random = randomUnit): string {
  if (!Number.isSafeInteger(min) || !Number.isSafeInteger(max)) return String(min)
  return wholeBetween(Math.min(min, max), Math.max(min, max), current, random)
}

/** Young adults come up more often. */
export function randomAge(min: number, max: number, current = '', random: Random = randomUnit): string {
  // Bands are cut to the given bounds but keep their full weight: 18 to 20 leaves just the first
  // band, as 18 to 20.
  const bands = AGE_BANDS.map(([low, high, weight]) => ({
    low: Math.max(low, min),
    high: Math.min(high, max),
    weight,
  })).filter(({ low, high }) => low <= high)
  let rest = random() * bands.reduce((sum, { weight }) => sum + weight, 0)
  // Each step takes a weight off rest, so the bands must be visited in order. With all open, a
  // draw of 0.5 starts at 50: minus 45 leaves 5, minus 40 goes below zero, so 25 to 34 is chosen.
  const band = bands.find(({ weight }) => (rest -= weight) <= 0) ?? bands.at(-1)
  return band ? wholeBetween(band.low, band.high, current, random) : String(min)
}

export function randomBirthday(current = '', random: Random = randomUnit): string {
  const month = 1 + below(12, random)
  const days = daysInMonth(month)
  const day = 1 + below(days, random)
  const drawn = formatBirthday(month, day)
  // A repeated day moves to the next one and wraps within its month: 31 % 31 + 1 turns 12-31 into
  // 12-01.
  return drawn === current.trim() ? formatBirthday(month, (day % days) + 1) : drawn
}

/** One of the field's personalities, or two that have a text together. */
export function randomPersonality(
  field: EditorTemplateField,
  current = '',
  random: Random = randomUnit,
): string {
  const values = valuesOf(field.options)
  const first = pickOther(values, undefined, random)
  if (!first) return current
  const partners = values.filter((value) => value !== first && personalityTextForPicks(field, [first, value]))
  if (partners.length && random() >= PAIR_CHANCE) {
    const pair = personalityTextForPicks(field, [first, pickOther(partners, undefined, random)!])
    // A pair equal to the current text is given up for the first personality alone.
    if (pair && pair !== current) return pair
  }
  return personalityTextForPicks(field, [first]) || current
}

export function randomTagValues(field: EditorTemplateField, random: Random = randomUnit): string[] {
  const values = valuesOf(field.options)
  return drawDistinct(values, Math.min(maxSelectionsOf(field) ?? values.length, values.length), [], random)
}

/** So many different values, each another one than what stood in its place before. */
export function drawDistinct(
  pool: readonly string[],
  count: number,
  before: readonly string[] = [],
  random: Random = randomUnit,
): string[] {
  const drawn: string[] = []
  while (drawn.length < count) {
    // Removes drawn values by equality, so a value that stands twice in the pool is still drawn
    // once.
    const rest = pool.filter((value) => !drawn.includes(value))
    const next = pickOther(rest, before[drawn.length], random)
    // The pool is used up: the result is shorter than count, and without this stop the loop would
    // never end.
    if (next === undefined) break
    drawn.push(next)
  }
  return drawn
}
