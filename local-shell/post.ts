import type { Options } from './phone-plugin'

/** Asks the local back end, which plays whoever stands behind a phone's own services. */
export async function postTo(path: string, body: Options): Promise<Options> {
  const response = await fetch(path, {
    method: 'POST',
    headers: { 'Content-Type': 'application/json' },
    body: JSON.stringify(body),
  })
  const answer = (await response.json()) as Options
  if (!response.ok) throw new Error(String(answer.error ?? response.status))
  return answer
}
