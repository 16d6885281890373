import { getAccessToken, getSessionUserId } from '@/core/session/access'
import { apiOrigin } from '@/platform/api-origin'
import { applyMeFromLoginResponse, meUser, type MeUser } from '@/platform/me-record'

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
  const response = await fetch(`${origin.replace(/\/$/, '')}/v1/me`, {
    method: 'PATCH',
    headers: { Authorization: `Bearer ${accessToken}`, 'Content-Type': 'application/json' },
    body: JSON.stringify(body),
  })
  if (response.ok) return response.json()
  const failure: unknown = await response.json().catch(() => null)
  const message = (failure as { message?: unknown } | null)?.message
  throw new Error(`HTTP ${response.status}${typeof message === 'string' && message ? `: ${message}` : ''}`)
}

/** Saves the given fields of the account; the answer becomes the current me record. */
export async function patchMe(fields: MePatch): Promise<MeUser | null> {
  const token = getAccessToken()
  const userId = getSessionUserId()
  if (!token || !userId) return null
  const given = PATCHABLE.filter((key) => fields[key] !== undefined)
  if (!given.length) return meUser.value
  const body = Object.fromEntries(given.map((key) => [key, fields[key]]))
  const answer = await patchMeJson(apiOrigin(), token, body)
  return getSessionUserId() === userId ? applyMeFromLoginResponse(answer, userId) : null
}
