import { signedInRequest } from '@/characters/data/signed-in-request'
import { isDictionary, trimmedText } from '@/platform/read-values'

/** A name from the server that isn't among the excluded ones; '' when it has none. */
export async function fetchRandomName(gender: string, exclude: readonly string[] = []): Promise<string> {
  const query = new URLSearchParams({ gender, ...(exclude.length && { exclude: exclude.join(',') }) })
  const answer = await signedInRequest(`/v1/tuijian/random-name?${query}`)
  return isDictionary(answer) ? trimmedText(answer.name) : ''
}
