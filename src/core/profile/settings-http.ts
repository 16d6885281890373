import { errorSentence } from '@/core/error-sentence'
import { getAccessToken } from '@/core/session/access'
import { callApi, type ApiAnswer, type ApiCall } from '@/platform/call-api'
import { textOf, trimmedText } from '@/platform/read-values'

interface SettingsRequest extends Pick<ApiCall, 'body' | 'signal' | 'once'> {
  path: string
  /** Said in front of the failure. */
  label: string
  method?: 'GET' | 'POST' | 'PATCH' | 'PUT'
  /** Says no more than the status when it fails. */
  brief?: boolean
}

/** One request of the user's settings; resolves with the answer, null when it isn't JSON. */
export async function settingsRequest(request: SettingsRequest): Promise<unknown> {
  const { path, label, brief = false, ...call } = request
  if (!getAccessToken()) throw new Error('未登录')
  const answer = await callApi(path, call)
  if (answer.ok) return answer.json ?? null
  throw brief ? new Error(`${label}：HTTP ${answer.status}`) : settingsHttpError(answer, label)
}

export function settingsHttpError(
  { status, fields }: Pick<ApiAnswer, 'status' | 'fields'>,
  label: string,
): Error & { code?: string; status: number } {
  const code = trimmedText(fields.error)
  const said = textOf(fields.message) || code
  const failure = new Error(`${label}：HTTP ${status}${said ? `（${said}）` : ''}`)
  return Object.assign(failure, { status }, code && { code })
}

/** What the user reads of a failed request. */
export const settingsErrorText = (error: unknown): string => errorSentence(error)
