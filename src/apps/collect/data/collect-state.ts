import type { CollectFolder, CollectItem } from './collect-records'

type ById<T> = Record<string, T>

/** Of each notebook, a window of its entries is loaded, comments included, in the order of `compareCollectItems`. */
export interface CollectState {
  folders: CollectFolder[]
  itemsByFolderId: ById<CollectItem[]>
  /** Further entries after the window, for a server that reads from the oldest on. */
  itemsHasMoreByFolderId: ById<boolean>
  itemsCursorByFolderId: ById<string | null>
  /** Older entries before the window. */
  itemsHasMoreOlderByFolderId: ById<boolean>
  itemsOlderCursorByFolderId: ById<string | null>
  folderMetaById: ById<CollectFolder>
  itemsById: ById<CollectItem>
  /** Who writes a comment right now, by notebook and ticket. */
  thinking: ById<ById<{ expiresAt: number }>>
  loading: boolean
  folderLoading: boolean
  folderLoadingId: string | null
  itemLoading: boolean
  lastError: string | null
}

export const COLLECT_INITIAL_STATE: CollectState = {
  folders: [],
  itemsByFolderId: {},
  itemsHasMoreByFolderId: {},
  itemsCursorByFolderId: {},
  itemsHasMoreOlderByFolderId: {},
  itemsOlderCursorByFolderId: {},
  folderMetaById: {},
  itemsById: {},
  thinking: {},
  loading: false,
  folderLoading: false,
  folderLoadingId: null,
  itemLoading: false,
  lastError: null,
}
