/*
 * Arranges profile rows into card lines in a single pass, keeping their order. A row joins the
 * line before it only if that line holds one row and neither of the two is wide; the shares of the
 * halves then follow from the lengths of the values.
 */
import type { ProfileReadoutRow } from '@/characters/data/profile-readout'

/** One line of a card: a row of its own, or two short ones side by side. */
export interface ReadoutLine {
  key: string
  rows: ProfileReadoutRow[]
  /** Which half gets the larger share. */
  share: 'even' | 'start' | 'end'
}

/**
 * Keys and labels stand together because isWide accepts a match on either.
 */
const NARROW = [
  ['gender', '性别'],
  ['age', '年龄'],
  ['zodiac', '星座'],
  ['mbti', 'MBTI'],
  ['occupation', '职业'],
  ['hobbies', 'hobby', '爱好'],
  ['common_language', '常用语言'],
  ['voice', '声音'],
  ['relationship', '关系'],
  ['bond', '羁绊'],
].flat()
const WIDE = [
  ['displayName', '姓名'],
  ['personality', '性格'],
  ['catchphrase', '口头禅'],
  ['appearance', '外貌'],
  ['past', '她的过去', '他的过去', 'Ta的过去'],
].flat()
const LONG = 8

const lengthOf = ({ value }: ProfileReadoutRow): number => [...value].length

function isWide({ key, label, wide }: ProfileReadoutRow): boolean {
  const isOneOf = (names: readonly string[]) => names.includes(key) || names.includes(label)
  // The narrow list wins over the row's own wide flag, and the flag matters only for rows in
  // neither list.
  return !isOneOf(NARROW) && (isOneOf(WIDE) || wide)
}

function shareOf(first: ProfileReadoutRow, second: ProfileReadoutRow): ReadoutLine['share'] {
  // A value of 10 characters outweighs one of 7 (8.75) but not one of 8, where the limit is
  // exactly 10.
  const isHeavier = (one: number, other: number) => one >= LONG && one > 1.25 * other
  if (isHeavier(lengthOf(first), lengthOf(second))) return 'start'
  return isHeavier(lengthOf(second), lengthOf(first)) ? 'end' : 'even'
}

export function readoutLines(rows: readonly ProfileReadoutRow[]): ReadoutLine[] {
  const lines: ReadoutLine[] = []
  for (const row of rows) {
    const before = lines.at(-1)
    const partner = before?.rows.length === 1 ? before.rows[0] : undefined
    if (!before || !partner || isWide(partner) || isWide(row)) {
      lines.push({ key: row.key || row.label, rows: [row], share: 'even' })
      continue
    }
    // The line is already in the result, so it is extended in place.
    before.key += `+${row.key || row.label}`
    before.rows.push(row)
    before.share = shareOf(partner, row)
  }
  return lines
}
