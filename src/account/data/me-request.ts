/*
 * Builds request functions that refuse to run without an access token and return the answer's
 * fields on success. On failure they throw an Error with the HTTP status and, if the server named
 * one as a string, its code.
 */
import { getAccessToken } from '@/core/session/access'
import { callApi, type ApiCall } from '@/platform/call-api'
import { textOf, type Dictionary } from '@/platform/read-values'

export interface MeRequestError extends Error {
  code?: string
  status: number
}

type MeRequest = (path: string, call?: ApiCall) => Promise<Dictionary>

/** Requests about the user's own safety. A failure says what the server said, else `<name>_http_<status>`. */
export function createMeRequest(name: string): MeRequest {
  return async (path, call) => {
    if (!getAccessToken()) throw new Error('尚未登录')
    const { ok, status, text, json, fields } = await callApi(path, call)
    if (ok) return fields
    const said = json === undefined ? text : textOf(fields.message) || textOf(fields.error)
    // Object.assign ignores the false that results when error is no string, so code is then left
    // unset.
    throw Object.assign(
      new Error(said || `${name}_http_${status}`),
      typeof fields.error === 'string' && { code: fields.error },
      { status },
    ) satisfies MeRequestError
  }
}
