/*
 * Turns the recorded source of an entry into the short Chinese labels shown with it. The header
 * label tries the most specific cases first and ends with the character moments; the badge is
 * worked out separately. An empty string means that there is no label to show.
 */
import { VOICE_MEMO_LABEL, HANDWRITTEN_LETTER_LABEL } from './collect-texts'
import { COLLECT_SOURCE_APP_RELATIONSHIP, COLLECT_SOURCE_KIND_BOND_CHANGE_VOICE } from './collect-texts'
import type { CollectItem } from './collect-records'

type Source = Pick<CollectItem, 'sourceAppId' | 'sourceKind' | 'title'>

const MOMENT_LABELS: Record<string, string> = { inner_voice: '内心小剧场', photo: '此刻' }

export function isFriendCircleSource({ sourceAppId }: Pick<Source, 'sourceAppId'>): boolean {
  return sourceAppId === 'vidavodidoraredezid'
}

export function isVoiceMemoSource({ sourceKind }: Pick<Source, 'sourceKind'>): boolean {
  return sourceKind === 'voice_memo'
}

/** Empty for whatever isn't of a character's moments. */
export function momentSourceLabel({ sourceAppId, sourceKind }: Omit<Source, 'title'>): string {
  // The own-key test keeps a kind such as 'constructor' from finding an inherited property. A
  // missing kind becomes '', which isn't a key either.
  if (sourceAppId !== 'character_moment' || !Object.hasOwn(MOMENT_LABELS, sourceKind ?? '')) return ''
  return MOMENT_LABELS[sourceKind ?? ''] ?? ''
}

/** Stands in place of a title. */
export function sourceBadgeLabel({ sourceAppId, sourceKind, title }: Source): string {
  const isBondVoice =
    sourceAppId === COLLECT_SOURCE_APP_RELATIONSHIP && sourceKind === COLLECT_SOURCE_KIND_BOND_CHANGE_VOICE
  if (isBondVoice) return '羁绊心声'
  return title === HANDWRITTEN_LETTER_LABEL ? '信' : ''
}

/** Where an entry comes from, as its header says it. */
export function sourceLabel(item: Source & Pick<CollectItem, 'contentType'>): string {
  // This comes before the source checks, so a comment from the friend circle is still labelled as
  // a comment.
  if (item.contentType === 'comment') return '评论'
  if (isFriendCircleSource(item)) return '朋友圈'
  return isVoiceMemoSource(item) ? VOICE_MEMO_LABEL : momentSourceLabel(item)
}
