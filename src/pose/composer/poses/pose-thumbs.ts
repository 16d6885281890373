/**
 * Finds the picture address for a pose id, with ids taken from the file names. WebP is preferred
 * and JPEG steps in; an id that has neither yields an empty string.
 */
const webp = import.meta.glob<string>('../assets/pose-thumbs/*.webp', { eager: true, import: 'default' })
const jpeg = import.meta.glob<string>('../assets/pose-thumbs/*.jpg', { eager: true, import: 'default' })

/**
 * '../assets/pose-thumbs/scene-shirt.webp' becomes 'scene-shirt'.
 */
const idOf = (path: string): string => path.replace(/^.*\//, '').replace(/\.(?:jpe?g|png|webp)$/i, '')

const byId = (pictures: Readonly<Record<string, string>>) =>
  new Map(
    Object.entries(pictures)
      .map(([path, url]) => [idOf(path), url] as const)
      .filter(([id]) => id),
  )

const small = byId(webp)
const plain = byId(jpeg)

export const poseThumbFallbackUrl = (id: string): string => plain.get(id) ?? ''
/** Empty when the pose has no picture. */
export const poseThumbUrl = (id: string): string => small.get(id) ?? poseThumbFallbackUrl(id)
/**
 * An id with a picture in both formats is listed once.
 */
export const poseThumbIds = (): string[] => [...new Set([...small.keys(), ...plain.keys()])]
