import type { CollectItem } from './collect-records'

/** By when it happened, then by when it came in; what has no date of its own stands last. */
export function compareCollectItems(a: CollectItem, b: CollectItem): number {
  return (
    timeOf(a.occurredAt, Infinity) - timeOf(b.occurredAt, Infinity) ||
    timeOf(a.createdAt, 0) - timeOf(b.createdAt, 0) ||
    (a.id < b.id ? -1 : Number(a.id > b.id))
  )
}

export function isCollectCommentItem({
  contentType,
  hostItemId,
}: Pick<CollectItem, 'contentType' | 'hostItemId'>): boolean {
  return contentType === 'comment' || Boolean(hostItemId)
}

function timeOf(value: string | null, otherwise: number): number {
  const time = Date.parse(value ?? '')
  return Number.isNaN(time) ? otherwise : time
}
