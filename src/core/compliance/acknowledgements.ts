/*
 * Posts a user's acknowledgements and returns the user from the answer, or null when there is no
 * session or no usable answer. Only the adult acknowledgement also passes that user on to the me
 * record; for the others this is left to the caller.
 */
import { getAccessToken } from '@/core/session/access'
import { callApi } from '@/platform/call-api'
import { applyMeFromLoginResponse, type MeUser } from '@/platform/me-record'

type ReturnedUser = Partial<MeUser> & { id: string }

async function postAckForUser(path: string): Promise<ReturnedUser | null> {
  const token = getAccessToken()
  if (!token) return null
  const { ok, fields } = await callApi(path, { method: 'POST', body: {} })
  const user = ok ? (fields.user as ReturnedUser | undefined) : null
  // If the token changed during the call, the answer may belong to an earlier session and is
  // dropped.
  return user?.id && getAccessToken() === token ? user : null
}

export async function ackYouthDisclosureAdult(): Promise<ReturnedUser | null> {
  const user = await postAckForUser('/v1/youth-disclosure/adult-ack')
  if (user) applyMeFromLoginResponse({ user }, user.id)
  return user
}

export function ackAiExplicitMark(): Promise<ReturnedUser | null> {
  return postAckForUser('/v1/ai-explicit-mark/ack')
}

export function markAiExplicitMarkOpened(): Promise<ReturnedUser | null> {
  return postAckForUser('/v1/ai-explicit-mark/open')
}
