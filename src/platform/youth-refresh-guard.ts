import { SessionStorageAdapter } from './storage'

/** How long the server may still speak of the youth mode that it has just ended. */
export const YOUTH_DISABLE_GRACE_MS = 90_000

export type YouthRefreshBlockReason = 'would_clear_youth_lock' | 'disable_grace_stale_youth_on'

export function isYouthModeEnabled(uiPrefs: unknown): boolean {
  const youthMode: unknown = Object(Object(uiPrefs).youthMode)
  return Reflect.get(youthMode as object, 'enabled') === true
}

/** On a phone only the youth mode's own screens switch it; a late answer of the server doesn't. */
export function youthRefreshBlockReason(
  currentPrefs: unknown,
  nextPrefs: unknown,
  nativeShell: boolean,
  { graceUntilMs = 0, nowMs = Date.now() }: { graceUntilMs?: number; nowMs?: number } = {},
): YouthRefreshBlockReason | null {
  if (!nativeShell) return null
  const current = isYouthModeEnabled(currentPrefs)
  const next = isYouthModeEnabled(nextPrefs)
  if (current && !next) return 'would_clear_youth_lock'
  return !current && next && nowMs < graceUntilMs ? 'disable_grace_stale_youth_on' : null
}

/** The window after a confirmed end of the youth mode. It survives a reload of the page. */
export function createYouthDisableGrace(storage = new SessionStorageAdapter()) {
  let deadline = 0
  const keyOf = (userId: string) => `cw.youthMode.disableGraceUntil:${userId}`

  function startYouthDisableGrace(userId: string): void {
    deadline = Date.now() + YOUTH_DISABLE_GRACE_MS
    ignoringStore(() => storage.setItem(keyOf(userId), String(deadline)))
  }

  function clearYouthDisableGrace(userId: string): void {
    deadline = 0
    ignoringStore(() => storage.removeItem(keyOf(userId)))
  }

  function restoreYouthDisableGrace(userId: string): void {
    deadline = storedDeadline(userId)
  }

  function storedDeadline(userId: string): number {
    if (!userId) return 0
    try {
      const stored = storage.getItem(keyOf(userId))
      if (stored === null) return 0
      const until = Number(stored)
      if (Number.isFinite(until) && until > Date.now()) return until
      storage.removeItem(keyOf(userId))
    } catch {
      // without a store only this page's own deadline counts
    }
    return 0
  }

  return {
    startYouthDisableGrace,
    clearYouthDisableGrace,
    restoreYouthDisableGrace,
    graceUntil: (userId: string) => Math.max(deadline, storedDeadline(userId)),
  }
}

function ignoringStore(work: () => void): void {
  try {
    work()
  } catch {
    // the deadline in memory holds until the page ends
  }
}
