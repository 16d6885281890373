/**
 * Tells the type of a file from its first bytes, or a MIME type from the ending of a name. Both
 * lookups walk one table and take the first match, falling back to plain binary data. The order of
 * the table therefore matters: the general `ftyp` sign has to stay behind the longer ones, or
 * HEIC, AVIF and M4A files would all pass for MP4.
 */
interface MediaType {
  extension: string
  mime: string
}

const UNKNOWN: MediaType = { extension: 'bin', mime: 'application/octet-stream' }

/** What a file begins with, at which byte. */
const SIGNS: [at: number, sign: string, type: MediaType][] = [
  [0, '\x89PNG', { extension: 'png', mime: 'image/png' }],
  [0, '\xff\xd8\xff', { extension: 'jpg', mime: 'image/jpeg' }],
  [0, 'GIF8', { extension: 'gif', mime: 'image/gif' }],
  [8, 'WEBP', { extension: 'webp', mime: 'image/webp' }],
  [8, 'WAVE', { extension: 'wav', mime: 'audio/wav' }],
  [4, 'ftypheic', { extension: 'heic', mime: 'image/heic' }],
  [4, 'ftypheix', { extension: 'heic', mime: 'image/heic' }],
  [4, 'ftypmif1', { extension: 'heif', mime: 'image/heif' }],
  [4, 'ftypavif', { extension: 'avif', mime: 'image/avif' }],
  [4, 'ftypM4A', { extension: 'm4a', mime: 'audio/mp4' }],
  [4, 'ftyp', { extension: 'mp4', mime: 'video/mp4' }],
  [0, 'caff', { extension: 'caf', mime: 'audio/x-caf' }],
  [0, 'OggS', { extension: 'ogg', mime: 'audio/ogg' }],
  [0, 'ID3', { extension: 'mp3', mime: 'audio/mpeg' }],
  [0, '\xff\xfb', { extension: 'mp3', mime: 'audio/mpeg' }],
  [0, '\xff\xf3', { extension: 'mp3', mime: 'audio/mpeg' }],
  [0, '\xff\xf1', { extension: 'aac', mime: 'audio/aac' }],
  [0, '\x1aE\xdf\xa3', { extension: 'webm', mime: 'audio/webm' }],
  [0, '<svg', { extension: 'svg', mime: 'image/svg+xml' }],
]

/** Told by the bytes: a name or a claimed type says nothing. */
export function mediaTypeOf(bytes: Uint8Array): MediaType {
  // Each byte becomes the character with the same code, which lets signs such as `\xff\xd8` be
  // compared as text. Sixteen bytes are enough, since the furthest sign ends at byte 12.
  const start = String.fromCharCode(...bytes.subarray(0, 16))
  return SIGNS.find(([at, sign]) => start.startsWith(sign, at))?.[2] ?? UNKNOWN
}

export function mimeOfName(name: string): string {
  return SIGNS.find(([, , { extension }]) => name.endsWith(`.${extension}`))?.[2].mime ?? UNKNOWN.mime
}
