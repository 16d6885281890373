import { isZoomed, scaleAround, type PhotoTransform, type Point } from './photo-transform'

export interface Finger extends Point {
  id: number
}

/** What the fingers have done since the last of them was put down or lifted. */
export interface PhotoGesture {
  startPoints: Finger[]
  startTransform: PhotoTransform
  /** No tap any more. */
  moved: boolean
}

const MOVE_PX = 8
const MAX_FINGERS = 4

export function fingersOf(touches: TouchList): Finger[] {
  return [...touches]
    .slice(0, MAX_FINGERS)
    .map(({ identifier: id, clientX: x, clientY: y }) => ({ id, x, y }))
}

export function startGesture(fingers: Finger[], startTransform: PhotoTransform, moved = false): PhotoGesture {
  return { startPoints: fingers.slice(0, 2), startTransform, moved: moved || fingers.length > 1 }
}

/** Where the photo lies now, before it is kept within its bounds. */
export function followFingers(
  gesture: PhotoGesture,
  fingers: Finger[],
  current: PhotoTransform,
  centre: Point,
): PhotoTransform {
  const points = usedFingers(gesture, fingers)
  if (!points.length) return current
  // Another finger takes over from where the photo is, without a jump.
  if (keyOf(points) !== keyOf(gesture.startPoints)) {
    Object.assign(gesture, startGesture(points, current, gesture.moved))
  }
  const { startPoints, startTransform } = gesture
  const [point, second] = points
  const [start, secondStart] = startPoints
  if (!point || !start) return current
  if (second && secondStart) {
    gesture.moved = true
    const spread = distance(start, secondStart)
    const factor = spread ? distance(point, second) / spread : 1
    const from = middle(start, secondStart)
    return scaleAround(startTransform, startTransform.scale * factor, from, middle(point, second), centre)
  }
  gesture.moved ||= distance(point, start) > MOVE_PX
  if (!isZoomed(startTransform)) return startTransform
  return {
    scale: startTransform.scale,
    x: startTransform.x + point.x - start.x,
    y: startTransform.y + point.y - start.y,
  }
}

/** At most two, and rather those that the gesture began with. */
function usedFingers({ startPoints }: PhotoGesture, fingers: Finger[]): Finger[] {
  const isKnown = ({ id }: Finger) => startPoints.some((each) => each.id === id)
  return [...fingers.filter(isKnown), ...fingers.filter((finger) => !isKnown(finger))].slice(0, 2)
}

const keyOf = (fingers: Finger[]): string =>
  fingers
    .map(({ id }) => id)
    .sort()
    .join()

export const distance = (a: Point, b: Point): number => Math.hypot(a.x - b.x, a.y - b.y)

const middle = (a: Point, b: Point): Point => ({ x: (a.x + b.x) / 2, y: (a.y + b.y) / 2 })
