/*
 * Sends chosen account fields to the server and makes the answer the current me record. `patchMe`
 * filters the fields and guards the session, while `patchMeJson` does the bare request with the
 * origin and token it is given.
 */
import { getAccessToken, getSessionUserId } from '@/core/session/access'
import { apiOrigin } from '@/platform/api-origin'
import { callApi } from '@/platform/call-api'
import { applyMeFromLoginResponse, meUser, type MeUser } from '@/platform/me-record'
import { textOf } from '@/platform/read-values'

/**
 * Both the type `MePatch` and the filter at run time come from this list, so a new field needs
 * adding only here.
 */
const PATCHABLE = [
  'displayName',
  'activeMaskCharacterId',
  'uiPrefs',
  'inferenceRoute',
  'autoReply',
  'wechatReplyDelayMode',
  'autoTranslate',
] as const

export type MePatch = Partial<Pick<MeUser, (typeof PATCHABLE)[number]>>

export async function patchMeJson(origin: string, accessToken: string, body: object): Promise<unknown> {
  const call = { method: 'PATCH', token: accessToken, body } as const
  // One trailing slash of the origin is cut, or the path would begin with two.
  const { ok, status, json, fields } = await callApi(`${origin.replace(/\/$/, '')}/v1/me`, call)
  if (ok) return json
  const message = textOf(fields.message)
  throw new Error(`HTTP ${status}${message && `: ${message}`}`)
}

/** Saves the given fields of the account; the answer becomes the current me record. */
export async function patchMe(fields: MePatch): Promise<MeUser | null> {
  const token = getAccessToken()
  const userId = getSessionUserId()
  if (!token || !userId) return null
  // Undefined means not given, whereas null, false and empty texts are sent as values.
  const given = PATCHABLE.filter((key) => fields[key] !== undefined)
  if (!given.length) return meUser.value
  const body = Object.fromEntries(given.map((key) => [key, fields[key]]))
  const answer = await patchMeJson(apiOrigin(), token, body)
  // If the user changed meanwhile, the answer must not become the new user's record.
  return getSessionUserId() === userId ? applyMeFromLoginResponse(answer, userId) : null
}
