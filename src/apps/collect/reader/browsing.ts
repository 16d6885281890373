import type { CollectState } from '../data/collect-state'

/** Somebody who was invited reads in this notebook right now. */
export function isFolderBeingBrowsed(
  thinking: CollectState['thinking'],
  folderId: string,
  now = Date.now(),
): boolean {
  const tickets = Object.values(thinking[folderId.trim()] ?? {})
  return tickets.some(({ expiresAt }) => Number(expiresAt) > now)
}
