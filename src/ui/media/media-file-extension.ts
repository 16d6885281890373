const EXTENSIONS = new Map([
  ['audio/x-caf', 'caf'],
  ['audio/mpeg', 'mp3'],
  ['audio/mp3', 'mp3'],
  ['audio/wav', 'wav'],
  ['audio/wave', 'wav'],
  ['audio/x-wav', 'wav'],
  ['audio/webm', 'webm'],
  ['image/webp', 'webp'],
  ['image/png', 'png'],
])

/** Which extension a file of this type is sent under; the server tells the real type by the bytes. */
export function mediaFileExtension(type: string): string {
  const mime = type.replace(/;.*/s, '').trim().toLowerCase()
  return EXTENSIONS.get(mime) ?? (mime.startsWith('audio/') ? 'm4a' : 'jpg')
}
