/*
 * Plots how the rider travels: a seed string picks one of a fixed set of ways, whose corner points
 * become two SVG paths, one to the shop and one on to the home. The raw corner points are handed
 * on as well, so that viewOf can frame the whole way at a given aspect ratio. headingFor stands
 * apart and turns a movement into a direction index that counts clockwise from east, since y grows
 * downward.
 */
import { WORLD } from './city'

export interface Point {
  x: number
  y: number
}
export interface View extends Point {
  w: number
  h: number
}
export interface RiderWay {
  shop: Point
  /** To the shop, and from there to the door. */
  approachPath: string
  routePath: string
  points: Point[]
}

const at = (x: number, y: number): Point => ({ x, y })
export const HOME = at(420, 240)

const PICKUP_DISTANCE = 46
const BEND = 12
const BUBBLE_ROOM = 88
const MARGIN = 144
const LEAST_WIDTH = 330
const MOST = { w: 820, h: 680 }

/**
 * Each approach ends on the very point where its route starts, which is the shop.
 */
const WAYS: [approach: Point[], route: Point[]][] = [
  [
    [at(80, 390), at(80, 150)],
    [at(80, 150), at(300, 150), at(300, 240), HOME],
  ],
  [
    [at(500, 70), at(175, 70)],
    [at(175, 70), at(175, 240), HOME],
  ],
  [
    [at(175, 70), at(500, 70)],
    [at(500, 70), at(500, 240), HOME],
  ],
  [
    [at(80, 70), at(80, 310)],
    [at(80, 310), at(300, 310), at(300, 240), HOME],
  ],
  [
    [at(80, 390), at(300, 390)],
    [at(300, 390), at(300, 240), HOME],
  ],
  [
    [at(175, 390), at(500, 390)],
    [at(500, 390), at(500, 240), HOME],
  ],
]

const distance = (a: Point, b: Point) => Math.hypot(b.x - a.x, b.y - a.y)

function toward(from: Point, to: Point, by: number): Point {
  // Two equal points would divide by zero; with 1 the result is simply from.
  const length = distance(from, to) || 1
  return at(from.x + ((to.x - from.x) / length) * by, from.y + ((to.y - from.y) / length) * by)
}

export function wayNumber(seed: string | undefined): number {
  // Cutting the sum to unsigned 32 bits each time keeps the remainder from being negative; 'a'
  // gives 97 and so way 1.
  const hash = [...(seed ?? '')].reduce((sum, sign) => (Math.imul(sum, 31) + sign.charCodeAt(0)) >>> 0, 0)
  return hash % WAYS.length
}

export function riderWayOf(seed: string | undefined): RiderWay {
  const [approach, route] = WAYS[wayNumber(seed)]!
  const [shop, next, ...rest] = route as [Point, Point, ...Point[]]
  // The approach runs on 46 units past the shop to this point, and the route starts here, so the
  // two paths join without a gap.
  const pickup = toward(shop, next, PICKUP_DISTANCE)
  return {
    shop,
    approachPath: roundedPath([...approach, pickup]),
    routePath: roundedPath([pickup, next, ...rest]),
    points: [...approach, ...route],
  }
}

const text = ({ x, y }: Point) => `${+x.toFixed(3)} ${+y.toFixed(3)}`

export function roundedPath(points: readonly Point[]): string {
  return points
    .map((point, index) => {
      const [before, after] = [points[index - 1], points[index + 1]]
      if (!before) return `M${text(point)}`
      if (!after) return `L${text(point)}`
      // Half of each neighbouring stretch at most, so bends at both ends of a short stretch can't
      // overlap.
      const bend = Math.min(BEND, distance(before, point) / 2, distance(point, after) / 2)
      return `L${text(toward(point, before, bend))} Q${text(point)} ${text(toward(point, after, bend))}`
    })
    .join(' ')
}

/** The part of the city that holds the whole way, with room for the rider's words above it. */
export function viewOf(points: readonly Point[], aspect: number): View {
  const xs = [...points, HOME].map(({ x }) => x)
  const ys = [...points, HOME].map(({ y }) => y)
  const [left, right] = [Math.min(...xs), Math.max(...xs)]
  const [top, bottom] = [Math.min(...ys) - BUBBLE_ROOM, Math.max(...ys)]

  let w = Math.max(right - left + MARGIN, LEAST_WIDTH)
  let h = Math.max(bottom - top + MARGIN, LEAST_WIDTH / aspect)
  if (w / h < aspect) w = h * aspect
  else h = w / aspect
  if (w > MOST.w) [w, h] = [MOST.w, MOST.w / aspect]
  if (h > MOST.h) [w, h] = [MOST.h * aspect, MOST.h]

  const clamp = (value: number, least: number, most: number) => Math.min(Math.max(value, least), most)
  return {
    x: clamp((left + right - w) / 2, WORLD.left, WORLD.right - w),
    y: clamp((top + bottom - h) / 2, WORLD.top, WORLD.bottom - h),
    w,
    h,
  }
}

const EIGHTH = 45
const TURN_FROM = 30

/** One of eight directions; a small change of direction doesn't turn the rider. */
export function headingFor(before: number, dx: number, dy: number): number {
  if (Math.hypot(dx, dy) < 0.5) return before
  const angle = (Math.atan2(dy, dx) * 180) / Math.PI
  // Brings the difference into -180 to 180, so from heading 7 to angle 0 it is 45 and not -315.
  const difference = ((((angle - before * EIGHTH + 180) % 360) + 360) % 360) - 180
  // 30 is more than half of an eighth, so an angle near the border between two directions doesn't
  // make the rider flicker.
  if (Math.abs(difference) <= TURN_FROM) return before
  return ((Math.round(angle / EIGHTH) % 8) + 8) % 8
}
