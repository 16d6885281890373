import { isDictionary, type Dictionary } from '@/platform/read-values'
import { CHAT_PATH, callChat, type ChatHttp } from './chat-http'

/** What small settings can belong to: a conversation, or a friend by virtual account. */
export type ScopedPrefsSubject = 'conversation' | 'friend_peer'

const path = `${CHAT_PATH}/scoped-prefs`

export async function fetchScopedPrefs(
  http: ChatHttp,
  userId: string,
  forVirtualAccountId: string,
  subjectType: ScopedPrefsSubject,
  subjectId: string,
): Promise<Dictionary> {
  const query = { userId, forVirtualAccountId, subjectType, subjectId }
  return prefsFrom(await callChat(http, { path, query, cache: 'no-store' }, ['message', 'error']))
}

/** Merges these into the subject's settings and gives all of them. */
export async function patchScopedPrefs(
  http: ChatHttp,
  userId: string,
  forVirtualAccountId: string,
  subjectType: ScopedPrefsSubject,
  subjectId: string,
  prefs: Dictionary,
): Promise<Dictionary> {
  const body = { userId, forVirtualAccountId, subjectType, subjectId, prefs }
  return prefsFrom(await callChat(http, { method: 'PATCH', path, body }, ['message', 'error']))
}

function prefsFrom({ prefs }: Dictionary): Dictionary {
  return isDictionary(prefs) ? prefs : {}
}
