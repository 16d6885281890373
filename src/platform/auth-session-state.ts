import { computed, shallowRef } from 'vue'
import { LocalStorageAdapter } from './storage'

/** What the server issued at login. */
export interface AuthSession {
  accessToken: string
  userId: string
}

const KEY = 'corvane_auth_v1'
const storage = new LocalStorageAdapter()
const session = shallowRef(readStoredSession())

/** For screens and watchers. */
export const authSession = computed(() => session.value)

export function getAuthSession(): AuthSession | null {
  return session.value
}

export function hasAuthSession(): boolean {
  return session.value !== null
}

export function setAuthSession(next: AuthSession | null): void {
  const former = session.value
  session.value = next
  try {
    if (next) storage.setItem(KEY, JSON.stringify({ accessToken: next.accessToken, userId: next.userId }))
    // Somebody else may have signed in meanwhile in another tab.
    else if (!former || readStoredSession()?.accessToken === former.accessToken) storage.removeItem(KEY)
  } catch {
    // the session then lasts as long as the page
  }
}

function readStoredSession(): AuthSession | null {
  try {
    const stored: unknown = JSON.parse(storage.getItem(KEY) ?? 'null')
    if (typeof stored !== 'object' || stored === null) return null
    const { accessToken, userId } = stored as Record<string, unknown>
    if (typeof accessToken !== 'string' || typeof userId !== 'string') return null
    return accessToken && userId ? { accessToken, userId } : null
  } catch {
    return null // unreadable counts as signed out
  }
}
