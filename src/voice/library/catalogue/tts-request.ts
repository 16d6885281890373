import { isDictionary, trimmedText, type Dictionary } from '@/apps/chat/data/rules/read-values'
import { friendlyErrorText } from '@/core/error-texts'
import { getAccessToken } from '@/core/session/access'
import { apiUrl } from '@/platform/api-origin'
import { ttsVoiceErrorText } from './tts-voice-error-text'

interface TtsRequest {
  method?: 'GET' | 'POST' | 'PATCH'
  body?: object
  /** Passes on the server's own words when it refuses. */
  literal?: boolean
}

/** What some refusals say, whatever their message is. */
const REFUSALS: Readonly<Record<string, string>> = {
  tts_voice_not_found: '暂时无法获取声音',
  voice_card_insufficient: '音色卡不足，请先去商城购买音色卡',
}

export function requireToken(): string {
  const token = getAccessToken()
  if (!token) throw new Error('未登录')
  return token
}

/** One request about voices. An answer that isn't an object counts as an empty one. */
export async function ttsRequest(
  path: string,
  { method = 'GET', body, literal = false }: TtsRequest = {},
): Promise<{ answer: Dictionary; fail: () => never }> {
  const headers = {
    Authorization: `Bearer ${requireToken()}`,
    ...(body && { 'Content-Type': 'application/json' }),
  }
  const response = await fetch(apiUrl(path), { method, headers, body: body && JSON.stringify(body) }).catch(
    () => {
      throw new Error(friendlyErrorText('network'))
    },
  )
  const parsed: unknown = await response.json().catch(() => null)
  const answer = isDictionary(parsed) ? parsed : {}
  function fail(): never {
    const code = trimmedText(answer.error)
    const words = trimmedText(answer.message) || code || response.statusText
    const known = !literal && Object.hasOwn(REFUSALS, code) && REFUSALS[code]
    throw new Error(known || (literal ? words : ttsVoiceErrorText(words)))
  }
  if (!response.ok) fail()
  return { answer, fail }
}

/** For calls that answer with one record. */
export async function ttsRecord(
  path: string,
  field: 'config' | 'item',
  options?: TtsRequest,
): Promise<Dictionary> {
  const { answer, fail } = await ttsRequest(path, options)
  const record = answer[field]
  return isDictionary(record) ? record : fail()
}
