import { deleteDB, openDB, type DBSchema, type IDBPDatabase } from 'idb'

const NAME = 'couple-selfie-photo-history'

/** A couple photo that was made on this device. */
export interface LocalHistoryPhoto {
  id: string
  /** Epoch milliseconds. */
  createdAt: number
  blob: Blob
  thumb: Blob
  type: string
  size: number
}

/** What one of the two looks like. */
export interface RefPhotoRecord {
  who: 'A' | 'B'
  blob: Blob
  type: string
  updatedAt: number
}

export interface PhotoHistoryDatabase extends DBSchema {
  photos: { key: string; value: LocalHistoryPhoto; indexes: { createdAt: number } }
  refs: { key: RefPhotoRecord['who']; value: RefPhotoRecord }
}

type Connection = IDBPDatabase<PhotoHistoryDatabase>

export async function openHistoryDatabase(): Promise<Connection> {
  try {
    return await openDB<PhotoHistoryDatabase>(NAME, 2, {
      upgrade(database) {
        if (!database.objectStoreNames.contains('photos'))
          database.createObjectStore('photos', { keyPath: 'id' }).createIndex('createdAt', 'createdAt')
        if (!database.objectStoreNames.contains('refs'))
          database.createObjectStore('refs', { keyPath: 'who' })
      },
    })
  } catch (error) {
    throw error ?? new Error('IndexedDB open failed')
  }
}

/** A connection for one piece of work; none stays open, or the database couldn't be deleted. */
export async function withHistoryDatabase<T>(work: (database: Connection) => Promise<T>): Promise<T> {
  const database = await openHistoryDatabase()
  try {
    return await work(database)
  } finally {
    database.close()
  }
}

let isDeleted = false

/** For when the server keeps the photos: once while the page lives, and nothing depends on it. */
export async function deleteHistoryDatabase(): Promise<void> {
  if (isDeleted || typeof indexedDB === 'undefined') return
  isDeleted = true
  try {
    await deleteDB(NAME)
  } catch (error) {
    console.warn('[cw-pose] local photos not deleted', error ?? 'IndexedDB delete failed')
  }
}
