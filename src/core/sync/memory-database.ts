/*
 * Stores the sync progress and the memory points of each user in one IndexedDB store, where the
 * first part of a key tells the two kinds apart. The callers share one connection. Points and
 * progress are written in the same transaction, so the progress can't claim a page that wasn't
 * stored.
 */
import { openDB, type IDBPDatabase } from 'idb'
import { readProgress, type MemoryPoint, type MemorySyncProgress } from './sync-progress'

const STORE = 'kv'
/**
 * Keeps users apart whose ids begin alike: the prefix for 'u' ends in the separator and so doesn't
 * match a key of 'u2'.
 */
const SEPARATOR = '\0'

let opening: Promise<IDBPDatabase> | null = null

function database(): Promise<IDBPDatabase> {
  // Keeps the promise and not the database, so that calls made during opening share it.
  opening ??= openDB('velmora-memory-sync', 1, {
    upgrade(db) {
      if (!db.objectStoreNames.contains(STORE)) db.createObjectStore(STORE)
    },
  })
  return opening
}

const progressKey = (userId: string) => ['p', userId].join(SEPARATOR)
const pointKey = (userId: string, pointId: string) => ['m', userId, pointId].join(SEPARATOR)

export async function readMemoryProgress(userId: string): Promise<MemorySyncProgress | null> {
  return readProgress(await (await database()).get(STORE, progressKey(userId)))
}

/** One page, whole or not at all: its points, the removals and the progress that goes with them. */
export async function commitMemoryPage(
  userId: string,
  items: MemoryPoint[],
  removedIds: string[],
  progress: MemorySyncProgress | null,
): Promise<void> {
  const transaction = (await database()).transaction(STORE, 'readwrite')
  const { store } = transaction
  // The removals come first; a point of the page is written once its stored copy has been read.
  const removals = removedIds.map((id) => store.delete(pointKey(userId, id)))
  // Await nothing but requests of this transaction in here. IndexedDB commits a transaction once
  // it has no request left, and a put after that would fail.
  const writes = items.map(async (item) => {
    const stored = (await store.get(pointKey(userId, item.id))) as Partial<MemoryPoint> | undefined
    // Stamps are compared as text, which needs one format throughout. An equal stamp overwrites
    // the stored copy.
    const isNewer = typeof stored?.syncAt === 'string' && stored.syncAt > item.syncAt
    if (!isNewer) await store.put(item, pointKey(userId, item.id))
  })
  const mark = progress ? store.put(progress, progressKey(userId)) : store.delete(progressKey(userId))
  await Promise.all([...removals, ...writes, mark, transaction.done])
}

export async function eraseMemoriesOf(userId: string): Promise<void> {
  const { store, done } = (await database()).transaction(STORE, 'readwrite')
  const points = IDBKeyRange.bound(pointKey(userId, ''), pointKey(userId, '\uffff'))
  await Promise.all([store.delete(progressKey(userId)), store.delete(points), done])
}
