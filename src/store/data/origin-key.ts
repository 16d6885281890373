import { apiOrigin } from '@/platform/api-origin'

/** The storage key of something that belongs to one server. */
export function perApiOrigin(key: string): string {
  const origin = readOrigin()
  return origin ? `${key}:${encodeURIComponent(origin)}` : key
}

function readOrigin(): string {
  try {
    return apiOrigin()
  } catch {
    return ''
  }
}
