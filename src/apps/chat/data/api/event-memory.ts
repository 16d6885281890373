import { getAccessToken } from '@/core/session/access'
import { apiUrl } from '@/platform/api-origin'

export interface EventMemorySource {
  sourceKey: string
  displayName: string
  enabled: boolean
}

/** Whether the server sums up what happened, so that characters remember it. */
export interface EventMemorySettings {
  enabled: boolean
  sources: EventMemorySource[]
}

const PATH = '/v1/user/conversation-summary'

export function fetchEventMemorySettings(): Promise<EventMemorySettings> {
  return call('/settings')
}

export function setEventMemoryEnabled(enabled: boolean): Promise<EventMemorySettings> {
  return call('/settings', enabled)
}

export function setEventMemorySourceEnabled(
  sourceKey: string,
  enabled: boolean,
): Promise<EventMemorySettings> {
  return call(`/sources/${encodeURIComponent(sourceKey)}`, enabled)
}

async function call(path: string, enabled?: boolean): Promise<EventMemorySettings> {
  const token = getAccessToken()
  if (!token) throw new Error('尚未登录')
  const response = await fetch(apiUrl(`${PATH}${path}`), {
    headers: { Authorization: `Bearer ${token}` },
    ...(enabled !== undefined && {
      method: 'PATCH',
      headers: { Authorization: `Bearer ${token}`, 'Content-Type': 'application/json' },
      body: JSON.stringify({ enabled }),
    }),
  })
  const body = recordOf(await response.json().catch(() => null))
  if (response.ok) return settingsFrom(body)
  const { message } = body
  throw new Error(
    typeof message === 'string' && message ? message : `${response.status} ${response.statusText}`,
  )
}

const recordOf = (value: unknown) => (value ?? {}) as Record<string, unknown>

function settingsFrom({ enabled, sources }: Record<string, unknown>): EventMemorySettings {
  const rows = (Array.isArray(sources) ? sources : []).map(recordOf)
  return {
    enabled: enabled === true,
    sources: rows.flatMap(({ sourceKey, displayName, enabled: isOn }) =>
      typeof sourceKey === 'string' && typeof displayName === 'string'
        ? [{ sourceKey, displayName, enabled: isOn === true }]
        : [],
    ),
  }
}
