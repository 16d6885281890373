/*
 * Puts the base address and the current token on each request and brings the platform's answers
 * into one shape. `send` returns refusals as data for callers that judge the status themselves,
 * while `call` and `file` turn them into errors through refusalOf. The order of the error texts
 * can be chosen per call.
 */
import { callApi, callApiForFile, type ApiAnswer, type ApiCall } from '@/platform/call-api'
import { textOf, type Dictionary } from '@/platform/read-values'

/**
 * The token is left out on purpose: callers can't set it, `signed` does.
 */
export type CharactersRequest = Pick<ApiCall, 'method' | 'query' | 'body' | 'signal' | 'once' | 'limitMs'>

export interface JsonAnswer extends Pick<ApiAnswer, 'ok' | 'status' | 'statusText'> {
  /** Empty when the answer was no JSON object. */
  body: Dictionary
}

/** Which of the two texts of a refusal speaks. */
export type ErrorOrder = 'message-first' | 'code-first'

export class CharactersHttp {
  constructor(
    public base: string,
    private readonly getAccessToken: () => string | null | undefined,
  ) {}

  async send(path: string, request: CharactersRequest = {}): Promise<JsonAnswer> {
    const { ok, status, statusText, fields } = await callApi(this.base + path, this.signed(request))
    return { ok, status, statusText, body: fields }
  }

  /** The answer's body; a refusal becomes an error. */
  async call(path: string, request?: CharactersRequest, errors?: ErrorOrder): Promise<Dictionary> {
    return successBody(await this.send(path, request), errors)
  }

  /** The answer's file; a refusal becomes an error. */
  async file(path: string, request: CharactersRequest = {}, errors?: ErrorOrder): Promise<Blob> {
    const { file, fields, ...answer } = await callApiForFile(this.base + path, this.signed(request))
    // A missing file is what marks a refusal here; its fields take the place of the body, so the
    // error is worded as in `call`.
    if (!file) throw refusalOf({ ...answer, body: fields }, errors)
    return file
  }

  protected signed(request: CharactersRequest): ApiCall {
    // Asks for the token anew with each request; a getter that returns undefined counts as null.
    return { ...request, token: this.getAccessToken() ?? null }
  }
}

export function refusalOf(
  { body, status, statusText }: JsonAnswer,
  order: ErrorOrder = 'message-first',
): Error {
  const [first, second] = order === 'message-first' ? [body.message, body.error] : [body.error, body.message]
  // Empty texts are passed over too, down to the status text. The status goes onto the error, so
  // callers can tell a 404 from a 502.
  return Object.assign(new Error(textOf(first) || textOf(second) || statusText), { status })
}

export function successBody(answer: JsonAnswer, order?: ErrorOrder): Dictionary {
  if (answer.ok) return answer.body
  throw refusalOf(answer, order)
}
