import { apiOrigin } from '@/platform/api-origin'
import { isTrustedPictureUrl } from '@/platform/picture-address'
import { isShareMediaAvailable, shareMedia } from './share-media'

export interface AlbumSaveOptions {
  /** Whether the saved photo must say that an AI made it. Left out, the phone decides. */
  explicitMark?: boolean
  /** For browsers: how to get the picture, and its file name without extension. */
  download?: { load: () => Promise<Blob>; basename: string }
}

const IMAGE_TYPE = /^image\/(jpeg|png|webp|avif|gif|heic|heif)$/i
const NOT_IMPLEMENTED = /not implemented|unimplemented/i
/** The browser may still be reading the file after the click. */
const KEEP_URL_MS = 60_000

/** Into the phone's album; a browser downloads the picture instead. */
export async function saveImageToAlbum(
  url: string,
  { explicitMark, download }: AlbumSaveOptions = {},
): Promise<'album' | 'download'> {
  const address = pictureAddress(url)
  if (isShareMediaAvailable()) {
    const mark = typeof explicitMark === 'boolean' ? { explicitMark } : {}
    try {
      const { saved } = await shareMedia().saveImageFromUrl({ url: address, ...mark })
      if (saved === false) throw new Error('image_save_failed')
      return 'album'
    } catch (error) {
      if (!isNotImplemented(error)) throw error
    }
  }
  if (download) return downloadImageBlob(download.load, download.basename)
  followLink({ href: address, target: '_blank', rel: 'noopener', download: '' })
  return 'download'
}

export async function downloadImageBlob(load: () => Promise<Blob>, basename: string): Promise<'download'> {
  const blob = await load()
  const kind = IMAGE_TYPE.exec(blob.type)?.[1]?.toLowerCase()
  if (!kind || !blob.size) throw new Error('invalid_image_download')
  const href = URL.createObjectURL(blob)
  followLink({ href, download: `${basename}.${kind === 'jpeg' ? 'jpg' : kind}` })
  setTimeout(() => URL.revokeObjectURL(href), KEEP_URL_MS)
  return 'download'
}

function pictureAddress(url: string): string {
  const trimmed = url.trim()
  try {
    const { href } = new URL(trimmed, apiOrigin())
    if (trimmed && isTrustedPictureUrl(href)) return href
  } catch {
    // Not an address at all.
  }
  throw new Error('invalid_image_url')
}

function followLink(attributes: Partial<HTMLAnchorElement>): void {
  const link = Object.assign(document.createElement('a'), attributes)
  document.body.append(link)
  link.click()
  link.remove()
}

function isNotImplemented(error: unknown): boolean {
  const { name, message, code } = Object(error) as Record<string, unknown>
  return [name, message, code].some((text) => NOT_IMPLEMENTED.test(String(text ?? '')))
}
