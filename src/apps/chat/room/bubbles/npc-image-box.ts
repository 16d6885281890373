const SHORT_SIDE = 112
const LONG_SIDE = 224
const MAX_RATIO = 2.5

export interface NpcImageBox {
  width: number
  height: number
  /** The picture is longer than its box. */
  crop: boolean
}

/** The size at which a photo shows, from the size that it has. None for a size that is none. */
export function npcImageBoxSize(width: number, height: number): NpcImageBox | null {
  const isSize = (length: number) => Number.isFinite(length) && length > 0
  if (!isSize(width) || !isSize(height)) return null
  const ratio = width / height
  const box = (wide: number, high: number, crop = false) => ({
    width: Math.round(wide),
    height: Math.round(high),
    crop,
  })
  if (ratio > MAX_RATIO) return box(SHORT_SIDE * MAX_RATIO, SHORT_SIDE, true)
  if (ratio >= 2) return box(SHORT_SIDE * ratio, SHORT_SIDE)
  if (ratio >= 1) return box(LONG_SIDE, LONG_SIDE / ratio)
  if (ratio > 0.5) return box(LONG_SIDE * ratio, LONG_SIDE)
  if (ratio >= 1 / MAX_RATIO) return box(SHORT_SIDE, SHORT_SIDE / ratio)
  return box(SHORT_SIDE, SHORT_SIDE * MAX_RATIO, true)
}
