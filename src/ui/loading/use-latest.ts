import { onScopeDispose } from 'vue'

/**
 * For answers of which only the last one counts: each call ends the run before it, and so does the end of the scope.
 * An answer whose signal is aborted comes too late.
 */
export function useLatest(): () => AbortSignal {
  let latest: AbortController | undefined
  let hasEnded = false
  onScopeDispose(() => {
    hasEnded = true
    latest?.abort()
  })
  return () => {
    latest?.abort()
    latest = new AbortController()
    if (hasEnded) latest.abort()
    return latest.signal
  }
}
