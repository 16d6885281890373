import { isJson, textOf } from './characters-http'

/** Says what the server says, whether that is JSON, plain text or only a status. */
export async function failedResponse(response: Response): Promise<Error> {
  const body = await response.text().catch(() => '')
  const status = `${response.status} ${response.statusText}`
  if (!body) return new Error(status)
  try {
    const answer: unknown = JSON.parse(body)
    return new Error((isJson(answer) && (textOf(answer.message) || textOf(answer.error))) || status)
  } catch {
    return new Error(body)
  }
}
