import { getAccessToken } from '@/core/session/access'
import { forgetWith } from '@/core/session/forgetting'
import { mediaOrigin } from '@/platform/api-origin'
import { callApiForFile } from '@/platform/call-api'

/** What an audio element plays. Whoever gets a `revoke` calls it when it is done. */
export interface PlayableSource {
  src: string
  revoke?: () => void
}

const MEDIA_FOLDER = 'corvane/'
const PREVIEW_PREFETCH_LIMIT = 12
const SCHEMES = ['http:', 'https:', 'blob:']

interface KeptClip {
  /** Null for a broken one. */
  src: Promise<string | null>
  /** Of those who play it now. */
  uses: number
  isForgotten?: boolean
}

/** Clips that may be tapped next, the oldest first. */
const prefetched = new Map<string, KeptClip>()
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
  const store = URL.canParse(mediaOrigin()) ? new URL(mediaOrigin()).hostname : ''
  const isStore = store !== '' && (hostname === store || hostname.endsWith(`.${store}`))
  return isStore && pathname.replace(/^\/+/, '').startsWith(MEDIA_FOLDER)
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
  const clip: KeptClip = { src: fetchPreviewAudio(url).catch(() => null), uses: 0 }
  prefetched.set(url, clip)
  void clip.src.then((src) => {
    if (!src && prefetched.get(url) === clip) prefetched.delete(url)
  })
}

function forgetOldest(): void {
  const [oldest] = prefetched
  if (!oldest) return
  const [url, clip] = oldest
  prefetched.delete(url)
  clip.isForgotten = true
  giveBack(clip)
}

/** A clip that is playing is heard to its end. */
function giveBack(clip: KeptClip): void {
  if (clip.isForgotten && !clip.uses) void clip.src.then((src) => src && URL.revokeObjectURL(src))
}

export async function resolvePreviewSource(url: string): Promise<PlayableSource> {
  if (!needsPreviewProxy(url)) return { src: url }
  const kept = prefetched.get(url)
  if (kept) {
    kept.uses += 1
    const src = await kept.src
    const revoke = () => {
      kept.uses -= 1
      giveBack(kept)
    }
    if (src) return { src, revoke }
  }
  try {
    const src = await fetchPreviewAudio(url)
    return { src, revoke: () => URL.revokeObjectURL(src) }
  } catch {
    return { src: url }
  }
}
