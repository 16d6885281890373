/*
 * Sends single library changes to the server and reduces each outcome to what the queue has to do
 * next: drop the change, stop for now, or pass over it. All methods go through one request
 * function, which turns exceptions into a status, so callers branch on the result and need no
 * catch.
 */
import { getAccessToken } from '@/core/session/access'
import { callApi, type ApiCall } from '@/platform/call-api'
import { isDictionary } from '@/platform/read-values'
import type { WriterCustomOp } from './custom-library'

const PATH = '/v1/me/writer-customs'

/** `retry` ends the sending for now; `hold` lets what comes after it go first. */
export type WriterCustomSyncStatus = { status: 'ok'; library?: unknown } | { status: 'retry' | 'hold' }

async function request(method: ApiCall['method'], path = '', body?: object): Promise<WriterCustomSyncStatus> {
  // Without a token nothing is sent, and the change waits as it does offline.
  if (!getAccessToken()) return { status: 'retry' }
  try {
    const { ok, status, fields } = await callApi(PATH + path, { method, body })
    // Must come before the check for 404 below: an entry that is already gone is a delete that
    // succeeded. There is no library in this answer, so the caller has to update its own copy.
    if (method === 'DELETE' && status === 404) return { status: 'ok' }
    if ([400, 404, 409].includes(status)) return { status: 'hold' }
    // A success without a library counts as a failure, as do the remaining statuses such as 500.
    return ok && isDictionary(fields.library)
      ? { status: 'ok', library: fields.library }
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
