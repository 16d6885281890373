import type { Group, Object3D } from 'three'
import type { Figure } from '../figures/figure'
import type { FigureMaterials } from '../figures/figure-materials'
import type { ArmKey } from '../figures/person'
import type { ArmStates } from './arm-state'
import type { PoseRig } from './pose-rig'

/** What the arm pass makes anew each time. */
export interface SolvedArms {
  /** The phone that takes the picture. */
  readonly phone: Object3D | null
  readonly armStates: ArmStates
  readonly propObjects: Partial<Record<ArmKey, Object3D>>
}

/** The couple in the scene, and the rig it is built from. */
export interface PoseState extends SolvedArms {
  readonly pair: Group
  /** Arms, hands, props and accessories; emptied by each solve. */
  readonly pose: Group
  readonly personA: Figure
  readonly personB: Figure
  phone: Object3D | null
  armStates: ArmStates
  propObjects: Partial<Record<ArmKey, Object3D>>
  readonly rig: PoseRig
  /** Metres. */
  heightA: number
  heightB: number
  readonly materials: FigureMaterials
}
