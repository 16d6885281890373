/*
 * Works out which comments belong to which entry, and whether a new one deserves the reader's
 * attention. The link is the hostItemId that a comment carries; everything is derived from the
 * lists passed in, and nothing is kept between calls. Showing an arrived comment depends on what
 * was known before it came and on whether its thread is on the page.
 */
import type { CollectItem } from '../data/collect-records'
import { isCollectCommentItem } from '../data/item-order'

const MAX_COMMENTS = 10

/** The entry under which a comment stands; any other entry is its own. */
export function albumHostIdOf(item: CollectItem | null | undefined): string {
  // An empty string means no host: there is no item, or the comment names none.
  if (!item) return ''
  return isCollectCommentItem(item) ? (item.hostItemId ?? '') : item.id
}

export function splitHostsAndComments(items: readonly CollectItem[]): {
  hosts: CollectItem[]
  commentsByHostId: Map<string, CollectItem[]>
} {
  const hosts: CollectItem[] = []
  const commentsByHostId = new Map<string, CollectItem[]>()
  for (const item of items) {
    // A comment that names no host is put among the hosts, so it isn't lost from the result.
    // Comments under one host keep the order of the input.
    const hostId = isCollectCommentItem(item) ? item.hostItemId : null
    if (!hostId) hosts.push(item)
    else commentsByHostId.set(hostId, [...(commentsByHostId.get(hostId) ?? []), item])
  }
  return { hosts, commentsByHostId }
}

export function countHostComments(items: readonly CollectItem[], hostId: string): number {
  return hostId ? items.filter(({ hostItemId }) => hostItemId === hostId).length : 0
}

export function canAddComment(items: readonly CollectItem[], hostId: string): boolean {
  return countHostComments(items, hostId) < MAX_COMMENTS
}

export function pageShowsHostThread(
  pageItemIds: readonly string[],
  items: readonly CollectItem[],
  hostId: string | null | undefined,
): boolean {
  const given = hostId?.trim()
  if (!given) return false
  const shown = new Set(pageItemIds)
  // A long thread may run on to pages without its host, so one of its comments on the page is
  // enough.
  return shown.has(given) || items.some(({ id, hostItemId }) => hostItemId === given && shown.has(id))
}

/** Somebody has answered what the reader is looking at. */
export function shouldRevealArrivedComment({
  item,
  isCovered,
  knownIds,
  pageItemIds,
  items,
}: {
  item: CollectItem
  /** Something lies over the album. */
  isCovered: boolean
  /**
   * What was there before the comment came; if it already held the new id, nothing would be
   * revealed.
   */
  knownIds: ReadonlySet<string>
  pageItemIds: readonly string[]
  items: readonly CollectItem[]
}): boolean {
  if (isCovered || !isCollectCommentItem(item) || knownIds.has(item.id)) return false
  // With older entries come their old comments.
  if (!item.hostItemId || !knownIds.has(item.hostItemId)) return false
  // The new comment is left out, as it may already be among pageItemIds and would then prove its
  // own thread visible.
  const others = items.filter(({ id }) => id !== item.id)
  return pageShowsHostThread(pageItemIds, others, item.hostItemId)
}
