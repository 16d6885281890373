/*
 * Carries out one page of the memory sync in three steps: plan a direction from the stored
 * progress, fetch from there, then store the points with the progress that follows. Fetching and
 * storing must get the same plan, because the next progress is worked out from the one the query
 * was built on.
 */
import { callApi } from '@/platform/call-api'
import { listOf } from '@/platform/read-values'
import { commitMemoryPage, readMemoryProgress } from './memory-database'
import {
  nextMemorySyncProgress,
  pageQuery,
  readCursor,
  type MemoryPage,
  type MemoryPoint,
  type MemorySyncProgress,
  type SyncDirection,
} from './sync-progress'

export interface MemoryPagePlan {
  direction: SyncDirection
  progress: MemorySyncProgress | null
}

/** Where the user's next page begins; null when nothing older is left to fetch. */
export async function planMemoryPage(
  userId: string,
  kind: 'live' | 'backfill',
): Promise<MemoryPagePlan | null> {
  const progress = await readMemoryProgress(userId)
  if (kind === 'backfill') {
    // A backfill needs a cursor to walk down from.
    return progress?.backfill && !progress.backfillDone ? { direction: 'before', progress } : null
  }
  if (!progress?.live) return { direction: 'newest', progress }
  // While a backfill is open, 'after' leaves its cursor and floor alone. Once it's done, 'since'
  // is used, whose full page may open a new one.
  return { direction: progress.backfillDone ? 'since' : 'after', progress }
}

export async function fetchMemoryPage(
  httpBase: string,
  token: string,
  { direction, progress }: MemoryPagePlan,
): Promise<MemoryPage> {
  const path = `${httpBase}/v1/sync/memory/changes?${pageQuery(direction, progress)}`
  const { ok, status, fields } = await callApi(path, { token })
  if (!ok) throw new Error(`memory_sync_http_${status}`)
  const { items, newest, oldest } = fields
  return {
    items: listOf(items) as MemoryPoint[],
    newest: readCursor(newest),
    oldest: readCursor(oldest),
  }
}

/** Answers whether older pages are still missing. */
export async function storeMemoryPage(
  userId: string,
  { direction, progress }: MemoryPagePlan,
  page: MemoryPage,
  removedIds: string[],
): Promise<boolean> {
  // The new progress goes into the same transaction as the points. If that fails, the next plan
  // starts from the old place again.
  const next = nextMemorySyncProgress(progress, page, direction)
  await commitMemoryPage(userId, page.items, removedIds, next)
  return Boolean(next?.backfill && !next.backfillDone)
}
