import { LocalStorageAdapter, SessionStorageAdapter } from '@/platform/storage'

/** Where the reader of a notebook was last. */
export interface AlbumAnchor {
  itemId: string
  sourceOffset: number | null
  mediaKey: string | null
  pageIndex: number
}

export function albumAnchorKey(folderId: string): string {
  return `collect:album-anchor:${folderId}`
}

export function readAlbumAnchor(folderId: string): AlbumAnchor | null {
  const key = albumAnchorKey(folderId)
  try {
    // Earlier versions kept it only until the app was closed.
    const stored = new LocalStorageAdapter().getItem(key) ?? new SessionStorageAdapter().getItem(key)
    const { itemId, sourceOffset, mediaKey, pageIndex } = JSON.parse(stored ?? '{}')
    if (typeof itemId !== 'string' || !itemId) return null
    return {
      itemId,
      sourceOffset: Number.isFinite(sourceOffset) ? sourceOffset : null,
      mediaKey: typeof mediaKey === 'string' && mediaKey ? mediaKey : null,
      pageIndex: Math.max(0, Math.floor(Number(pageIndex)) || 0),
    }
  } catch {
    return null // no storage, or nothing that can be read
  }
}

export function writeAlbumAnchor(folderId: string, anchor: AlbumAnchor): void {
  try {
    new LocalStorageAdapter().setItem(albumAnchorKey(folderId), JSON.stringify(anchor))
    new SessionStorageAdapter().removeItem(albumAnchorKey(folderId))
  } catch {
    // Without storage the notebook opens where it always does.
  }
}

/** With an entry's id, only a place in that entry is forgotten. */
export function clearAlbumAnchor(folderId: string, itemId?: string): void {
  if (itemId && readAlbumAnchor(folderId)?.itemId !== itemId) return
  try {
    for (const storage of [new LocalStorageAdapter(), new SessionStorageAdapter()]) {
      storage.removeItem(albumAnchorKey(folderId))
    }
  } catch {
    // Without storage there is nothing to forget.
  }
}
