import { apiOrigin } from './api-origin'

/** Pictures come encrypted, or from the very server that answers this client's requests. */
export function isTrustedPictureUrl(url: string): boolean {
  return url.startsWith('https://') || url.startsWith(`${apiOrigin()}/`)
}
