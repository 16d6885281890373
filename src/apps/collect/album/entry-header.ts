import { formatCollectDate, formatCollectDateTime } from '../data/collect-dates'
import { sourceBadgeLabel, sourceLabel } from '../data/source-labels'
import type { AlbumEntry } from './group-album-entries'

/** Where an entry comes from, who it is of, when it happened; without a word when nothing is known. */
export function albumEntryFacts(entry: AlbumEntry): string[] {
  const { sourceKind, relatedCharacterName, occurredAt } = entry
  const isComment = sourceKind === 'comment'
  const time = sourceKind === 'manual' ? formatCollectDate(occurredAt) : formatCollectDateTime(occurredAt)
  return [
    isComment ? '' : sourceLabel({ ...entry, contentType: '' }),
    relatedCharacterName ?? '',
    time,
    sourceBadgeLabel(entry),
  ].filter(Boolean)
}
