/*
 * Reads and changes the settings for remembering events, as a whole or for one source. Reading and
 * changing share one helper, and both give back the settings from the server's answer, so a caller
 * can replace what it holds.
 */
import { getAccessToken } from '@/core/session/access'
import { callApi } from '@/platform/call-api'
import { fieldsOf, listOf, textOf, type Dictionary } from '@/platform/read-values'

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
  // Encoding keeps a key such as "a/b" within one path segment.
  return call(`/sources/${encodeURIComponent(sourceKey)}`, enabled)
}

async function call(path: string, enabled?: boolean): Promise<EventMemorySettings> {
  if (!getAccessToken()) throw new Error('尚未登录')
  // Compared with undefined because false is a real change; a plain truth test would turn
  // switching off into a read.
  const change = enabled === undefined ? {} : ({ method: 'PATCH', body: { enabled } } as const)
  const { ok, status, statusText, fields } = await callApi(PATH + path, change)
  if (ok) return settingsFrom(fields)
  throw new Error(textOf(fields.message) || `${status} ${statusText}`)
}

/**
 * Sources without a text key and name are dropped, and anything but an exact true reads as off.
 */
function settingsFrom({ enabled, sources }: Dictionary): EventMemorySettings {
  const rows = listOf(sources).map(fieldsOf)
  return {
    enabled: enabled === true,
    sources: rows.flatMap(({ sourceKey, displayName, enabled: isOn }) =>
      typeof sourceKey === 'string' && typeof displayName === 'string'
        ? [{ sourceKey, displayName, enabled: isOn === true }]
        : [],
    ),
  }
}
