import { friendlyErrorText } from '@/core/error-texts'
import { getAccessToken } from '@/core/session/access'
import { apiUrl } from '@/platform/api-origin'

interface SettingsRequest {
  path: string
  /** Said in front of the failure. */
  label: string
  method?: 'GET' | 'POST' | 'PATCH' | 'PUT'
  body?: object
  signal?: AbortSignal
  /** Says no more than the status when it fails. */
  brief?: boolean
}

/** One request of the user's settings; resolves with the answer, null when it isn't JSON. */
export async function settingsRequest({
  path,
  label,
  method = 'GET',
  body,
  signal,
  brief = false,
}: SettingsRequest): Promise<unknown> {
  const token = getAccessToken()
  if (!token) throw new Error('未登录')
  const response = await fetch(apiUrl(path), {
    method,
    signal,
    headers: { Authorization: `Bearer ${token}`, ...(body && { 'Content-Type': 'application/json' }) },
    body: body && JSON.stringify(body),
  })
  if (!response.ok && brief) throw new Error(`${label}：HTTP ${response.status}`)
  if (!response.ok) throw await settingsHttpError(response, label)
  return response.json().catch(() => null)
}

export async function settingsHttpError(
  response: Response,
  label: string,
): Promise<Error & { code?: string }> {
  const answer: unknown = await response.json().catch(() => null)
  const { error, message } = (answer ?? {}) as { error?: unknown; message?: unknown }
  const code = typeof error === 'string' ? error.trim() : ''
  const said = typeof message === 'string' && message ? message : code
  const failure = new Error(`${label}：HTTP ${response.status}${said ? `（${said}）` : ''}`)
  return code ? Object.assign(failure, { code }) : failure
}

/** What the user reads of a failed request: the server's words, but not the browser's. */
export function settingsErrorText(error: unknown): string {
  if (error instanceof TypeError) return friendlyErrorText('network')
  return error instanceof Error ? error.message : String(error)
}
