/*
 * Provides the store behind the archive: an IndexedDB database opened once and shared, or a memory
 * store if opening fails or takes too long. Rows, tails and page infos lie in one object store
 * under text keys, so a conversation is read or deleted as a range of keys. An index over
 * conversation and time finds recent rows without reading them all.
 */
import { openDB, type IDBPDatabase } from 'idb'
import { rejectAfter } from '@/platform/within'
import { MemoryKvStore, type ArchiveChange, type ArchiveKvStore, type ArchiveRecord } from './kv-store'

const DATABASE = 'velmora-wechat-archive'
const STORE = 'kv'
const BY_TIME = 'conversationTime'
const OPEN_TIMEOUT_MS = 5000

/**
 * Holds the promise, not the store, so callers that come while it is opening share one attempt.
 */
let opened: Promise<ArchiveKvStore> | null = null

/** Opened on first use; where that fails, memory takes the database's place until the page ends. */
export function getChatArchiveStore(): Promise<ArchiveKvStore> {
  opened ??= openChatArchive(() => (opened = null)).catch((error: unknown) => {
    console.warn('[chat-archive] kept in memory only:', error)
    return new MemoryKvStore()
  })
  return opened
}

/** Systems close the database of a page that slept for long; the next use opens it again. */
export async function openChatArchive(onClosed: () => void): Promise<ArchiveKvStore> {
  if (typeof indexedDB === 'undefined') throw new Error('indexeddb_unavailable')
  try {
    const opening = openDB(DATABASE, 1, {
      upgrade(db) {
        if (db.objectStoreNames.contains(STORE)) return
        // Keys are passed separately on each write. Only values with both fields enter the index,
        // which leaves out tails and page infos.
        db.createObjectStore(STORE).createIndex(BY_TIME, ['conversationLocalId', 'createdAt'])
      },
      terminated: onClosed,
    })
    // Some phones never answer the first opening, and every chat waits for its saved messages.
    const database = await rejectAfter(opening, OPEN_TIMEOUT_MS, 'indexeddb_open_failed')
    return new DatabaseKvStore(database)
  } catch (error) {
    // An empty rejection gets a reason, so the caller's warning has something to show.
    throw error ?? new Error('indexeddb_open_failed')
  }
}

class DatabaseKvStore implements ArchiveKvStore {
  constructor(private readonly database: IDBPDatabase) {}

  get(key: string): Promise<unknown> {
    return this.database.get(STORE, key)
  }

  async put(key: string, value: unknown): Promise<void> {
    await this.database.put(STORE, value, key)
  }

  del(key: string): Promise<void> {
    return this.database.delete(STORE, key)
  }

  async listPrefix(prefix: string): Promise<ArchiveRecord[]> {
    const { store } = this.database.transaction(STORE)
    // Both requests belong to one transaction, so no write falls between them and key i matches
    // value i.
    const [keys, values] = await Promise.all([store.getAllKeys(under(prefix)), store.getAll(under(prefix))])
    return toRecords(keys, values)
  }

  deletePrefix(prefix: string): Promise<void> {
    return this.database.delete(STORE, under(prefix))
  }

  async change(changes: readonly ArchiveChange[]): Promise<void> {
    if (!changes.length) return
    const { store, done } = this.database.transaction(STORE, 'readwrite')
    const writes = changes.map((each) =>
      'value' in each ? store.put(each.value, each.key) : store.delete(each.key),
    )
    // The writes succeeding isn't enough: done resolves once the transaction has committed.
    await Promise.all([...writes, done])
  }

  async listSince(prefix: string, conversationLocalId: string, createdAt: string): Promise<ArchiveRecord[]> {
    const { store } = this.database.transaction(STORE)
    // Databases of earlier versions have no such index.
    if (!store.indexNames.contains(BY_TIME)) return this.listPrefix(prefix)
    // The range ends with an empty array, which IndexedDB sorts after every string, so it takes in
    // all later times. Cut to the second, 10:00:05.000Z becomes 10:00:05, which sorts before both
    // 10:00:05Z and 10:00:05.000Z.
    const index = store.index(BY_TIME)
    // To the second: times are written with and without fractions.
    const range = IDBKeyRange.bound(
      [conversationLocalId, createdAt.slice(0, 'YYYY-MM-DDTHH:mm:ss'.length)],
      [conversationLocalId, []],
    )
    const [keys, values] = await Promise.all([index.getAllKeys(range), index.getAll(range)])
    // The index knows no owner, so rows of other users or personas with the same conversation id
    // are dropped here.
    return toRecords(keys, values).filter(({ key }) => key.startsWith(prefix))
  }
}

/**
 * Covers the keys that begin with the prefix, as the upper end sorts after ordinary characters
 * that follow it.
 */
const under = (prefix: string) => IDBKeyRange.bound(prefix, `${prefix}\uffff`)

function toRecords(keys: IDBValidKey[], values: unknown[]): ArchiveRecord[] {
  return keys.map((key, index) => ({ key: String(key), value: values[index] }))
}
