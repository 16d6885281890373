/*
 * Keeps a page-wide mark, with its reason, that the page should be reloaded, and installs the
 * listeners and timers that set it. One way to it compares the deployed build id with the page's
 * own; the other judges errors that look like a failed chunk load. Once set, the mark stays until
 * the page is gone, and nothing here reloads by itself.
 */
import { readonly, ref } from 'vue'
import { clientBuildId } from '@/platform/build-id'
import { fetchDeployedVersion, isDeploymentReachable } from '@/ui/stack/stale-chunk'

export type RefreshReason = 'version_changed' | 'chunk_load_failed'

const CHECK_MS = 60_000
const FIRST_CHECK_MS = 3000
const CHUNK_ERRORS = [
  'Failed to fetch dynamically imported module',
  'Importing a module script failed',
  'error loading dynamically imported module',
  'Loading chunk',
  'ChunkLoadError',
  'Unable to preload CSS',
]

const refreshRequired = ref(false)
const refreshReason = ref<RefreshReason | null>(null)

export function useVersionRefresh() {
  return {
    currentBuildId: clientBuildId,
    refreshRequired: readonly(refreshRequired),
    refreshReason: readonly(refreshReason),
  }
}

export function markRefreshRequired(reason: RefreshReason): void {
  // The first reason stands: a chunk that fails after 'version_changed' alters nothing.
  if (refreshRequired.value) return
  // Set before the flag, so that whoever reacts to the flag finds the reason in place.
  refreshReason.value = reason
  refreshRequired.value = true
}

export function isChunkLoadError(error: unknown): boolean {
  const text = error instanceof Error ? error.message : String(error)
  // Matches a part of the message, as the rest varies: "Loading chunk 7 failed" is found by
  // 'Loading chunk'.
  return CHUNK_ERRORS.some((known) => text.includes(known))
}

export async function checkVersionJson(): Promise<void> {
  if (refreshRequired.value) return
  const response = await fetchDeployedVersion()
  if (!response.ok) return
  const { buildId } = (await response.json()) as { buildId?: unknown }
  // A build id that is missing, blank or not a string counts as unknown, not as a new version.
  const deployed = typeof buildId === 'string' ? buildId.trim() : ''
  if (deployed && deployed !== clientBuildId) markRefreshRequired('version_changed')
}

/** Without a connection modules fail to load too; only a server that answers makes the page stale. */
async function judgeChunkError(error: unknown): Promise<void> {
  if (!isChunkLoadError(error)) return
  if (await isDeploymentReachable()) markRefreshRequired('chunk_load_failed')
}

export function installVersionWatch(): () => void {
  // A check that fails, say offline, must not end as an unhandled rejection, which onRejection
  // would then have to judge.
  const quietly = (work: Promise<void>) => void work.catch(() => undefined)
  const check = () => quietly(checkVersionJson())
  // An error event may come without an error object; its message is judged then.
  const onError = ({ error, message }: ErrorEvent) => quietly(judgeChunkError(error ?? message))
  const onRejection = ({ reason }: PromiseRejectionEvent) => quietly(judgeChunkError(reason))
  const onVisibility = () => document.visibilityState === 'visible' && check()

  window.addEventListener('error', onError)
  window.addEventListener('unhandledrejection', onRejection)
  window.addEventListener('focus', check)
  document.addEventListener('visibilitychange', onVisibility)
  const interval = setInterval(check, CHECK_MS)
  setTimeout(check, FIRST_CHECK_MS)
  return () => {
    window.removeEventListener('error', onError)
    window.removeEventListener('unhandledrejection', onRejection)
    window.removeEventListener('focus', check)
    document.removeEventListener('visibilitychange', onVisibility)
    clearInterval(interval)
  }
}

export function reloadForNewVersion(): void {
  window.location.reload()
}
