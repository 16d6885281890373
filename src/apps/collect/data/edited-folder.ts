import type { CollectFolderInput } from './change-inputs'
import type { CollectCoverItem, CollectFolder } from './collect-records'
import type { CollectState } from './collect-state'
import { normalizeCollectFolder } from './normalize-folder'

/** The notebook as the user has just edited it, until the server's copy is there. */
export function editedFolder(
  { folders, folderMetaById }: CollectState,
  folderId: string,
  input: CollectFolderInput,
): Pick<CollectState, 'folders' | 'folderMetaById'> {
  const listed = folders.find(({ id }) => id === folderId)
  const meta = folderMetaById[folderId]
  const old: CollectFolder = meta ?? listed ?? normalizeCollectFolder({ id: folderId })
  const coverLayout = withKnownPhotos(input.coverLayout, (listed ?? old).coverLayout)
  const change = { ...input, coverLayout }
  return {
    folders: folders.map((folder) => (folder.id === folderId ? { ...folder, ...change } : folder)),
    folderMetaById: { ...folderMetaById, [folderId]: { ...old, ...change, id: folderId } },
  }
}

/** What is sent names photos only by their key; those that were there before can still be shown. */
function withKnownPhotos(layout: CollectCoverItem[], before: CollectCoverItem[]): CollectCoverItem[] {
  const urls = new Map(before.flatMap((item) => (item.kind === 'photo' ? [[item.objectKey, item.url]] : [])))
  return layout.map((item) =>
    item.kind === 'photo' ? { ...item, url: urls.get(item.objectKey) ?? null } : item,
  )
}
