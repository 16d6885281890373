import type { ArmKey } from '../../engine/figures/person'
import type { ArmTarget } from '../../engine/layout/arm-target'
import type { PoseRig, TorsoPoint } from '../../engine/layout/pose-rig'
import type { Stage } from '../stage'
import type { HeldDrag } from './drags/drag'

/** An arm that holds a parasol up, and what the action had its hand do before. */
export interface ParasolRaise {
  readonly target: TorsoPoint
  readonly anchors: readonly ArmTarget[]
}

/** What posing knows beyond the rig. Its files take it as their first argument. */
export interface Posing {
  readonly stage: Stage
  /** What the user put into each hand. */
  userHandProps: PoseRig['handProps']
  parasolRaises: Partial<Record<ArmKey, ParasolRaise>>
  drag: HeldDrag | null
}
