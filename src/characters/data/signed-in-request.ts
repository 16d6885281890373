import { getAccessToken } from '@/core/session/access'
import { apiUrl } from '@/platform/api-origin'
import { failedResponse } from './failed-response'

/** The answer's JSON; null for an answer without any. A refusal carries the answer's `status`. */
export async function signedInRequest(path: string, method = 'GET', body?: object): Promise<unknown> {
  const token = getAccessToken()
  if (!token) throw new Error('未登录：缺少 accessToken')
  const response = await fetch(apiUrl(path), {
    method,
    headers: { Authorization: `Bearer ${token}`, ...(body && { 'Content-Type': 'application/json' }) },
    ...(body && { body: JSON.stringify(body) }),
  })
  if (!response.ok) throw Object.assign(await failedResponse(response), { status: response.status })
  return response.json().catch(() => null)
}
