/*
 * Turns an error or a server code into the sentence a user reads: known codes have fixed texts, an
 * empty error gives an empty string, and the rest goes to errorSentence.
 */
import { errorSentence } from '@/core/error-sentence'

const VOICE_GONE = '暂时无法获取声音'
const SHOP_DOWN = '音色卡服务暂时不可用，请稍后再试'

const TEXTS: Readonly<Record<string, string>> = {
  tts_voice_not_found: VOICE_GONE,
  声音不存在: VOICE_GONE,
  tts_language_not_allowed: '请选择该声音支持的口音',
  voice_card_service_unavailable: SHOP_DOWN,
  payment_service_error: SHOP_DOWN,
  payment_service_http_error: SHOP_DOWN,
}

export const errorWords = (error: unknown): string =>
  (error instanceof Error ? error.message : String(error ?? '')).trim()

/** What the user reads of a failure around voices. */
export function ttsVoiceErrorText(error: unknown): string {
  const words = errorWords(error)
  // Matches by prefix, so "payment_service_http_502" is covered without an entry of its own.
  if (/^payment_service_(http_|not_configured)/.test(words)) return SHOP_DOWN
  if (!words) return ''
  return Object.hasOwn(TEXTS, words) ? TEXTS[words]! : errorSentence(error)
}
