const LIMIT_MS = 1500
const FALLBACK_MS = 300

/** At the next idle moment, soon at the latest. */
export function runWhenIdle(task: () => void): void {
  if (typeof window.requestIdleCallback === 'function')
    window.requestIdleCallback(task, { timeout: LIMIT_MS })
  else setTimeout(task, FALLBACK_MS)
}
