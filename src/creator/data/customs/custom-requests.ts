import { isJson } from '@/characters/data/characters-http'
import { getAccessToken } from '@/core/session/access'
import { apiUrl } from '@/platform/api-origin'
import type { WriterCustomOp } from './custom-library'

const PATH = '/v1/me/writer-customs'

/** `retry` ends the sending for now; `hold` lets what comes after it go first. */
export type WriterCustomSyncStatus = { status: 'ok'; library?: unknown } | { status: 'retry' | 'hold' }

async function request(method: string, path = '', body?: object): Promise<WriterCustomSyncStatus> {
  const token = getAccessToken()
  if (!token) return { status: 'retry' }
  try {
    const response = await fetch(apiUrl(PATH + path), {
      method,
      headers: { Authorization: `Bearer ${token}`, ...(body && { 'Content-Type': 'application/json' }) },
      body: body && JSON.stringify(body),
    })
    if (method === 'DELETE' && response.status === 404) return { status: 'ok' }
    if ([400, 404, 409].includes(response.status)) return { status: 'hold' }
    const answer: unknown = response.ok ? await response.json() : null
    return isJson(answer) && isJson(answer.library)
      ? { status: 'ok', library: answer.library }
      : { status: 'retry' }
  } catch {
    return { status: 'retry' } // offline: the change stays queued
  }
}

export const fetchWriterCustoms = () => request('GET')

export function sendWriterCustomOp(op: WriterCustomOp): Promise<WriterCustomSyncStatus> {
  const path = `/${encodeURIComponent(op.id)}`
  if (op.type === 'delete') return request('DELETE', path)
  if (op.type === 'update') return request('PATCH', path, { text: op.text })
  const { id, kind, text } = op
  return request('POST', '', { id, kind, text })
}
