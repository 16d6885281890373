import { knownNativeAppVersion } from '@/platform/native-app-info'
import { normalizeChatMessage, type ChatMessage } from '../rules/chat-message'
import { isDictionary, type Dictionary } from '../rules/read-values'

export const CHAT_PATH = '/v1/rerazozivuriv'

/** Where the calls go and whose token they carry. */
export interface ChatHttp {
  base: string
  getAccessToken: () => string | null | undefined
}

export interface ChatRequest {
  method?: 'GET' | 'POST' | 'PATCH' | 'DELETE'
  path: string
  /** Entries without a value are left out. */
  query?: Record<string, string | number | undefined>
  body?: Dictionary
  /** Only the token, without the app version; refused without a token. */
  bare?: boolean
  signal?: AbortSignal
  cache?: RequestCache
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
  const { method = 'GET', path, query = {}, body, signal, cache } = request
  const given = Object.entries(query).flatMap(([name, value]) =>
    value === undefined ? [] : [[name, String(value)]],
  )
  const search = given.length ? `?${new URLSearchParams(given)}` : ''
  const response = await fetch(`${http.base}${path}${search}`, {
    method,
    headers: headersOf(http, request),
    ...(body && { body: JSON.stringify(body) }),
    ...(signal && { signal }),
    ...(cache && { cache }),
  })
  const { ok, status, statusText } = response
  return { ok, status, statusText, body: parseBody(await response.text()) }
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

function headersOf(http: ChatHttp, { body, bare }: ChatRequest): Record<string, string> {
  const token = bare ? requireToken(http) : http.getAccessToken()
  const version = token && !bare ? knownNativeAppVersion() : ''
  return {
    ...(body && { 'Content-Type': 'application/json' }),
    ...(token && { Authorization: `Bearer ${token}` }),
    ...(version && { 'x-native-app-version': version }),
  }
}

function parseBody(text: string): Dictionary {
  try {
    const body: unknown = JSON.parse(text)
    return isDictionary(body) ? body : {}
  } catch {
    return {}
  }
}
