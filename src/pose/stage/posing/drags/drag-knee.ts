/*
 * Poses a leg from its knee. The knee is kept at thigh's length from the hip in the direction of
 * the finger, within limits of height; the ankle is then derived from it, on the ground or hanging
 * below a raised knee. Hip, knee and ankle are turned into a foot target and a bend direction in
 * the space of bodyRoot, which the solve takes from there.
 */
import { Line3, MathUtils, Vector3 } from 'three'
import { SHIN_LENGTH, THIGH_LENGTH } from '../../../engine/figures/proportions'
import { solvePose } from '../../../engine/solve/solve-pose'
import { figureOf, legOf } from '../figure-of'
import { groundHeight } from '../ground-height'
import type { Posing } from '../posing'
import type { DragStep, Held } from './drag'
import { RAISE } from './drag-foot'
import { followOnPlane } from './pointer'

/** The way over the ground that a bone of this length goes while it rises by `up`. */
const levelWay = (length: number, up: number): number => Math.sqrt(Math.max(0, length ** 2 - up ** 2))

/**
 * A direction straight up or down has no level part to normalize, so the other one stands in. It
 * comes as a clone because the caller scales the result in place.
 */
function levelUnit(direction: Vector3, otherwise: Vector3): Vector3 {
  const level = direction.clone().setY(0)
  return level.lengthSq() < 1e-8 ? otherwise.clone() : level.normalize()
}

/** The knee follows the finger around the hip; the foot stays on the ground until it is pulled up. */
export function dragKnee(
  { stage }: Posing,
  { owner, side, limb: key }: Held,
  { clientY }: { clientY: number },
) {
  const { pose } = stage
  const { rig } = pose
  if (!key || !side) return null
  const figure = figureOf(pose, owner)
  const { bodyRoot } = figure.userData.poseRig
  const leg = legOf(figure, side)
  const { height } = figure.userData
  const [upper, lower] = [THIGH_LENGTH * height, SHIN_LENGTH * height]
  const [hipPlace, kneePlace, anklePlace] = [leg.root, leg.knee, leg.ankle].map((joint) =>
    joint.getWorldPosition(new Vector3()),
  )
  const follow = followOnPlane(stage, kneePlace)
  const ground = groundHeight(stage, owner)
  // Fixed at the press, so the foot keeps to one side of the knee during the whole drag.
  const towardsAnkle = levelUnit(anklePlace.clone().sub(kneePlace), new Vector3(0, 0, 1))

  const step: DragStep = (pointer) => {
    const point = follow(pointer)
    if (!point) return
    const hip = leg.root.getWorldPosition(hipPlace)
    const direction = point.sub(hip)
    // A finger right on the hip gives no direction. The knee's place at the press is used then,
    // and straight ahead if that fails as well.
    if (direction.lengthSq() < 1e-8) direction.copy(kneePlace).sub(hip)
    if (direction.lengthSq() < 1e-8) direction.set(0, 0, 1)
    direction.normalize()
    const isRaised = clientY - pointer.clientY > RAISE
    // With the hip at 0.8 and a thigh of 0.4, a knee whose foot stays down reaches 0.408 at most,
    // and a raised one 1.18.
    const highest = hip.y + (isRaised ? 0.95 : -0.98) * upper
    const lowest = ground + 0.02 * lower
    // Where the hip is so low that the limits cross, the lower one wins and the knee stays above
    // the ground.
    const kneeY = MathUtils.clamp(hip.y + upper * direction.y, lowest, Math.max(lowest, highest))
    // The height is settled first, and the level way makes up the rest of the thigh: for a length
    // of 0.5 and a drop of 0.3 it is 0.4.
    const knee = levelUnit(direction, towardsAnkle)
      .multiplyScalar(levelWay(upper, kneeY - hip.y))
      .add(hip)
      .setY(kneeY)
    const ankle = isRaised
      ? knee.clone().setY(Math.max(ground, kneeY - lower))
      : knee
          .clone()
          .addScaledVector(towardsAnkle, levelWay(lower, kneeY - ground))
          .setY(ground)

    const [start, bent, end] = [hip, knee, ankle].map((joint) => bodyRoot.worldToLocal(joint.clone()))
    // The bend points from the nearest place on the line between hip and ankle to the knee. A
    // straight leg has none, so it gets forwards.
    const bend = bent.clone().sub(new Line3(start, end).closestPointToPoint(bent, true, new Vector3()))
    if (bend.lengthSq() < 1e-8) bend.set(0, 0, 1)
    const { x, y, z } = end
    rig.legTargets[key] = { x, y, z, bend: bend.normalize().toArray(), grounded: !isRaised }
    rig.actionSafety = null
    solvePose(pose)
  }
  return step
}
