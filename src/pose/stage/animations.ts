/*
 * Describes animations as plain records: when they began, how long they last and the values at
 * both ends. They hold no present value; whoever steps one asks `easedProgress` for the current
 * time and blends the two ends by it.
 */
import { type Color, MathUtils, type Quaternion, type Vector3 } from 'three'
import { easeOutCubic } from '../engine/look/tags/height-tag-sprite'
import type { Both } from '../engine/figures/person'

/** Milliseconds of `performance.now()`. */
export interface Timed {
  readonly start: number
  /**
   * Has to be above 0: at `start` itself a duration of 0 gives 0 / 0, and the clamp lets NaN
   * through.
   */
  readonly duration: number
}

/** One number on its way. */
export interface Tween extends Timed {
  readonly from: number
  readonly to: number
}

export interface HeightAnimation extends Timed {
  readonly from: Both<number>
  readonly to: Both<number>
}

export interface ColorAnimation extends Timed {
  readonly from: Both<Color>
  readonly to: Both<Color>
}

export interface CameraPose {
  readonly position: Vector3
  readonly quaternion: Quaternion
  readonly fov: number
}

export interface ViewTransition extends Timed {
  readonly from: CameraPose
  readonly to: CameraPose
}

/** From 0 to 1, quick at first. At 1 the animation has ended. */
export const easedProgress = ({ start, duration }: Timed, now: number): number =>
  easeOutCubic(MathUtils.clamp((now - start) / duration, 0, 1))
