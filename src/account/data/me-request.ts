import { getAccessToken } from '@/core/session/access'
import { apiUrl } from '@/platform/api-origin'

export interface MeRequestError extends Error {
  code?: string
  status: number
}

type MeRequest = (path: string, options?: RequestInit) => Promise<Record<string, unknown>>

/** Requests about the user's own safety. A failure says what the server said, else `<name>_http_<status>`. */
export function createMeRequest(name: string): MeRequest {
  return async (path, options = {}) => {
    const token = getAccessToken()
    if (!token) throw new Error('尚未登录')
    const headers = new Headers(options.headers)
    headers.set('Authorization', `Bearer ${token}`)
    if (options.body && !headers.has('Content-Type')) headers.set('Content-Type', 'application/json')

    const response = await fetch(apiUrl(path), { ...options, headers })
    const answer = readAnswer(await response.text())
    if (response.ok) return answer
    const { message, error } = answer
    throw Object.assign(
      new Error(filled(message) ?? filled(error) ?? `${name}_http_${response.status}`),
      typeof error === 'string' && { code: error },
      { status: response.status },
    ) satisfies MeRequestError
  }
}

function readAnswer(text: string): Record<string, unknown> {
  if (!text) return {}
  try {
    const answer: unknown = JSON.parse(text)
    return typeof answer === 'object' && answer !== null ? { ...answer } : {}
  } catch {
    return { message: text }
  }
}

function filled(value: unknown): string | null {
  return typeof value === 'string' && value ? value : null
}
