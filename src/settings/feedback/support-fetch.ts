import { getAccessToken } from '@/core/session/access'
import { callApi, type ApiCall } from '@/platform/call-api'
import { textOf } from '@/platform/read-values'

/** Resolves with the parsed answer; a refusal says what the server said, else `<failure>_http_<status>`. */
export async function openSupportFetch(failure: string, path: string, call?: ApiCall): Promise<unknown> {
  const { ok, status, text, json, fields } = await callApi(path, call)
  if (ok) return json
  const said = json === undefined ? text : textOf(fields.message) || textOf(fields.error)
  throw Object.assign(new Error(said || `${failure}_http_${status}`), { status })
}

/** The same for calls that only a signed-in user may make. */
export async function supportFetch(failure: string, path: string, call?: ApiCall): Promise<unknown> {
  if (!getAccessToken()) throw new Error('尚未登录')
  return openSupportFetch(failure, path, call)
}
