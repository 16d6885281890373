import { getAccessToken } from '@/core/session/access'
import { apiUrl } from '@/platform/api-origin'

const underWay = new Set<string>()

/** Tells the server that the user has seen what happened in the meeting. Nobody waits for it. */
export function markMeetLivingLineRead(sessionId: string | null): void {
  const id = sessionId?.trim()
  const token = getAccessToken()
  if (!id || !token || underWay.has(id)) return
  underWay.add(id)
  fetch(apiUrl(`/v1/jianmian/sessions/${encodeURIComponent(id)}/living-line-read`), {
    method: 'POST',
    headers: { Authorization: `Bearer ${token}` },
  })
    .catch(() => undefined) // the next look marks it
    .finally(() => underWay.delete(id))
}
