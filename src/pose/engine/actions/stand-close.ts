import { BODY_DIMENSIONS } from './body-frame'

/** How somebody who faces the other bears body and head. Angles are radians, forward is above 0. */
export interface Bearing {
  readonly height: number
  readonly torsoPitch?: number
  /** The head's own tilt against the upright, whatever the body does. */
  readonly headTilt?: number
  /** Metres that the feet are off the floor. */
  readonly lift?: number
}

const { pivot: PIVOT, torsoHalfDepth: HALF_DEPTH } = BODY_DIMENSIONS
/** From the torso's pivot to the neck, and on to the middle of the head. */
const NECK = 0.28
const HEAD = 0.105
const SHOULDERS = 0.266
/** From the middle of the head to the face. */
const FACE = 0.0937

/** Where the middle of the head is: metres before the feet and above the floor. */
function headOf({ height, torsoPitch = 0, headTilt = torsoPitch, lift = 0 }: Bearing) {
  return {
    forward: height * (NECK * Math.sin(torsoPitch) + HEAD * Math.sin(headTilt)),
    up: lift + height * (PIVOT + NECK * Math.cos(torsoPitch) + HEAD * Math.cos(headTilt)),
  }
}

/** Metres between two roots at which the one's head rests on the other's chest; 0 when it is above it. */
function headOnChest(lower: Bearing, { height, torsoPitch = 0, lift = 0 }: Bearing): number {
  const head = headOf(lower)
  const aboveWaist = head.up - lift - PIVOT * height
  const shoulders = SHOULDERS * height * Math.cos(torsoPitch)
  const over = Math.max(0, aboveWaist - shoulders)
  const radius = FACE * lower.height
  if (over >= radius) return 0
  const chest = Math.min(aboveWaist, shoulders) * Math.tan(torsoPitch) + HALF_DEPTH * height
  return head.forward + chest + Math.sqrt(radius ** 2 - over ** 2)
}

/** How far apart the feet of two who face each other are when their bodies just don't touch, in metres. */
export function standClose(a: Bearing, b: Bearing, gap = 0): number {
  const [headA, headB] = [headOf(a), headOf(b)]
  const touch = FACE * (a.height + b.height) + gap
  const rise = headA.up - headB.up
  const faces = headA.forward + headB.forward + Math.sqrt(Math.max(0, touch ** 2 - rise ** 2))
  const chests = HALF_DEPTH * (a.height + b.height)
  const [lower, higher] = rise < 0 ? [a, b] : [b, a]
  return Math.max(faces, chests + gap, headOnChest(lower, higher) + gap)
}

/** How steeply the lower one looks up to the other's face, in radians. */
export function faceElevation(lower: Bearing, higher: Bearing, apart: number): number {
  const [low, high] = [headOf(lower), headOf(higher)]
  return Math.atan2(high.up - low.up, Math.max(0.01, apart - low.forward - high.forward))
}
