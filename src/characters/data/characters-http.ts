type Json = Record<string, unknown>

export interface CharactersRequest {
  method?: 'GET' | 'POST' | 'PUT' | 'PATCH' | 'DELETE'
  /** Entries without a value are left out. */
  query?: Record<string, string | number | undefined>
  /** Sent as JSON, unless it is a form. */
  body?: object
  signal?: AbortSignal
}

export interface JsonAnswer {
  ok: boolean
  status: number
  statusText: string
  /** Empty when the answer was no JSON object. */
  body: Json
}

/** Which of the two texts of a refusal speaks. */
export type ErrorOrder = 'message-first' | 'code-first'

export class CharactersHttp {
  constructor(
    public base: string,
    private readonly getAccessToken: () => string | null | undefined,
  ) {}

  headers(withJson: boolean): Record<string, string> {
    const token = this.getAccessToken()
    return {
      ...(withJson && { 'Content-Type': 'application/json' }),
      ...(token && { Authorization: `Bearer ${token}` }),
    }
  }

  fetch(path: string, { method = 'GET', query = {}, body, signal }: CharactersRequest): Promise<Response> {
    const given = Object.entries(query).flatMap(([name, value]) =>
      value === undefined ? [] : [[name, String(value)]],
    )
    const search = given.length ? `?${new URLSearchParams(given)}` : ''
    const isForm = body instanceof FormData
    return fetch(`${this.base}${path}${search}`, {
      method,
      headers: this.headers(body !== undefined && !isForm),
      ...(body && { body: isForm ? body : JSON.stringify(body) }),
      ...(signal && { signal }),
    })
  }

  async send(path: string, request: CharactersRequest = {}): Promise<JsonAnswer> {
    return readJsonAnswer(await this.fetch(path, request))
  }

  /** The answer's body; a refusal becomes an error. */
  async call(path: string, request?: CharactersRequest, errors?: ErrorOrder): Promise<Json> {
    return successBody(await this.send(path, request), errors)
  }
}

export async function readJsonAnswer(response: Response): Promise<JsonAnswer> {
  const body: unknown = await response.json().catch(() => null)
  const { ok, status, statusText } = response
  return { ok, status, statusText, body: isJson(body) ? body : {} }
}

export function refusalOf({ body, statusText }: JsonAnswer, order: ErrorOrder = 'message-first'): Error {
  const [first, second] = order === 'message-first' ? [body.message, body.error] : [body.error, body.message]
  return new Error(textOf(first) || textOf(second) || statusText)
}

export function successBody(answer: JsonAnswer, order?: ErrorOrder): Json {
  if (answer.ok) return answer.body
  throw refusalOf(answer, order)
}

export function isJson(value: unknown): value is Json {
  return typeof value === 'object' && value !== null && !Array.isArray(value)
}

export const textOf = (value: unknown): string => (typeof value === 'string' ? value : '')
export const trimmedTextOf = (value: unknown): string => textOf(value).trim()
export const listOf = (value: unknown): unknown[] => (Array.isArray(value) ? value : [])
export const isWholeNumber = (value: unknown): value is number =>
  Number.isInteger(value) && Number(value) >= 0
