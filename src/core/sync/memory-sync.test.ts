/*
 * Tests the sync from its rules outwards: first the progress calculation, then the page commit on
 * a fake IndexedDB, and last the whole way from the quiet gate through a mocked fetch to the
 * stored progress. Gate and engine are module state, so the last test counts on the earlier ones
 * not having touched them.
 */
import 'fake-indexeddb/auto'
import { openDB } from 'idb'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { commitMemoryPage, readMemoryProgress } from './memory-database'
import { configureMemorySync, requestMemorySync } from './memory-sync'
import { markGatewayFreshConnect, noteGatewayConnected, registerQuietGateParticipant } from './quiet-gate'
import { EPOCH_FLOOR, nextMemorySyncProgress, type MemoryPoint } from './sync-progress'

/**
 * Two-digit seconds make the stamps sort as text: 5 becomes '05' and comes before '10'.
 */
const point = (n: number): MemoryPoint => ({
  id: `p${n}`,
  syncAt: `2026-12-01T00:00:${String(n).padStart(2, '0')}.000000Z`,
})
const cursor = (n: number) => ({ at: point(n).syncAt, id: point(n).id })
/**
 * The cursors are given apart from the items, because the progress rules look only at the number
 * of items and at these two.
 */
const page = (length: number, newest: number, oldest: number) => ({
  items: Array.from({ length }, (_, n) => point(n)),
  newest: cursor(newest),
  oldest: cursor(oldest),
})

test('a full page that leaves a gap opens a backfill down to what was known', () => {
  const first = nextMemorySyncProgress(null, page(100, 50, 10), 'newest')
  expect(first).toEqual({ live: cursor(50), backfill: cursor(10), floor: EPOCH_FLOOR, backfillDone: false })
  // With 99 items the page is one short of full, so nothing older is expected.
  expect(nextMemorySyncProgress(null, page(99, 50, 10), 'newest')).toMatchObject({
    backfill: null,
    backfillDone: true,
  })

  // Known up to 5, and the full page reaches down only to 10. The stretch between is missing, so
  // the backfill starts at 10 and 5 becomes its floor.
  const done = { live: cursor(5), backfill: null, floor: EPOCH_FLOOR, backfillDone: true }
  expect(nextMemorySyncProgress(done, page(100, 50, 10), 'since')).toEqual({
    live: cursor(50),
    backfill: cursor(10),
    floor: cursor(5),
    backfillDone: false,
  })
})

test('a newer stored point stays, a point of the page survives its own removal', async () => {
  const old = { id: 'a', syncAt: '2026-01-01', text: 'old' }
  const fresh = { id: 'a', syncAt: '2026-02-01', text: 'new' }
  await commitMemoryPage('u', [fresh], [], null)
  const stored = async () => (await openDB('velmora-memory-sync', 1)).get('kv', 'm\0u\0a')
  await commitMemoryPage('u', [old], [], null)
  expect(await stored()).toEqual(fresh)
  // The stored copy is newer, yet the old point gets in: the removal is queued first, so the read
  // after it finds nothing to compare with.
  await commitMemoryPage('u', [old], ['a'], null)
  expect(await stored()).toEqual(old)
})

// Functions not listed stay real, among them queueMicrotask, through which the engine starts its
// runs.
beforeEach(() => vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout', 'setInterval', 'Date'] }))
afterEach(() => vi.useRealTimers())

test('the first sync waits for thirty quiet seconds and takes the hints along', async () => {
  const fetched = vi
    .spyOn(globalThis, 'fetch')
    .mockImplementation(async () =>
      Response.json({ items: [point(1)], newest: cursor(1), oldest: cursor(1) }),
    )
  configureMemorySync({
    httpBase: () => 'https://api.test',
    getAccessToken: () => 'token',
    getUserId: () => 'u2',
    isActive: () => true,
  })
  registerQuietGateParticipant('memory', () => requestMemorySync('catchup'))
  markGatewayFreshConnect()
  noteGatewayConnected()
  // The gate is still quiet, so no run starts, but the removed id is kept for the one that
  // follows.
  requestMemorySync('hint', ['gone'])
  vi.advanceTimersByTime(29_000)
  expect(fetched).not.toHaveBeenCalled()
  vi.advanceTimersByTime(1_000)
  vi.useRealTimers()
  await vi.waitFor(async () => expect((await readMemoryProgress('u2'))?.live).toEqual(cursor(1)))
  // One item is no full page, so no backfill comes after it to fetch again.
  expect(fetched).toHaveBeenCalledTimes(1)
})
