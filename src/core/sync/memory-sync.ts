/*
 * Decides when memories are synced and runs one page at a time. Requests set flags on the shared
 * engine, and a run takes the quiet gate, serves a live request before a backfill and gives the
 * gate back. After a success, a pause leads to the next backfill page if older ones are missing.
 * After a failure a catch-up is owed, which the timer asks for. Until it's configured, the engine
 * counts as inactive.
 */
import { acquireQuietGate, isQuietGateOpen, releaseQuietGate, requeueQuietGate } from './quiet-gate'

/**
 * These are functions so that each page reads the address, token and user of that moment.
 */
export interface MemorySyncConfiguration {
  httpBase: () => string
  getAccessToken: () => string | null
  getUserId: () => string
  isActive: () => boolean
}

export type MemorySyncReason = 'catchup' | 'hint' | 'safety' | 'backfill'

const TIMER_MS = 30_000
const SAFETY_AGE_MS = 300_000
const BACKFILL_PAUSE_MS = 500
const PARTICIPANT = 'memory'

const engine = {
  configuration: null as MemorySyncConfiguration | null,
  running: false,
  liveRequested: false,
  backfillRequested: false,
  moreBackfill: false,
  catchUpOwed: false,
  lastLiveSuccessAt: 0,
  backfillTimer: undefined as ReturnType<typeof setTimeout> | undefined,
  pendingRemovedIds: new Set<string>(),
}

const isActive = () => engine.configuration?.isActive() ?? false

export function configureMemorySync(configuration: MemorySyncConfiguration): void {
  engine.configuration = configuration
}

export function startMemorySyncTimer(): void {
  setInterval(() => {
    if (isActive()) requestMemorySync(engine.catchUpOwed ? 'catchup' : 'safety')
  }, TIMER_MS)
}

/** The removed points that a "sync.hint" names. */
export function memoryRemovedIds(event: Record<string, unknown>): string[] {
  if (!Array.isArray(event.removedIds)) return []
  return event.removedIds.flatMap((id) => (typeof id === 'string' && id.trim() ? [id.trim()] : []))
}

export function requestMemorySync(reason: MemorySyncReason, removedIds: string[] = []): void {
  // Comes before the early returns, so that removed ids are kept even when no run can start.
  for (const id of removedIds) if (id) engine.pendingRemovedIds.add(id)
  if (reason === 'safety') {
    // Before the first live success a safety request does nothing. Later it waits until that
    // success is 300000 ms old, unless a catch-up is owed: at 299999 ms it's dropped, at 300000 ms
    // it goes on.
    const recent = Date.now() - engine.lastLiveSuccessAt < SAFETY_AGE_MS
    if (!engine.lastLiveSuccessAt || (recent && !engine.catchUpOwed)) return
  }
  // No flag is set while the gate is shut; the gate calls its participants when it opens.
  if (!isQuietGateOpen()) return cancelBackfill()
  if (!isActive()) {
    engine.catchUpOwed = true
    return cancelBackfill()
  }
  if (reason === 'backfill') {
    engine.backfillRequested = true
  } else {
    engine.liveRequested = true
    cancelBackfill()
  }
  // The microtask lets other requests of the same turn set their flags first. If two runs get
  // queued, the second returns at once while `running` is set.
  if (!engine.running) queueMicrotask(() => void runMemorySync())
}

function cancelBackfill(): void {
  clearTimeout(engine.backfillTimer)
  engine.backfillTimer = undefined
}

async function runMemorySync(): Promise<void> {
  // `running` is tested first, so a surplus call doesn't land on the gate's waiting list. A
  // refused acquire does, and a later release can then call the participant.
  if (engine.running || !acquireQuietGate(PARTICIPANT)) return
  engine.running = true
  let succeeded = true
  if (engine.liveRequested || engine.backfillRequested) {
    if (!isActive()) engine.catchUpOwed = true
    else if (isQuietGateOpen()) {
      const kind = engine.liveRequested ? 'live' : 'backfill'
      // Cleared before the page is awaited, so that a request arriving meanwhile sets it again and
      // isn't mistaken for served.
      if (kind === 'live') engine.liveRequested = false
      else engine.backfillRequested = false
      succeeded = await syncMemoryPage(kind)
    }
  }
  // Must come before the release, which may call this participant's trigger at once; a request
  // made while this is set queues no run.
  engine.running = false
  // Has to precede the release, which picks from the waiting names. After a failure nothing is
  // queued, so the retry is left to the timer and doesn't loop.
  if (succeeded && engine.liveRequested) requeueQuietGate(PARTICIPANT)
  releaseQuietGate(PARTICIPANT)
  if (succeeded && !engine.liveRequested) scheduleBackfill()
}

function scheduleBackfill(): void {
  if (!engine.moreBackfill || engine.backfillTimer || engine.running || !isActive()) return
  engine.backfillTimer = setTimeout(() => {
    engine.backfillTimer = undefined
    requestMemorySync('backfill')
  }, BACKFILL_PAUSE_MS)
}

async function syncMemoryPage(kind: 'live' | 'backfill'): Promise<boolean> {
  const { configuration } = engine
  const userId = configuration?.getUserId().trim()
  const token = configuration?.getAccessToken()
  let removedIds: string[] = []
  try {
    if (!configuration || !userId || !token) throw new Error('memory_sync_signed_out')
    // The start waits neither for the database nor for what fills it.
    const { fetchMemoryPage, planMemoryPage, storeMemoryPage } = await import('./memory-pages')
    const plan = await planMemoryPage(userId, kind)
    // Only a backfill can have no plan. The pending ids haven't been taken yet and stay for the
    // next page.
    if (!plan) {
      engine.moreBackfill = false
      return true
    }
    // Emptying the set before the request lets ids that arrive during the fetch gather for the
    // next page.
    removedIds = [...engine.pendingRemovedIds]
    engine.pendingRemovedIds.clear()
    const page = await fetchMemoryPage(configuration.httpBase(), token, plan)
    // A page isn't stored once the user has changed during its fetch; the catch below treats it
    // like any other failure.
    if (configuration.getUserId().trim() !== userId) throw new Error('memory_sync_user_changed')

    engine.moreBackfill = await storeMemoryPage(userId, plan, page, removedIds)
    // A backfill page says nothing about how fresh the newest points are, so it doesn't put off
    // the safety sync.
    if (kind === 'live') engine.lastLiveSuccessAt = Date.now()
    engine.catchUpOwed = false
    return true
  } catch {
    // Nothing is lost: the ids go back, and the timer asks for a catch-up.
    for (const id of removedIds) engine.pendingRemovedIds.add(id)
    engine.catchUpOwed = true
    return false
  }
}
