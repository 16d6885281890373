import type { Group, Vector3 } from 'three'
import type { Figure } from '../figures/figure'
import type { ArmKey } from '../figures/person'

/** One arm as the last solve left it. Points are those of the pair's space, before the pair is turned. */
export interface ArmState {
  readonly key: ArmKey
  readonly owner: Figure
  readonly hand: Group
  readonly shoulder: Vector3
  readonly elbow: Vector3
  readonly wrist: Vector3
  readonly upperRadius: number
  readonly lowerRadius: number
  readonly handRadius: number
  readonly maxReach: number
  readonly torsoHits: number
  readonly forearmBackward: number
  readonly armNaturalnessPenalty: number
  partnerTorsoHits: number
  crossArmGap: number
  crossLegGap: number
  selfLegGap: number
  crossBodyCollisionFree: boolean
}

export type ArmStates = Partial<Record<ArmKey, ArmState>>
