/*
 * Requests the Chinese companion of a chat message or of a call utterance and reads the answer
 * into a result. Both go through one helper; only the message request names an account.
 */
import { CALL_LIMITS } from '@/platform/call-api'
import {
  chineseCompanionPath,
  readChineseCompanion,
  type ChineseCompanionResult,
} from '../rules/chinese-companion'
import { callChat, type ChatHttp } from './chat-http'

export function requestChineseCompanion(
  http: ChatHttp,
  messageId: string,
  forVirtualAccountId: string,
): Promise<ChineseCompanionResult> {
  return request(http, 'message', messageId, { forVirtualAccountId })
}

export function requestVoiceCallChineseCompanion(
  http: ChatHttp,
  utteranceId: string,
): Promise<ChineseCompanionResult> {
  return request(http, 'voice_call_utterance', utteranceId)
}

async function request(
  http: ChatHttp,
  kind: string,
  contentId: string,
  query?: Record<string, string>,
): Promise<ChineseCompanionResult> {
  const path = chineseCompanionPath('rerazozivuriv', kind, contentId)
  const limitMs = CALL_LIMITS.model
  // Being bare, the request fails as unauthorized without a token, before anything is sent.
  const request = { method: 'POST', path, query, bare: true, limitMs } as const
  // The first filled field in this order becomes the error's text.
  return readChineseCompanion(await callChat(http, request, ['message', 'error', 'code']))
}
