/*
 * Turns an unknown value into a bond toast payload and works out how it is shown: its kind,
 * wording, duration and level steps. Normalizing comes first, since the other functions rely on
 * its results, such as `bondXpDelta` being null or positive. Splitting then moves a tag change
 * away from progress, and two payloads are merged only if their kinds agree. The functions build
 * new payloads and leave their arguments unchanged.
 */
import { isDictionary, trimmedText } from '@/platform/read-values'
import { stepsOfRise } from './bond-badge'
import { readBondGains, readTagChange, type BondGain, type BondTagChange } from './bond-change'
import { wholeNumberOf } from './bond-plate'

/** What changed between the user and one character, as a small card tells it. */
export interface BondToastPayload {
  npcCharacterId: string
  displayName: string
  avatarUrl: string | null
  copy: string
  levelFrom: number | null
  levelTo: number
  bondXpDelta: number | null
  attributes: BondGain[]
  tag: BondTagChange | null
  changeVoice: string | null
  bondGrowthCopy: string | null
}

export const BOND_TAG_CHANGE_COPY = '羁绊状态改变了'

const LONG_MS = 5000
const SHORT_MS = 3000

/**
 * Only a missing character id makes this null; the other fields have fallbacks. A `bondXpDelta` of
 * -3 becomes null, and a missing `levelTo` becomes 1.
 */
export function normalizeBondToastPayload(value: unknown): BondToastPayload | null {
  const raw = isDictionary(value) ? value : {}
  const npcCharacterId = trimmedText(raw.npcCharacterId)
  if (!npcCharacterId) return null
  // Must run before `changeVoice` is read, because that text is kept only if at least one gain is
  // left.
  const attributes = readBondGains(raw.attributes).filter(({ delta }) => delta > 0)
  const bondXpDelta = wholeNumberOf(raw.bondXpDelta) ?? 0
  return {
    npcCharacterId,
    displayName: trimmedText(raw.displayName) || '未命名角色',
    avatarUrl: trimmedText(raw.avatarUrl) || null,
    copy: trimmedText(raw.copy),
    levelFrom: wholeNumberOf(raw.levelFrom),
    levelTo: wholeNumberOf(raw.levelTo) ?? 1,
    bondXpDelta: bondXpDelta > 0 ? bondXpDelta : null,
    attributes,
    tag: readTagChange(raw.tag),
    changeVoice: (attributes.length && trimmedText(raw.changeVoice)) || null,
    bondGrowthCopy: trimmedText(raw.bondGrowthCopy) || null,
  }
}

export type BondTagChangeKind = 'appear' | 'vanish' | 'swap'

export function bondTagChangeKind({ tag }: BondToastPayload): BondTagChangeKind | null {
  // The same key on both sides is no change, even if the display names differ.
  if (tag?.from && tag.to) return tag.from.key === tag.to.key ? null : 'swap'
  if (tag?.to) return 'appear'
  return tag?.from ? 'vanish' : null
}

export function isBondToastLevelUp({ levelFrom, levelTo }: BondToastPayload): boolean {
  return levelFrom !== null && levelTo > levelFrom
}

const hasProgress = (payload: BondToastPayload) =>
  isBondToastLevelUp(payload) || payload.bondXpDelta !== null || payload.attributes.length > 0

export function isBondTagOnlyToast(payload: BondToastPayload): boolean {
  return bondTagChangeKind(payload) !== null && !hasProgress(payload)
}

export function bondToastCopyText(payload: BondToastPayload): string {
  return payload.copy || (isBondTagOnlyToast(payload) ? BOND_TAG_CHANGE_COPY : '')
}

export const hasBondToastCopy = (payload: BondToastPayload): boolean => bondToastCopyText(payload) !== ''

/**
 * The tag check has to come first: a tag-only payload has no progress either and would otherwise
 * end up as 'copy'.
 */
export function bondToastKind(payload: BondToastPayload): 'tag' | 'copy' | 'attr' | 'progress' {
  if (isBondTagOnlyToast(payload)) return 'tag'
  if (!hasProgress(payload)) return 'copy'
  return payload.attributes.length ? 'attr' : 'progress'
}

/** Longer when there is more to read. */
export function bondToastDisplayMs(payload: BondToastPayload): number {
  // Gains lengthen the stay only where no copy sums them up: one gain alone stays 5000 ms, the
  // same gain with a copy 3000 ms.
  const hasMore = payload.bondGrowthCopy || (payload.attributes.length > 0 && !hasBondToastCopy(payload))
  return hasMore ? LONG_MS : SHORT_MS
}

export function bondToastLevelSteps({ levelFrom, levelTo }: BondToastPayload): number[] {
  return levelFrom === null ? [levelTo] : stepsOfRise(levelFrom, levelTo)
}

/** A new status tag that came along with progress gets a card of its own, after it. */
export function splitBondToastPayload(payload: BondToastPayload): BondToastPayload[] {
  if (!payload.tag || !hasProgress(payload)) return [payload]
  // `levelFrom` is cleared along with the gains, as a rise in level would still count as progress
  // and this card would no longer be of kind 'tag'.
  const tagOnly: BondToastPayload = {
    ...payload,
    copy: BOND_TAG_CHANGE_COPY,
    levelFrom: null,
    bondXpDelta: null,
    attributes: [],
    changeVoice: null,
    bondGrowthCopy: null,
  }
  return [{ ...payload, tag: null }, tagOnly]
}

/**
 * Growth copy on either side rules out a merge, which would keep only the newer one's. Cards of
 * kind 'copy' stay apart for the same reason.
 */
export function canMergeBondToasts(older: BondToastPayload, newer: BondToastPayload): boolean {
  const kind = bondToastKind(older)
  return (
    !older.bondGrowthCopy &&
    !newer.bondGrowthCopy &&
    older.npcCharacterId === newer.npcCharacterId &&
    kind !== 'copy' &&
    kind === bondToastKind(newer)
  )
}

/**
 * Expects a pair that passed `canMergeBondToasts`, older first. Levels 2 to 3 and 3 to 4 become 2
 * to 4, and two deltas of 5 become 10.
 */
export function mergeBondToasts(older: BondToastPayload, newer: BondToastPayload): BondToastPayload {
  const bondXpDelta = (older.bondXpDelta ?? 0) + (newer.bondXpDelta ?? 0)
  return {
    ...newer,
    attributes: sumGains([...older.attributes, ...newer.attributes]),
    copy: newer.copy || older.copy,
    levelFrom: older.levelFrom ?? newer.levelFrom,
    bondXpDelta: bondXpDelta > 0 ? bondXpDelta : null,
    tag: newer.tag ?? older.tag,
  }
}

/**
 * Adds up gains by attribute: 1 and 2 for the same key give one entry of 3. It keeps the place of
 * the first and the other fields of the last.
 */
function sumGains(gains: BondGain[]): BondGain[] {
  const sums = new Map<string, BondGain>()
  for (const gain of gains) {
    const delta = (sums.get(gain.attributeKey)?.delta ?? 0) + gain.delta
    sums.set(gain.attributeKey, { ...gain, delta })
  }
  return [...sums.values()]
}
