import { openDB, type IDBPDatabase } from 'idb'
import { readProgress, type MemoryPoint, type MemorySyncProgress } from './sync-progress'

const STORE = 'kv'
const SEPARATOR = '\0'

let opening: Promise<IDBPDatabase> | null = null

function database(): Promise<IDBPDatabase> {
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
  removedIds: Iterable<string>,
  progress: MemorySyncProgress | null,
): Promise<void> {
  const transaction = (await database()).transaction(STORE, 'readwrite')
  const { store } = transaction
  const writes: Promise<unknown>[] = []
  for (const id of removedIds) writes.push(store.delete(pointKey(userId, id)))
  const known = items.map((item) => store.get(pointKey(userId, item.id)))
  const stored = (await Promise.all(known)) as (Partial<MemoryPoint> | undefined)[]
  items.forEach((item, index) => {
    const { syncAt } = stored[index] ?? {}
    if (typeof syncAt !== 'string' || syncAt <= item.syncAt)
      writes.push(store.put(item, pointKey(userId, item.id)))
  })
  writes.push(progress ? store.put(progress, progressKey(userId)) : store.delete(progressKey(userId)))
  await Promise.all([...writes, transaction.done])
}
