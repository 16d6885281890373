import { getAccessToken } from '@/core/session/access'
import { callApi } from '@/platform/call-api'

const underWay = new Set<string>()

/** Tells the server that the user has seen what happened in the meeting. Nobody waits for it. */
export function markMeetLivingLineRead(sessionId: string | null): void {
  const id = sessionId?.trim()
  if (!id || !getAccessToken() || underWay.has(id)) return
  underWay.add(id)
  callApi(`/v1/jianmian/sessions/${encodeURIComponent(id)}/living-line-read`, { method: 'POST' })
    .catch(() => undefined) // the next look marks it
    .finally(() => underWay.delete(id))
}
