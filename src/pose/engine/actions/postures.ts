import type { PersonId } from '../figures/person'
import { DEFAULT_POSE_SETTINGS } from '../figures/proportions'
import type { ActionLegTarget } from './action-types'
import { BACK_POINT, BODY_DIMENSIONS, BodyFrame, HEAD_POINT, HIP_POINT } from './body-frame'
import { forwardOf, leftwardOf, vec3 } from './points'
import { perSide } from './pose-records'

/** How far apart two people who stand face to face must be for their heads to touch and no more, in metres. */
export function headsTouchAt(hA: number, hB: number): number {
  const apart = 0.09364 * hA + 0.09524 * hB
  const higher = BODY_DIMENSIONS.headCenter * (hB - hA)
  return Math.sqrt(Math.max(0, apart ** 2 - higher ** 2))
}

const MADE_FOR = { A: DEFAULT_POSE_SETTINGS.heightA / 100, B: DEFAULT_POSE_SETTINGS.heightB / 100 }

/**
 * The poses in bed are made for two heights. Everybody's head lies where it lies for these, or it would reach
 * through the headboard or into the other's; the feet give way by so many metres.
 */
export const feetGiveWay = (id: PersonId, h = MADE_FOR[id]): number =>
  BODY_DIMENSIONS.headCenter * (h - MADE_FOR[id])

/** Room between a lying back and what it lies on. */
export const LYING_GAP = 0.006

interface LyingPlace {
  headX: number
  headZ: number
  heading: number
  /** How far the upper body is raised from lying flat, in radians. */
  raise?: number
}

/** On the back, the head over the given spot. */
export function lyingFrame(
  id: PersonId,
  h: number,
  { headX, headZ, heading, raise = 0 }: LyingPlace,
): BodyFrame {
  const frame = new BodyFrame(id, h, { yaw: heading, pitch: -Math.PI / 2 + raise })
  const head = frame.world(HEAD_POINT.x, HEAD_POINT.y, HEAD_POINT.z)
  const back = frame.world(BACK_POINT.x, BACK_POINT.y, BACK_POINT.z)
  return frame.at(headX - head.x, LYING_GAP - back.y, headZ - head.z)
}

/** The lowest that a hand comes down so far aside and forward of its shoulder; just short of a straight arm. */
export function lowestHand(height: number, aside: number, forward: number): number {
  const reach = 0.985 * BODY_DIMENSIONS.arm * height
  return BODY_DIMENSIONS.shoulder * height - Math.sqrt(Math.max(0, reach ** 2 - aside ** 2 - forward ** 2))
}

interface Seat {
  x: number
  z: number
  seatY: number
  heading?: number
  /** Metres from below the hip to the foot, forwards and outwards. */
  footForward?: number
  footSpread?: number
}

export interface SeatedBody {
  body: BodyFrame
  legs: { left: ActionLegTarget; right: ActionLegTarget }
}

export function seatedFrame(id: PersonId, h: number, seat: Seat): SeatedBody {
  const { x, z, seatY, heading = 0, footForward = 0.3, footSpread = 0 } = seat
  const body = new BodyFrame(id, h, { yaw: heading }).pin(HIP_POINT, vec3(x, seatY + 0.052 * h, z))
  const forward = forwardOf(heading)
  const legs = perSide((sign, side) => {
    const ankle = body
      .hipJoint(side)
      .setY(BODY_DIMENSIONS.ankle * h)
      .addScaledVector(forward, footForward)
      .addScaledVector(leftwardOf(heading), sign * footSpread)
    return body.leg(ankle, vec3(0, 1).add(forward))
  })
  return { body, legs }
}
