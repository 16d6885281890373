import { getAccessToken } from '@/core/session/access'
import { forgetWith } from '@/core/session/forgetting'
import { callApiForFile } from '@/platform/call-api'

/** What an audio element plays. Whoever gets a `revoke` calls it when it is done. */
export interface PlayableSource {
  src: string
  revoke?: () => void
}

const MEDIA_STORE_HOST = import.meta.env.VITE_MEDIA_STORE_HOST || 'media.example.com'
const MEDIA_FOLDER = 'corvane/'
const PREVIEW_PREFETCH_LIMIT = 12
const SCHEMES = ['http:', 'https:', 'blob:']

/** Clips that may be tapped next, the oldest first; a broken one gives null. */
const prefetched = new Map<string, Promise<string | null>>()
forgetWith('user', () => {
  while (prefetched.size) forgetOldest()
})

/** Empty for whatever can't be played. */
export function normalizePreviewUrl(address: unknown): string {
  const trimmed = typeof address === 'string' ? address.trim() : ''
  const base = typeof location === 'undefined' ? 'https://localhost' : location.href
  if (!trimmed || !URL.canParse(trimmed, base)) return ''
  const { protocol, href } = new URL(trimmed, base)
  return SCHEMES.includes(protocol) ? href : ''
}

/** Clips in the media store are only for who is signed in. */
function needsPreviewProxy(address: string): boolean {
  const { hostname, pathname } = new URL(address)
  return hostname.includes(MEDIA_STORE_HOST) && pathname.replace(/^\/+/, '').startsWith(MEDIA_FOLDER)
}

async function fetchPreviewAudio(address: string): Promise<string> {
  if (!getAccessToken()) throw new Error('未登录')
  const query = { url: address }
  const { status, file } = await callApiForFile('/v1/tts/voices/preview-audio', { query })
  if (!file) throw new Error(`preview_fetch_${status}`)
  return URL.createObjectURL(file)
}

/** Fetches a clip that the user is likely to play. */
export function prefetchVoicePreview(address: unknown): void {
  const url = normalizePreviewUrl(address)
  if (!url || prefetched.has(url) || !needsPreviewProxy(url)) return
  if (prefetched.size >= PREVIEW_PREFETCH_LIMIT) forgetOldest()
  const pending = fetchPreviewAudio(url).catch(() => {
    if (prefetched.get(url) === pending) prefetched.delete(url)
    return null
  })
  prefetched.set(url, pending)
}

function forgetOldest(): void {
  const [oldest] = prefetched
  if (!oldest) return
  prefetched.delete(oldest[0])
  void oldest[1].then((src) => src && URL.revokeObjectURL(src))
}

export async function resolvePreviewSource(url: string): Promise<PlayableSource> {
  if (!needsPreviewProxy(url)) return { src: url }
  const kept = await prefetched.get(url)
  // It may have been given up while it was still on its way.
  if (kept && prefetched.has(url)) return { src: kept }
  try {
    const src = await fetchPreviewAudio(url)
    return { src, revoke: () => URL.revokeObjectURL(src) }
  } catch {
    return { src: url }
  }
}
