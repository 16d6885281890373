import { getAccessToken } from '@/core/session/access'
import { callApi, type ApiCall } from '@/platform/call-api'
import { failedAnswer } from './failed-answer'

/** The answer's JSON; null for an answer without any. A refusal carries the answer's `status`. */
export async function signedInRequest(
  path: string,
  method: ApiCall['method'] = 'GET',
  body?: object,
  options: Pick<ApiCall, 'once' | 'limitMs'> = {},
): Promise<unknown> {
  if (!getAccessToken()) throw new Error('未登录：缺少 accessToken')
  const answer = await callApi(path, { ...options, method, body })
  if (!answer.ok) throw failedAnswer(answer)
  return answer.json ?? null
}

/** What is gone already counts as deleted: only the answer to an earlier try was lost. */
export async function signedInDeletion(path: string): Promise<void> {
  await signedInRequest(path, 'DELETE').catch((error: { status?: number }) => {
    if (error.status !== 404) throw error
  })
}
