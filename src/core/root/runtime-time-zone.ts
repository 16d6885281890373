import { getAccessToken } from '@/core/session/access'
import { apiOrigin, apiUrl } from '@/platform/api-origin'
import { applySessionInvalidFromClient } from './session-lifecycle'

/** Tells the server where the user's clock stands, so that characters greet at the right hour. */
export async function syncRuntimeTimezone({ logoutOnUnauthorized = true } = {}): Promise<void> {
  const token = getAccessToken()
  const timezone = Intl.DateTimeFormat().resolvedOptions().timeZone
  if (!token || !apiOrigin() || !timezone) return
  const response = await fetch(apiUrl('/v1/user/runtime-context/timezone'), {
    method: 'PUT',
    headers: { Authorization: `Bearer ${token}`, 'Content-Type': 'application/json' },
    body: JSON.stringify({ timezone }),
  })
  if (response.status === 401) {
    if (logoutOnUnauthorized && getAccessToken() === token) applySessionInvalidFromClient()
    return
  }
  if (!response.ok) throw new Error(`runtime_timezone_sync_failed:${response.status}`)
}
