/*
 * Chooses the icon of a bond's attribute and works out how far the glyph of each of its stages is
 * filled.
 */
import type { BondAttribute } from '../data/npc-bond'

const ICON_NAME = /^[a-z][a-z\d-]{0,40}$/
const ICONS: Record<string, string> = {
  romance: 'heart',
  friendship: 'handshake',
  rivalry: 'sword',
  hostility: 'sword',
  kinship: 'house',
}

export function bondGlyphIcon({
  iconKey,
  attributeKey,
}: Pick<BondAttribute, 'iconKey' | 'attributeKey'>): string {
  // A name such as 'Heart' fails for its capital, and then the attribute's kind decides: rivalry
  // gives 'sword', an unknown kind 'sparkle'.
  return ICON_NAME.test(iconKey.trim()) ? iconKey.trim() : (ICONS[attributeKey] ?? 'sparkle')
}

/** How full each stage's glyph is, in percent. */
export function bondStageClips({
  stages,
  experience,
  maxExperience,
}: Pick<BondAttribute, 'stages' | 'experience' | 'maxExperience'>): number[] {
  const starts = stages
    .filter(({ stageKey }) => stageKey.trim())
    .map(({ minExperience }) => Number(minExperience) || 0)
    .sort((a, b) => a - b)
  // With starts at 0, 100 and 300, a gain of 150 lies in the second stage, 50 of its 200 along,
  // which gives 100, 25 and 0.
  const gained = Math.max(0, Math.trunc(experience))
  const most = Math.max(
    1,
    Math.trunc(maxExperience > 0 && Number.isFinite(maxExperience) ? maxExperience : 999),
  )
  // findLastIndex gives -1 if every stage starts higher; the first one then counts as current.
  const current = Math.max(
    0,
    starts.findLastIndex((start) => start <= gained),
  )
  return starts.map((start, index) => {
    if (index !== current) return index < current ? 100 : 0
    // The last stage ends at the maximum. If that isn't above its start, it counts as full, which
    // also avoids dividing by zero.
    const end = starts[index + 1] ?? most
    const isFull = end <= start || (index === starts.length - 1 && gained >= most)
    return isFull ? 100 : percent(gained - start, end - start)
  })
}

/**
 * The whole mustn't be 0, since 0 / 0 would come out as NaN; both callers check that first.
 */
export const percent = (part: number, whole: number): number =>
  Math.min(100, Math.max(0, Math.round((part / whole) * 100)))
