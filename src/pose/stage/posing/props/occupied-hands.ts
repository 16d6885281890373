/*
 * Looks up the current action, composes it for the heights of the two and keeps those of its hand
 * props that have a definition. Without a known action all hands come back empty.
 */
import { composeAction } from '../../../engine/actions/compose-action'
import { findAction } from '../../../engine/actions/pose-actions'
import { PERSON_IDS, SIDES } from '../../../engine/figures/person'
import { emptyHands, type PoseRig } from '../../../engine/layout/pose-rig'
import type { PoseState } from '../../../engine/layout/pose-state'
import { getPropDefinition } from '../../../engine/props/hand-props'

/** The hands that the action itself fills, and with what. */
export function occupiedHands({
  rig,
  heightA,
  heightB,
}: Pick<PoseState, 'rig' | 'heightA' | 'heightB'>): PoseRig['handProps'] {
  const hands = emptyHands()
  // The preset's id stands in when the rig has no action id.
  const action = findAction(rig.actionId ?? rig.posePresetId ?? '')
  if (!action) return hands
  const { handProps } = composeAction(action, heightA, heightB)
  for (const person of PERSON_IDS) {
    for (const side of SIDES) {
      const prop = handProps[person]?.[side] ?? null
      // An id without a definition leaves the hand free.
      if (getPropDefinition(prop)) hands[person][side] = prop
    }
  }
  return hands
}
