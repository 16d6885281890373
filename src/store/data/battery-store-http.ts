import { deviceTimeZone } from '@/core/profile/device-time-zone'
import { getAccessToken } from '@/core/session/access'
import { apiUrl } from '@/platform/api-origin'

/** A refusal of the battery store. */
export class BatteryStoreApiError extends Error {
  override readonly name = 'BatteryStoreApiError'

  constructor(
    message: string,
    readonly status: number,
    readonly code: string,
    readonly detail: unknown,
  ) {
    super(message)
  }
}

/** The one road to the store's endpoints. */
export async function batteryStoreFetch<Answer>(path: string, options: RequestInit = {}): Promise<Answer> {
  const token = getAccessToken()
  if (!token) throw new Error('battery_store_unauthorized')
  const headers = new Headers(options.headers)
  headers.set('Authorization', `Bearer ${token}`)
  headers.set('X-User-Timezone', deviceTimeZone())
  if (options.body && !headers.has('Content-Type')) headers.set('Content-Type', 'application/json')
  const response = await fetch(apiUrl(path), { ...options, headers })
  const body = readBody(await response.text(), response.status)
  if (!response.ok) throw refusal(response.status, body)
  return body as Answer
}

function readBody(text: string, status: number): unknown {
  if (!text) return undefined
  try {
    return JSON.parse(text)
  } catch {
    return { message: text || `battery_store_http_${status}` }
  }
}

function refusal(status: number, body: unknown): BatteryStoreApiError {
  const { error, message, detail } = (body ?? {}) as { error?: unknown; message?: unknown; detail?: unknown }
  const code = typeof error === 'string' ? error : `battery_store_http_${status}`
  const said = typeof message === 'string' && message ? message : code
  return new BatteryStoreApiError(said, status, code, detail ?? body)
}
