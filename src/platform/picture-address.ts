import { apiOrigin } from './api-origin'

/** Pictures come encrypted, or from the very server that answers this client's requests. */
export function isTrustedPictureUrl(url: string): boolean {
  return url.startsWith('https://') || url.startsWith(`${apiOrigin()}/`)
}

/** The API serves what it stores below this path. */
const OWN_MEDIA_PATH = '/media/'

/** The key of the stored object that the address leads to. */
export function objectKeyOfUrl({ origin, pathname }: URL): string {
  const isOwn = origin === new URL(apiOrigin()).origin && pathname.startsWith(OWN_MEDIA_PATH)
  return (isOwn ? pathname.slice(OWN_MEDIA_PATH.length) : pathname).replace(/^\/+/, '')
}
