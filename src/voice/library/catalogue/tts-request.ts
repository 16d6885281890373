import { getAccessToken } from '@/core/session/access'
import { callApi, type ApiCall } from '@/platform/call-api'
import { isDictionary, trimmedText, type Dictionary } from '@/platform/read-values'
import { ttsVoiceErrorText } from './tts-voice-error-text'

interface TtsRequest extends Pick<ApiCall, 'method' | 'body' | 'once' | 'limitMs'> {
  /** Passes on the server's own words when it refuses. */
  literal?: boolean
}

/** What some refusals say, whatever their message is. */
const REFUSALS: Readonly<Record<string, string>> = {
  tts_voice_not_found: '暂时无法获取声音',
  voice_card_insufficient: '音色卡不足，请先去商城购买音色卡',
}

export function requireLogin(): void {
  if (!getAccessToken()) throw new Error('未登录')
}

/** One request about voices. An answer that isn't an object counts as an empty one. */
export async function ttsRequest(
  path: string,
  { literal = false, ...call }: TtsRequest = {},
): Promise<{ answer: Dictionary; fail: () => never }> {
  requireLogin()
  const { ok, status, statusText, fields: answer } = await callApi(path, call)
  function fail(): never {
    const code = trimmedText(answer.error)
    const words = trimmedText(answer.message) || code || statusText
    const known = !literal && Object.hasOwn(REFUSALS, code) && REFUSALS[code]
    throw Object.assign(new Error(known || (literal ? words : ttsVoiceErrorText(words))), { status })
  }
  if (!ok) fail()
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
