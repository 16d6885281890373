import { Quaternion, Vector3 } from 'three'
import type { PersonId, Side } from '../figures/person'
import { PERSON_PRESETS } from '../figures/person-presets'
import {
  ARM_LENGTH,
  FIGURE_PROPORTIONS,
  SHIN_LENGTH,
  THIGH_LENGTH,
  TORSO_PIVOT_ABOVE_HIP,
} from '../figures/proportions'
import { LAYOUT_YAW_BIAS, turnRoot } from '../layout/place-pair'
import type { ActionLegTarget, ActionPlacement } from './action-types'
import { toTriple } from './points'

const { hipX, hipY, shoulderX } = FIGURE_PROPORTIONS
const { A, B } = PERSON_PRESETS

/** Where the parts of a figure lie, in fractions of its height. */
export const BODY_DIMENSIONS = Object.freeze({
  hip: hipY,
  pivot: hipY + TORSO_PIVOT_ABOVE_HIP,
  shoulder: 0.768,
  headCenter: 0.953,
  ankle: 0.046,
  thigh: THIGH_LENGTH,
  shin: SHIN_LENGTH,
  arm: ARM_LENGTH,
  torsoHalfDepth: 0.05,
  hipX: Object.freeze({ A: hipX * A.hipWidth, B: hipX * B.hipWidth }),
  shoulderX: Object.freeze({ A: shoulderX * A.shoulderScale, B: shoulderX * B.shoulderScale }),
})

/** The body's root, from which legs are measured. */
export const HIP_POINT = Object.freeze(new Vector3(0, BODY_DIMENSIONS.hip, 0.006))
export const HEAD_POINT = Object.freeze(new Vector3(0, BODY_DIMENSIONS.headCenter, 0.008))
/** The back of the torso, on which a lying figure rests. */
export const BACK_POINT = Object.freeze(
  new Vector3(0, BODY_DIMENSIONS.pivot, -BODY_DIMENSIONS.torsoHalfDepth),
)

export interface BodyAngles {
  yaw?: number
  pitch?: number
  roll?: number
}

/**
 * One person's body as a rigid frame: says where its parts are in the pair's space, in metres, and turns
 * points of that space into what an action stores. Local points are fractions of the person's height.
 */
export class BodyFrame {
  readonly yaw: number
  readonly pitch: number
  readonly roll: number
  readonly origin = new Vector3()
  private readonly rotation: Quaternion
  private readonly inverse: Quaternion

  constructor(
    readonly id: PersonId,
    readonly h: number,
    { yaw = 0, pitch = 0, roll = 0 }: BodyAngles = {},
  ) {
    this.yaw = yaw
    this.pitch = pitch
    this.roll = roll
    this.rotation = turnRoot(new Quaternion(), yaw, pitch, roll)
    this.inverse = this.rotation.clone().invert()
  }

  /** Moves the body so that the local point lands on the world point. */
  pin(local: Vector3, world: Vector3): this {
    this.origin.copy(local).multiplyScalar(-this.h).applyQuaternion(this.rotation).add(world)
    return this
  }

  at(x: number, y: number, z: number): this {
    this.origin.set(x, y, z)
    return this
  }

  world(x: number, y: number, z: number): Vector3 {
    return new Vector3(x, y, z).multiplyScalar(this.h).applyQuaternion(this.rotation).add(this.origin)
  }

  local(world: Vector3): Vector3 {
    return world.clone().sub(this.origin).applyQuaternion(this.inverse).divideScalar(this.h)
  }

  hipJoint(side: Side): Vector3 {
    const x = BODY_DIMENSIONS.hipX[this.id]
    return this.world(side === 'left' ? x : -x, HIP_POINT.y, HIP_POINT.z)
  }

  /** `bend` is the direction towards which the knee points. */
  leg(
    ankle: Vector3,
    bend: Vector3 | null,
    { ground = false, footPitch = 0 }: { ground?: boolean; footPitch?: number } = {},
  ): ActionLegTarget {
    const { x, y, z } = this.local(ankle)
    return {
      point: [x, y - BODY_DIMENSIONS.hip, z],
      ...(bend && { bend: toTriple(bend.clone().applyQuaternion(this.inverse)) }),
      ...(ground && { ground }),
      ...(footPitch !== 0 && { footPitch }),
    }
  }

  placement(extra: Partial<ActionPlacement> = {}): ActionPlacement {
    const { x, y, z } = this.origin
    const yaw = this.yaw - LAYOUT_YAW_BIAS[this.id]
    return { x, y, z, yaw, pitch: this.pitch, roll: this.roll, ...extra }
  }
}
