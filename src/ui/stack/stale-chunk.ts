import { SessionStorageAdapter } from '@/platform/storage'

const STALE_CHUNK =
  /Failed to fetch dynamically imported module|Importing a module script failed|ChunkLoadError|Loading chunk \S+ failed/i
const RELOAD_USED_KEY = 'cw:async-page-boundary:stale-chunk-reload-used'
const REACH_TIMEOUT_MS = 3000

/** What is deployed now, past every cache. */
export function fetchDeployedVersion(signal?: AbortSignal): Promise<Response> {
  const address = new URL('./version.json', document.baseURI)
  address.searchParams.set('t', String(Date.now()))
  return fetch(address, { cache: 'no-store', headers: { Accept: 'application/json' }, signal })
}

/**
 * Whether the server that holds the pages answers. A chunk that is gone after a new release and a lost connection
 * give the same error, but only the former is mended by loading the document anew.
 */
export async function isDeploymentReachable(): Promise<boolean> {
  try {
    return (await fetchDeployedVersion(AbortSignal.timeout(REACH_TIMEOUT_MS))).ok
  } catch {
    return false
  }
}

/** Whether loading the document anew would help; true at most once a browser session. */
export async function claimStaleChunkReload(errorText: string): Promise<boolean> {
  if (!STALE_CHUNK.test(errorText) || isReloadUsed() || !(await isDeploymentReachable())) return false
  try {
    new SessionStorageAdapter().setItem(RELOAD_USED_KEY, '1')
    return true
  } catch {
    return false
  }
}

function isReloadUsed(): boolean {
  try {
    return new SessionStorageAdapter().getItem(RELOAD_USED_KEY) === '1'
  } catch {
    return true
  }
}
