/*
 * Finds the figure of a person, and a leg of a figure by its side. The rig keeps the right leg at
 * index 0.
 */
import type { Figure, LegJoints } from '../../engine/figures/figure'
import type { PersonId, Side } from '../../engine/figures/person'
import type { PoseState } from '../../engine/layout/pose-state'

type Couple = Pick<PoseState, 'personA' | 'personB'>

export const figureOf = ({ personA, personB }: Couple, person: PersonId): Figure =>
  person === 'A' ? personA : personB

export const legOf = ({ userData: { poseRig } }: Figure, side: Side): LegJoints =>
  poseRig.legs[side === 'left' ? 1 : 0]
