/*
 * Works out how far a bond has come within its level, and remembers in local storage what the user
 * last saw of it. Comparing the remembered progress with the present one tells whether the bar
 * jumps, fills or passes into a new level. What is read back is checked, so a damaged entry only
 * costs the movement.
 */
import { getSessionUserId } from '@/core/session/access'
import { getActingCharacterId } from '@/core/session/acting-identity'
import { apiOrigin } from '@/platform/api-origin'
import { LocalStorageAdapter } from '@/platform/storage'
import { percent } from './bond-glyphs'

/** How far a bond has come within its level. */
export interface BondXpProgress {
  level: number
  gained: number
  /** Null at the top level. */
  span: number | null
}

export interface BondXpFigures {
  level: number
  experience: number
  currentLevelMinExperience: number
  nextLevelMinExperience: number | null
}

/**
 * An experience of 90 in a level from 50 to 150 gives 40 of 100. Without a next level, or with one
 * that isn't higher, the span is null and the bar shows as full.
 */
export function bondXpTarget(figures: BondXpFigures): BondXpProgress {
  const { level, experience, currentLevelMinExperience: from, nextLevelMinExperience: to } = figures
  const span = (to ?? from) - from
  return span > 0 ? { level, gained: Math.max(0, experience - from), span } : { level, gained: 0, span: null }
}

export const bondXpPercent = ({ gained, span }: BondXpProgress): number =>
  span ? percent(gained, span) : 100

/** From what was seen last time to what is true now. */
export function bondXpTransition(
  before: BondXpProgress | null,
  after: BondXpProgress,
): 'snap' | 'fill' | 'level-up' {
  // Nothing to compare with, or a level that fell: the bar jumps, as it moves only forwards.
  if (!before || after.level < before.level) return 'snap'
  if (after.level > before.level) return 'level-up'
  const isSame = before.gained === after.gained && before.span === after.span
  // Within one level, a wider span with the same gain still counts as a movement.
  return isSame || after.gained < before.gained ? 'snap' : 'fill'
}

const storage = new LocalStorageAdapter()

/**
 * Server, user and acting character are all part of the key, so what was seen as one persona
 * doesn't count for another. Without a user or a character there is no key, and nothing is read or
 * stored.
 */
function keyOf(npcCharacterId: string): string | null {
  const userId = getSessionUserId()
  const parts = [apiOrigin(), userId, getActingCharacterId() ?? 'none', npcCharacterId, 'bond']
  return userId && npcCharacterId ? `cw.bond.progress.v1:${parts.join(':')}` : null
}

const isWhole = (value: unknown, least: number): value is number =>
  Number.isInteger(value) && Number(value) >= least

export function readBondXp(npcCharacterId: string): BondXpProgress | null {
  try {
    const key = keyOf(npcCharacterId)
    // With nothing stored this parses 'null', and Object(null) is an empty object, so taking it
    // apart doesn't throw and the check below refuses it.
    const { level, gained, span = null } = Object(JSON.parse((key && storage.getItem(key)) || 'null'))
    const isValid = isWhole(level, 1) && level <= 10_000 && isWhole(gained, 0)
    return isValid && (span === null || isWhole(span, 1)) ? { level, gained, span } : null
  } catch {
    // Broken JSON and storage that throws both count as nothing seen.
    return null
  }
}

/**
 * Stores what it is given; readBondXp decides later whether that counts.
 */
export function storeBondXp(npcCharacterId: string, progress: BondXpProgress): void {
  try {
    const key = keyOf(npcCharacterId)
    if (key) storage.setItem(key, JSON.stringify(progress))
  } catch {
    // The next visit shows it without a movement.
  }
}
