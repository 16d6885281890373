/*
 * Runs the steps that turn a rig into a standing couple: place both, ground the feet, then part
 * the bodies or record a manual overlap. World matrices are refreshed after placing and again
 * after parting, so that what follows reads current positions. The final yaw is a step of its own,
 * which the caller takes after layoutPair.
 */
import { manualCollisionRecord, resolveBodyOverlap } from './body-overlap'
import { groundFeet } from './ground-feet'
import { placePair } from './place-pair'
import type { PoseState } from './pose-state'

/** The finished couple stands turned by this; everything is solved before the turn. */
export const PAIR_YAW = 0.025

export type LaidOutPair = Pick<PoseState, 'pair' | 'personA' | 'personB' | 'rig' | 'heightA' | 'heightB'>

export function placeFromRig({ personA, personB, heightA, heightB, rig }: LaidOutPair): void {
  // An override of 0 makes the wanted distance 0, so placePair leaves overlapping roots where the
  // offsets put them.
  placePair(personA, personB, heightA, heightB, rig, rig.manualOverlap ? 0 : rig.minimumPairDistanceOverride)
}

export function separateBodies({ personA, personB, rig }: LaidOutPair): void {
  rig.bodyCollision = rig.manualOverlap
    ? manualCollisionRecord()
    : resolveBodyOverlap(personA, personB, rig.offsets, rig.collisionPolicy)
}

/** Bodies and legs, without the arms. Leaves the pair unturned. */
export function layoutPair(state: LaidOutPair): void {
  // Takes back the yaw an earlier turnPair left, or this solve would run in a turned pair.
  state.pair.rotation.y = 0
  placeFromRig(state)
  state.pair.updateMatrixWorld(true)
  groundFeet(state)
  separateBodies(state)
  state.pair.updateMatrixWorld(true)
}

export function turnPair(pair: PoseState['pair']): void {
  pair.rotation.y = PAIR_YAW
  pair.updateMatrixWorld(true)
}
