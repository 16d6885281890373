const PICTURES = import.meta.glob<string>('./portraits/*.webp', {
  query: '?inline',
  import: 'default',
  eager: true,
})

export const portraitUrl = (key: string): string => `/media/portraits/${key}.webp`

/** The picture of somebody who was there from the start; `build/render-portraits.mjs` makes them. */
export function portraitPicture(key: string): Buffer<ArrayBuffer> | null {
  const [, base64] = PICTURES[`./portraits/${key}.webp`]?.split(',') ?? []
  return base64 ? Buffer.from(base64, 'base64') : null
}
