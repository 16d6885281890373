/*
 * Reports the time zone name the runtime resolves for the signed-in user, does nothing when the
 * token, API origin or zone is missing, and throws on any failed status except 401.
 */
import { getAccessToken } from '@/core/session/access'
import { apiOrigin } from '@/platform/api-origin'
import { callApi } from '@/platform/call-api'
import { applySessionInvalidFromClient } from './session-lifecycle'

/** Tells the server where the user's clock stands, so that characters greet at the right hour. */
export async function syncRuntimeTimezone({ logoutOnUnauthorized = true } = {}): Promise<void> {
  const token = getAccessToken()
  const timezone = Intl.DateTimeFormat().resolvedOptions().timeZone
  if (!token || !apiOrigin() || !timezone) return
  const call = { method: 'PUT', body: { timezone } } as const
  const { ok, status } = await callApi('/v1/user/runtime-context/timezone', call)
  if (status === 401) {
    // A late 401 may belong to a token that has since been replaced; it must not end the new
    // session.
    if (logoutOnUnauthorized && getAccessToken() === token) applySessionInvalidFromClient()
    return
  }
  if (!ok) throw new Error(`runtime_timezone_sync_failed:${status}`)
}
