/** Closer to the end than this counts as reading the newest message. */
export const BOTTOM_THRESHOLD_PX = 96
/** Closer to the start than this asks for older messages. */
export const TOP_THRESHOLD_PX = 80

export interface ScrollSnapshot {
  scrollTop: number
  scrollHeight: number
  clientHeight: number
}

export function snapshotOf({ scrollTop, scrollHeight, clientHeight }: ScrollSnapshot): ScrollSnapshot {
  return { scrollTop, scrollHeight, clientHeight }
}

export function isAtBottom({ scrollTop, scrollHeight, clientHeight }: ScrollSnapshot): boolean {
  return scrollHeight - scrollTop - clientHeight <= BOTTOM_THRESHOLD_PX
}

export function shouldLoadOlderOnScroll(
  list: ScrollSnapshot & { followingTail: boolean; topThreshold: number; bottomThreshold: number },
): boolean {
  if (list.followingTail || list.scrollTop > list.topThreshold) return false
  return list.scrollHeight - list.clientHeight > list.bottomThreshold
}

/** A chat that doesn't fill the screen can't be scrolled, so nothing else would bring its older messages. */
export function shouldBackfillShortChat(chat: {
  anchored: boolean
  messageCount: number
  hasMoreOlder: boolean
  loadingOlder: boolean
  scrollHeight: number
  clientHeight: number
  bottomThreshold: number
  pagesLoaded: number
  maxPages: number
}): boolean {
  if (chat.anchored || chat.messageCount <= 0 || !chat.hasMoreOlder || chat.loadingOlder) return false
  if (chat.clientHeight <= 0 || chat.pagesLoaded >= chat.maxPages) return false
  return chat.scrollHeight - chat.clientHeight <= chat.bottomThreshold
}

/** Whether the view has changed around a list that nobody scrolled. */
export function isLayoutOnlyScrollChange(current: ScrollSnapshot, previous: ScrollSnapshot | null): boolean {
  if (!previous || previous.scrollHeight < 0 || previous.clientHeight < 0) return false
  if (current.clientHeight !== previous.clientHeight) return false
  const up = previous.scrollTop - current.scrollTop
  if (current.scrollHeight > previous.scrollHeight) return up <= 1
  return current.scrollHeight === previous.scrollHeight && up <= 0 && up >= -1
}

export function withClientHeight(
  snapshot: ScrollSnapshot | null,
  clientHeight: number,
): ScrollSnapshot | null {
  if (!snapshot || snapshot.clientHeight === clientHeight) return snapshot
  return { ...snapshot, clientHeight }
}
