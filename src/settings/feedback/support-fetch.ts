import { getAccessToken } from '@/core/session/access'
import { apiUrl } from '@/platform/api-origin'

/** Resolves with the parsed answer; a refusal says what the server said, else `<failure>_http_<status>`. */
export async function openSupportFetch(failure: string, path: string, init?: RequestInit): Promise<unknown> {
  const response = await fetch(apiUrl(path), init)
  const answer = parse(await response.text())
  if (!response.ok) throw new Error(refusalOf(answer) || `${failure}_http_${response.status}`)
  return answer
}

/** The same for calls that only a signed-in user may make. */
export async function supportFetch(failure: string, path: string, init: RequestInit = {}): Promise<unknown> {
  const token = getAccessToken()
  if (!token) throw new Error('尚未登录')
  const headers = new Headers(init.headers)
  headers.set('Authorization', `Bearer ${token}`)
  if (init.body && !headers.has('Content-Type')) headers.set('Content-Type', 'application/json')
  return openSupportFetch(failure, path, { ...init, headers })
}

function parse(text: string): unknown {
  if (!text) return undefined
  try {
    return JSON.parse(text)
  } catch {
    return { message: text }
  }
}

function refusalOf(answer: unknown): string {
  const { message, error } = Object(answer) as { message?: unknown; error?: unknown }
  return [message, error].find((text): text is string => typeof text === 'string' && text !== '') ?? ''
}

export function failureText(error: unknown, otherwise: string): string {
  return (error instanceof Error && error.message) || otherwise
}
