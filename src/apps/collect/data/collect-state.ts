export interface CollectState {
  folders: unknown[]
  itemsByFolderId: Record<string, unknown[]>
  itemsHasMoreByFolderId: Record<string, boolean>
  itemsCursorByFolderId: Record<string, string | null>
  itemsHasMoreOlderByFolderId: Record<string, boolean>
  itemsOlderCursorByFolderId: Record<string, string | null>
  folderMetaById: Record<string, unknown>
  itemsById: Record<string, unknown>
  thinking: Record<string, Record<string, { expiresAt: number }>>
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
