/*
 * Turns one bond change into the texts of its card and into an entry for the collection. The
 * formatters return an empty text where the change has nothing to show, so a caller can leave that
 * part out. The quoted voice on the card and the collected body are built separately: only the
 * former has its outer quotes replaced.
 */
import { refused, isCollectBodyTooLong, splitBodyAndTranslation } from '@/ui/collect/collect-rules'
import { COLLECT_BODY_TOO_LONG_TEXT } from '@/apps/collect/data/collect-texts'
import type { CollectInputResult } from '@/apps/collect/data/ingest-input'
import type { BondChange } from '../data/bond-change'
import { momentCollectRelations, type MomentCollectContext } from '../moments/moment-collect-input'

const QUOTES = ['“”', '""', '「」', '『』']
/**
 * With `h23` the hours run from 00 to 23, so midnight reads 00 and not 24.
 */
const TIME = {
  month: '2-digit',
  day: '2-digit',
  hour: '2-digit',
  minute: '2-digit',
  hourCycle: 'h23',
} as const

export const formatBondLevelChange = ({ level }: BondChange): string =>
  level ? `Lv.${level.from} → Lv.${level.to}` : ''

/**
 * Expects a delta other than zero, as `bondChangeDeltas` leaves them: 2 becomes '+2' and -3
 * becomes '-3'.
 */
export const formatBondDelta = (delta: number): string => `${delta > 0 ? '+' : '-'}${Math.abs(delta)}`

export function bondChangeDeltas({ bondDelta, attributes }: BondChange): { name: string; delta: number }[] {
  const gains = attributes.map(({ displayName, delta }) => ({ name: displayName, delta }))
  // A missing bond delta counts as 0 and is filtered out with the attributes that didn't move; the
  // bond itself comes first.
  return [{ name: '羁绊', delta: bondDelta ?? 0 }, ...gains].filter(({ delta }) => delta !== 0)
}

export const formatBondChangeTime = (occurredAt: string | null): string =>
  occurredAt ? new Date(occurredAt).toLocaleString('zh-CN', TIME) : ''

export function stripOuterQuotes(text: string): string {
  const trimmed = text.trim()
  // The length matters for a lone straight quote, which is its own first and last character and
  // would pass as a pair.
  const isQuoted = trimmed.length > 1 && QUOTES.includes(`${trimmed[0]}${trimmed.at(-1)}`)
  return isQuoted ? trimmed.slice(1, -1).trim() : trimmed
}

export function bondChangeVoice({ changeVoice, zhTranslation }: BondChange, isChinese: boolean): string {
  const voice = stripOuterQuotes((isChinese && zhTranslation) || changeVoice || '')
  // An empty voice stays empty instead of becoming a pair of quotes around nothing.
  return voice && `“${voice}”`
}

export function bondVoiceLabel(gender: unknown): string {
  if (gender === '女') return '她的心声：'
  return gender === '男' ? '他的心声：' : 'Ta的心声：'
}

export function buildBondChangeVoiceCollectInput(
  { id, changeVoice, zhTranslation, occurredAt }: BondChange,
  npc: Omit<MomentCollectContext, 'occurredAt'>,
): CollectInputResult {
  // Without a voice, the translation can become the body itself, so a change is refused only when
  // neither gives any text.
  const split = splitBodyAndTranslation(changeVoice?.trim(), zhTranslation)
  const bodyText = split.bodyText.trim()
  if (!id || !bodyText) return refused('这句心声暂时不能收藏')
  if (isCollectBodyTooLong(bodyText, split.zhTranslation)) return refused(COLLECT_BODY_TOO_LONG_TEXT)
  const input = {
    sourceAppId: 'relationship',
    sourceKind: 'bond_change_voice',
    sourceRef: id,
    bodyText,
    ...(split.zhTranslation && { zhTranslation: split.zhTranslation }),
    ...momentCollectRelations({ ...npc, occurredAt }),
  }
  return { ok: true, input }
}
