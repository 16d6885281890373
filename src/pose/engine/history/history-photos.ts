/*
 * Stores finished photos with a thumbnail in IndexedDB, and lists and deletes them. Each operation
 * opens its own connection through withHistoryDatabase. Adding also trims the store to
 * HISTORY_LIMIT in the same transaction, so both happen or neither does.
 */
import { withHistoryDatabase, type LocalHistoryPhoto } from './history-database'
import { makeThumbnail } from './make-thumbnail'

export const HISTORY_LIMIT = 50

interface NewPhoto {
  blob: Blob
  thumb?: Blob | null
  createdAt?: number
}

/** Keeps the photo, and of all photos only the newest. */
export async function addPhoto({
  blob,
  thumb,
  createdAt = Date.now(),
}: NewPhoto): Promise<LocalHistoryPhoto> {
  if (!blob) throw new Error('addPhoto: blob required')
  const photo: LocalHistoryPhoto = {
    id: `${createdAt}-${Math.random().toString(36).slice(2, 10)}`,
    createdAt,
    blob,
    thumb: thumb ?? (await makeThumbnail(blob)),
    type: blob.type || 'image/png',
    size: blob.size,
  }
  await withHistoryDatabase(async (database) => {
    const transaction = database.transaction('photos', 'readwrite')
    const { store } = transaction
    const trim = async () => {
      // The index yields the ids oldest first, so the surplus is at the front: of 53 ids the first
      // 3 go.
      const ids = await store.index('createdAt').getAllKeys()
      await Promise.all(ids.slice(0, Math.max(0, ids.length - HISTORY_LIMIT)).map((id) => store.delete(id)))
    }
    // The put is requested before the trim reads the ids, so the new photo counts too. If it is
    // older than the 50 already there, it is itself removed, though still returned.
    await Promise.all([store.put(photo), trim(), transaction.done])
  })
  return photo
}

/** Newest first. */
export const listHistoryPhotos = (): Promise<LocalHistoryPhoto[]> =>
  withHistoryDatabase(async (database) => (await database.getAllFromIndex('photos', 'createdAt')).reverse())

export const deleteHistoryPhoto = (id: string): Promise<void> =>
  withHistoryDatabase((database) => database.delete('photos', id))
