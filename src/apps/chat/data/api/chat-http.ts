import { callApi, type ApiCall } from '@/platform/call-api'
import { knownNativeAppVersion } from '@/platform/native-app-info'
import { isDictionary, type Dictionary } from '@/platform/read-values'
import { normalizeChatMessage, type ChatMessage } from '../rules/chat-message'

export const CHAT_PATH = '/v1/rerazozivuriv'

/** Where the calls go and whose token they carry. */
export interface ChatHttp {
  base: string
  getAccessToken: () => string | null | undefined
}

export interface ChatRequest extends Omit<ApiCall, 'headers' | 'token'> {
  path: string
  /** Only the token, without the app version; refused without a token. */
  bare?: boolean
}

export interface ChatAnswer {
  ok: boolean
  status: number
  statusText: string
  body: Dictionary
}

type ErrorField = 'error' | 'message' | 'code'

export class ChatApiError extends Error {
  constructor(
    message: string,
    readonly status?: number,
    readonly code?: string,
  ) {
    super(message)
    this.name = 'ChatApiError'
  }
}

export async function sendChatRequest(http: ChatHttp, request: ChatRequest): Promise<ChatAnswer> {
  const { path, bare, ...call } = request
  const token = (bare ? requireToken(http) : http.getAccessToken()) ?? null
  const version = token && !bare ? knownNativeAppVersion() : ''
  const headers: Record<string, string> = version ? { 'x-native-app-version': version } : {}
  const answer = await callApi(http.base + path, { ...call, token, headers })
  const { ok, status, statusText, fields } = answer
  return { ok, status, statusText, body: fields }
}

/** The answer's body, or the error that the server gives in the first filled one of these fields. */
export async function callChat(
  http: ChatHttp,
  request: ChatRequest,
  errorFields: readonly ErrorField[],
  defaultCode?: string,
): Promise<Dictionary> {
  return successBody(await sendChatRequest(http, request), errorFields, defaultCode)
}

/** With a default code the error carries its text as its code too. */
export function successBody(
  { ok, status, statusText, body }: ChatAnswer,
  errorFields: readonly ErrorField[],
  defaultCode?: string,
): Dictionary {
  if (ok) return body
  const texts = [...errorFields.map((field) => body[field]), statusText, defaultCode]
  const message = texts.find((text) => typeof text === 'string' && text) as string | undefined
  throw new ChatApiError(message ?? `HTTP ${status}`, status, defaultCode ? message : undefined)
}

export function requireToken({ getAccessToken }: ChatHttp): string {
  const token = getAccessToken()
  if (!token) throw new ChatApiError('unauthorized')
  return token
}

/** The messages of a list; entries that are not objects are skipped. */
export function messagesFrom(items: unknown, conversationLocalId = ''): ChatMessage[] {
  return listFrom(items)
    .filter(isDictionary)
    .map((item) => normalizeChatMessage(item, conversationLocalId))
}

export function listFrom(items: unknown): unknown[] {
  return Array.isArray(items) ? items : []
}
