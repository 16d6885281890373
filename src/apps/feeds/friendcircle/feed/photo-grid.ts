const BOX = { width: 240, height: 280 }

export const gridColumns = (count: number): number => (count === 1 ? 1 : count === 2 || count === 4 ? 2 : 3)

/** A single photo as large as the box allows; null when its size isn't known. */
export function singlePhotoSize({ width, height }: { width?: number; height?: number }) {
  if (!width || !height || !Number.isFinite(width) || !Number.isFinite(height)) return null
  const scale = Math.min(BOX.width / width, BOX.height / height, 1)
  const side = (length: number) => Math.max(1, Math.round(length * scale))
  return { width: side(width), height: side(height) }
}
