export interface Point {
  x: number
  y: number
}

export interface Size {
  width: number
  height: number
}

/** How the photo lies on the stage: scaled around its own centre, which is moved away from the stage's. */
export interface PhotoTransform extends Point {
  scale: number
}

export const IDENTITY: PhotoTransform = { scale: 1, x: 0, y: 0 }
const MAX_SCALE = 4
/** A scale this near to 1 is no zoom. */
const ZOOMED = 1.01

export const isZoomed = ({ scale }: PhotoTransform): boolean => scale > ZOOMED

/** Keeps the photo's edges at the stage's: nothing is gained by moving it further. */
export function clampTransform({ scale, x, y }: PhotoTransform, stage: Size, photo: Size): PhotoTransform {
  const clamped = Math.min(MAX_SCALE, Math.max(1, scale))
  if (clamped <= ZOOMED) return IDENTITY
  const within = (value: number, length: number, room: number) => {
    const allowed = Math.max(0, (length * clamped - room) / 2)
    // A negative zero would be written into the style.
    return Math.min(allowed, Math.max(-allowed, value)) || 0
  }
  return {
    scale: clamped,
    x: within(x, photo.width, stage.width),
    y: within(y, photo.height, stage.height),
  }
}

/** Scales so that the spot of the photo that lay under `from` comes to lie under `to`; `centre` is the stage's. */
export function scaleAround(
  start: PhotoTransform,
  scale: number,
  from: Point,
  to: Point,
  centre: Point,
): PhotoTransform {
  const next = Math.min(MAX_SCALE, Math.max(1, scale))
  const ratio = next / start.scale
  return {
    scale: next,
    x: to.x - centre.x - (from.x - centre.x - start.x) * ratio,
    y: to.y - centre.y - (from.y - centre.y - start.y) * ratio,
  }
}
