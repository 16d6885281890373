import { fieldsOf, type Dictionary } from '@/platform/read-values'
import { apiUrl } from './api-origin'
import { getAuthSession } from './auth-session-state'
import { outcomeOfStatus, UnansweredError, type CallOutcome } from './call-outcome'
import { createSendIds } from './send-ids'

export interface ApiCall {
  method?: 'GET' | 'POST' | 'PUT' | 'PATCH' | 'DELETE'
  /** Entries without a value are left out. */
  query?: Record<string, string | number | boolean | null | undefined>
  /** Sent as JSON, unless it is a form. */
  body?: object
  /**
   * For calls that make something new: the body carries a `clientEventId`, the same one for the same content until
   * the server has said yes or no, so that asking again after a lost answer makes nothing twice.
   */
  once?: boolean
  headers?: Record<string, string>
  /** Another token than the present user's; null for none. */
  token?: string | null
  /** Ends the call; it then fails with an `AbortError`. */
  signal?: AbortSignal
  limitMs?: number
  /** The call also leaves when the page goes away. */
  keepalive?: boolean
  cache?: RequestCache
}

export interface ApiAnswer {
  ok: boolean
  status: number
  statusText: string
  /** For an answer that isn't `ok`: whether the server said no, or whether it may have happened. */
  outcome: CallOutcome | 'done'
  text: string
  /** Undefined when the text isn't JSON. */
  json: unknown
  /** Of the JSON, when it is an object; else none. */
  fields: Dictionary
}

/** How long a call may take, its answer included. */
export const CALL_LIMITS = {
  usual: 20_000,
  /** What a model writes, reads or draws before it answers. */
  model: 120_000,
  upload: 300_000,
}

const ids = createSendIds()

type HeaderSource = () => Record<string, string>

const headerSources = new Set<HeaderSource>()

/** From now on every call to the server carries these too. A caller's own header of the same name holds. */
export function addCallHeaders(source: HeaderSource): void {
  headerSources.add(source)
}

/** For the rare request that can't go through this door, such as an upload that tells how far it is. */
export function commonCallHeaders(token?: string | null): Record<string, string> {
  const bearer = token === undefined ? getAuthSession()?.accessToken : token
  const headers: Record<string, string> = bearer ? { Authorization: `Bearer ${bearer}` } : {}
  for (const source of headerSources) Object.assign(headers, source())
  return headers
}

/**
 * The one way to the server. Any answer resolves, also a refusal; without an answer in time the call fails with an
 * `UnansweredError`. Nothing is ever sent twice.
 */
export function callApi(path: string, call: ApiCall = {}): Promise<ApiAnswer> {
  const { once, body, ...rest } = call
  if (once) {
    const content = [getAuthSession()?.userId, path, rest.query, body]
    return ids.send(content, (clientEventId) => callApi(path, { ...rest, body: { ...body, clientEventId } }))
  }
  return send(path, call, async (response) => {
    const { ok, status, statusText } = response
    const text = await response.text()
    const json = parse(text)
    const outcome = ok ? 'done' : outcomeOfStatus(status)
    return { ok, status, statusText, outcome, text, json, fields: fieldsOf(json) }
  })
}

/** The same for an answer that is a file; null when the server gives none, and says why in its fields. */
export function callApiForFile(
  path: string,
  call: ApiCall = {},
): Promise<Pick<ApiAnswer, 'ok' | 'status' | 'statusText' | 'fields'> & { file: Blob | null }> {
  return send(path, call, async (response) => {
    const { ok, status, statusText } = response
    const fields = ok ? {} : fieldsOf(parse(await response.text()))
    return { ok, status, statusText, fields, file: ok ? await response.blob() : null }
  })
}

function send<T>(path: string, call: ApiCall, read: (response: Response) => Promise<T>): Promise<T> {
  const { signal, limitMs = CALL_LIMITS.usual } = call
  return new Promise<T>((resolve, reject) => {
    const abort = new AbortController()
    const end = (error: Error) => {
      reject(error)
      abort.abort()
    }
    const cancel = () => end(new DOMException('The call was cancelled', 'AbortError'))
    if (signal?.aborted) return cancel()
    signal?.addEventListener('abort', cancel)
    const timer = setTimeout(() => end(new UnansweredError('late')), limitMs)
    const answered = async () => read(await begin(addressOf(path, call), requestOf(call, abort.signal)))
    answered()
      .then(resolve, (cause: unknown) => reject(new UnansweredError('offline', cause)))
      .finally(() => {
        clearTimeout(timer)
        signal?.removeEventListener('abort', cancel)
      })
  })
}

/** Some web views refuse at once what shall outlive the page. */
function begin(address: string, request: RequestInit): Promise<Response> {
  try {
    return fetch(address, request)
  } catch (error) {
    if (!request.keepalive) throw error
    return fetch(address, { ...request, keepalive: false })
  }
}

/** Some parts were given the server's address together with their path. */
function addressOf(path: string, { query = {} }: ApiCall): string {
  const given = Object.entries(query).flatMap(([name, value]) =>
    value === undefined || value === null ? [] : [[name, String(value)]],
  )
  const search = given.length ? `?${new URLSearchParams(given)}` : ''
  return (path.startsWith('/') ? apiUrl(path) : path) + search
}

function requestOf(call: ApiCall, signal: AbortSignal): RequestInit {
  const { method = 'GET', body, headers, token, keepalive, cache } = call
  const isJson = body !== undefined && !(body instanceof FormData)
  return {
    method,
    headers: {
      ...commonCallHeaders(token),
      ...(isJson && { 'Content-Type': 'application/json' }),
      ...headers,
    },
    ...(body && { body: isJson ? JSON.stringify(body) : (body as FormData) }),
    ...(keepalive && { keepalive }),
    ...(cache && { cache }),
    signal,
  }
}

function parse(text: string): unknown {
  try {
    return JSON.parse(text)
  } catch {
    return undefined
  }
}
