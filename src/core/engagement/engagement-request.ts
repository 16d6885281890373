import { getAccessToken } from '@/core/session/access'
import { apiUrl } from '@/platform/api-origin'

type Method = 'GET' | 'POST' | 'PATCH' | 'DELETE'

function send(method: Method, path: string, body?: object, options?: RequestInit): Promise<Response> {
  const token = getAccessToken()
  return fetch(apiUrl(`/v1/engagement/${path}`), {
    ...options,
    method,
    headers: {
      ...(token && { Authorization: `Bearer ${token}` }),
      ...(body && { 'Content-Type': 'application/json' }),
    },
    body: body && JSON.stringify(body),
  })
}

/** The one road to the notifications' server; every answer of it is JSON. */
export async function engagementRequest<Answer = unknown>(
  method: Method,
  path: string,
  body?: object,
): Promise<Answer> {
  const response = await send(method, path, body)
  if (!response.ok) throw new Error(`engagement API ${response.status}`)
  return response.json()
}

/** For news that must still leave when the page is put away. Nobody waits for it. */
export function engagementKeepalive(path: string, body: object): void {
  const ordinary = () => void engagementRequest('POST', path, body).catch(() => undefined)
  if (!getAccessToken()) return ordinary()
  try {
    send('POST', path, body, { keepalive: true }).catch(() => undefined)
  } catch {
    ordinary() // some web views refuse such requests at once
  }
}
