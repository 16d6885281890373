/*
 * Brings solved arm joints into world space and offers the walk over arms that the reports share.
 * ArmState keeps its joints in the pair's space, so each is cloned before localToWorld, which
 * writes into its argument and would otherwise spoil the solve's own data.
 */
import { type Object3D, Vector3 } from 'three'
import type { ArmKey } from '../../engine/figures/person'
import type { Triple } from '../../engine/geometry/triple'
import type { ArmState } from '../../engine/layout/arm-state'
import type { PoseState } from '../../engine/layout/pose-state'

export interface ArmPoints {
  readonly shoulder: Vector3
  readonly elbow: Vector3
  readonly wrist: Vector3
}

/** A solve leaves joints in the pair's space, and the pair then stands turned. */
export const jointsInWorld = (
  { pair }: Pick<PoseState, 'pair'>,
  { shoulder, elbow, wrist }: ArmState,
): ArmPoints => ({
  shoulder: pair.localToWorld(shoulder.clone()),
  elbow: pair.localToWorld(elbow.clone()),
  wrist: pair.localToWorld(wrist.clone()),
})

export const placeOf = (node: Object3D): Triple => node.getWorldPosition(new Vector3()).toArray()

/**
 * The result has exactly the keys of armStates, so an arm that is not there is left out rather
 * than set to null.
 */
export const eachArm = <Value>(
  { armStates }: PoseState,
  read: (arm: ArmState, key: ArmKey) => Value,
): Partial<Record<ArmKey, Value>> =>
  Object.fromEntries(Object.entries(armStates).map(([key, arm]) => [key, read(arm, key as ArmKey)]))

export type ArmWorld = ReturnType<typeof reportArmWorld>

export const reportArmWorld = (pose: PoseState) =>
  eachArm(pose, (arm) => {
    const { shoulder, elbow, wrist } = jointsInWorld(pose, arm)
    // The hand's first child is taken for the palm, and a hand without children reports null.
    const [palm] = arm.hand.children
    return {
      shoulder: shoulder.toArray(),
      elbow: elbow.toArray(),
      wrist: wrist.toArray(),
      hand: placeOf(arm.hand),
      palm: palm ? placeOf(palm) : null,
    }
  })
