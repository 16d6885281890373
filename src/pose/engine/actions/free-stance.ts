/*
 * Turns one person's free-pose settings and height into a placement and, for some stances, edits
 * to torso, head, legs and arms. The stance picks a helper, which gives a BodyFrame the heading
 * and brings it to the floor spot x, z. Sitting and kneeling pin the hip and then aim the legs at
 * points near the floor; lying measures the turned frame first and shifts it afterwards. Sitting
 * and kneeling take their lengths as fractions of h, so they scale with the person.
 */
import type { PersonId } from '../figures/person'
import type { ArmTarget } from '../layout/arm-target'
import type { HeadEdit, ManualBody } from '../layout/pose-rig'
import type { ActionLegs, ActionPlacement } from './action-types'
import { BACK_POINT, BODY_DIMENSIONS, BodyFrame, HIP_POINT } from './body-frame'
import type { FreePerson } from './free-pose'
import { forwardOf, leftwardOf, vec3 } from './points'
import { armToPoint, perSide, standingFrame } from './pose-records'
import { LYING_GAP } from './postures'

/** Lifts the chin of somebody who lies on their back. */
const FREE_LIE_HEAD_PITCH = 0.42

/** What one person of a free pose adds to the action. */
export interface FreeStanceParts {
  placement: ActionPlacement
  body?: Partial<ManualBody>
  head?: Partial<HeadEdit>
  /**
   * Null for standing and lying, which set no leg targets.
   */
  legs: ActionLegs | null
  arms: ArmTarget[]
}

/**
 * There is no default branch: a new stance needs a case here, or the call would return undefined
 * at run time.
 */
export function composeFreeStance(id: PersonId, h: number, person: FreePerson): FreeStanceParts {
  const { stance, x, z, yaw } = person
  switch (stance) {
    case 'stand':
      return { placement: standingFrame(id, h, x, z, yaw).placement(), legs: null, arms: [] }
    case 'sit':
      return sitOnFloor(id, h, person)
    case 'kneel':
      return kneel(id, h, person)
    case 'lie':
      return { ...lie(id, h, person), legs: null, arms: [] }
  }
}

/** A point beside and before the person, at a height; sideways counts towards their left. */
const floorPoint = ({ x, z, yaw }: FreePerson, sideways: number, ahead: number, height: number) =>
  vec3(x, height, z).addScaledVector(leftwardOf(yaw), sideways).addScaledVector(forwardOf(yaw), ahead)

/** Knees drawn up, a hand on each. */
function sitOnFloor(id: PersonId, h: number, person: FreePerson): FreeStanceParts {
  const { x, z, yaw } = person
  const frame = new BodyFrame(id, h, { yaw }).pin(HIP_POINT, vec3(x, 0.075 * h, z))
  const legs = perSide((sign) => {
    const ankle = floorPoint(person, 0.09 * h * sign, 0.27 * h, BODY_DIMENSIONS.ankle * h)
    // Mostly upward, with a part forward and a part outward, so the knee rises above the line from
    // hip to ankle. Built from the heading, the hint turns with the person.
    const bend = vec3(0, 1)
      .addScaledVector(forwardOf(yaw), 0.3)
      .addScaledVector(leftwardOf(yaw), 0.3 * sign)
    return frame.leg(ankle, bend)
  })
  const arms = perSide((sign, side) =>
    armToPoint(id, side, floorPoint(person, 1.05 * 0.09 * h * sign, 0.15 * h, 0.29 * h), [
      0.6 * sign,
      -1,
      0.2,
    ]),
  )
  return { placement: frame.placement(), body: { torsoPitch: 0.12 }, legs, arms: [arms.left, arms.right] }
}

function kneel(id: PersonId, h: number, person: FreePerson): FreeStanceParts {
  const { x, z, yaw } = person
  // A tenth of a thigh lower than an upright thigh would hold the hip, so the thighs slope forward
  // to the knees.
  const hipY = 0.035 * h + 0.9 * BODY_DIMENSIONS.thigh * h
  const frame = new BodyFrame(id, h, { yaw }).pin(HIP_POINT, vec3(x, hipY, z))
  const legs = perSide((sign) => {
    const ankle = floorPoint(person, 0.085 * h * sign, -0.135 * h, 0.047 * h)
    return frame.leg(ankle, vec3(0, -0.4).add(forwardOf(yaw)))
  })
  return { placement: frame.placement(), legs, arms: [] }
}

/** On the back, the head towards the heading. */
function lie(
  id: PersonId,
  h: number,
  { x, z, yaw }: FreePerson,
): Pick<FreeStanceParts, 'placement' | 'head'> {
  // Tipping back by a quarter turn sends the head opposite to where the frame faces, hence the
  // extra half turn of yaw.
  const frame = new BodyFrame(id, h, { yaw: yaw + Math.PI, pitch: -Math.PI / 2 })
  const hip = frame.world(HIP_POINT.x, HIP_POINT.y, HIP_POINT.z)
  const back = frame.world(BACK_POINT.x, BACK_POINT.y, BACK_POINT.z)
  // Both points were read before this move, so the differences bring the hip over x, z and the
  // back to LYING_GAP above the floor.
  frame.at(x - hip.x, LYING_GAP - back.y, z - hip.z)
  return { placement: frame.placement(), head: { pitch: FREE_LIE_HEAD_PITCH } }
}
