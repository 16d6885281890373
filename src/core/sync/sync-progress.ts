/** A place in the change feed; both texts sort as they stand. */
export interface SyncCursor {
  at: string
  id: string
}

/**
 * `live` is the newest place known. `backfill` is how far down the open gap has been fetched, and
 * `floor` is where that gap ends.
 */
export interface MemorySyncProgress {
  live: SyncCursor | null
  backfill: SyncCursor | null
  floor: SyncCursor
  backfillDone: boolean
}

export interface MemoryPoint {
  id: string
  syncAt: string
}

export interface MemoryPage {
  items: MemoryPoint[]
  newest: SyncCursor | null
  oldest: SyncCursor | null
}

export type SyncDirection = 'newest' | 'after' | 'since' | 'before'

export const SYNC_PAGE_SIZE = 100
export const EPOCH_FLOOR: SyncCursor = {
  at: '1970-01-01T00:00:00.000000Z',
  id: '00000000-0000-0000-0000-000000000000',
}

/**
 * Half a cursor is no place to start from, so a missing or empty text makes the whole cursor null.
 */
export function readCursor(value: unknown): SyncCursor | null {
  const { at, id } = (value ?? {}) as Partial<SyncCursor>
  return typeof at === 'string' && at && typeof id === 'string' && id ? { at, id } : null
}

/**
 * An absent cursor is allowed, a damaged one isn't: without `live` the record stands, but a `live`
 * that has only `at` turns the whole record into null, and the sync begins again with the newest
 * page.
 */
export function readProgress(value: unknown): MemorySyncProgress | null {
  const raw = (value ?? {}) as Partial<MemorySyncProgress>
  const floor = readCursor(raw.floor)
  const live = readCursor(raw.live)
  const backfill = readCursor(raw.backfill)
  if (typeof raw.backfillDone !== 'boolean' || !floor) return null
  if ((raw.live && !live) || (raw.backfill && !backfill)) return null
  return { live, backfill, floor, backfillDone: raw.backfillDone }
}

/**
 * The id decides between equal stamps, so points of the same instant still have a fixed order.
 */
const isAfter = (a: SyncCursor, b: SyncCursor): boolean => a.at > b.at || (a.at === b.at && a.id > b.id)

/** Where the next page of a direction begins, as the server wants it. */
export function pageQuery(direction: SyncDirection, progress: MemorySyncProgress | null): URLSearchParams {
  const query = new URLSearchParams({ limit: String(SYNC_PAGE_SIZE) })
  const add = (name: string, cursor: SyncCursor | null | undefined) => {
    if (!cursor) return
    query.set(name, cursor.at)
    query.set(`${name}Id`, cursor.id)
  }
  // 'newest' matches neither branch and sends the limit alone. The others send each cursor as two
  // parameters, such as `since` and `sinceId`.
  if (direction === 'after' || direction === 'since') add(direction, progress?.live)
  if (direction === 'before') {
    add('before', progress?.backfill)
    add('floor', progress?.floor)
  }
  return query
}

/**
 * Live pages move `live` up. A full page that doesn't reach what was known leaves a gap, which a backfill
 * then walks down, page by page, to its floor.
 */
export function nextMemorySyncProgress(
  current: MemorySyncProgress | null,
  { items, newest, oldest }: MemoryPage,
  direction: SyncDirection,
): MemorySyncProgress | null {
  const { live = null, backfill = null, floor = EPOCH_FLOOR, backfillDone = false } = current ?? {}
  const full = items.length >= SYNC_PAGE_SIZE
  if (direction === 'before') {
    // A page of 100 moves the cursor down to its oldest point; one of 99, or one without an oldest
    // point, ends the backfill. `live` stays where it is.
    return full && oldest
      ? { live, backfill: oldest, floor, backfillDone: false }
      : { live, backfill: null, floor, backfillDone: true }
  }
  // Without a newest point nothing has moved. On a first sync that keeps the progress null, so the
  // next one asks for the newest page again.
  if (!newest) return current
  // `live` doesn't move back when a page brings only older points.
  const newLive = !live || isAfter(newest, live) ? newest : live
  // Even a full page opens no gap here, since a backfill may be open already and there is room for
  // one only.
  if (direction === 'after') return { live: newLive, backfill, floor, backfillDone }
  if (direction === 'since') {
    // There is a gap only if the page is full and its oldest point lies above the old `live`. With
    // 5 known and a page from 50 to 10, the backfill runs from 10 to 5; had the page reached 5, it
    // would be done. The floor is the old `live`, not the new one.
    return full && oldest && live && isAfter(oldest, live)
      ? { live: newLive, backfill: oldest, floor: live, backfillDone: false }
      : { live: newLive, backfill: null, floor, backfillDone: true }
  }
  // Nothing known bounds this page from below, so the floor goes back to the epoch.
  return full && oldest
    ? { live: newLive, backfill: oldest, floor: EPOCH_FLOOR, backfillDone: false }
    : { live: newLive, backfill: null, floor: EPOCH_FLOOR, backfillDone: true }
}
