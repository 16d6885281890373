import { getAccessToken } from '@/core/session/access'
import { callApi } from '@/platform/call-api'

type Method = 'GET' | 'POST' | 'PATCH' | 'DELETE'

const BASE = '/v1/engagement/'

/** The one road to the notifications' server; every answer of it is JSON. */
export async function engagementRequest<Answer = unknown>(
  method: Method,
  path: string,
  body?: object,
): Promise<Answer> {
  const { ok, status, json } = await callApi(BASE + path, { method, body })
  if (!ok) throw new Error(`engagement API ${status}`)
  return json as Answer
}

/** For news that must still leave when the page is put away. Nobody waits for it. */
export function engagementKeepalive(path: string, body: object): void {
  const keepalive = Boolean(getAccessToken())
  callApi(BASE + path, { method: 'POST', body, keepalive }).catch(() => undefined)
}
