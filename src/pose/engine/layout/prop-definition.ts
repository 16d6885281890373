import type { Group, Vector3 } from 'three'
import type { HandPose } from '../figures/figure'
import type { FigureMaterials } from '../figures/figure-materials'
import type { PersonId, Side } from '../figures/person'
import type { Triple } from '../geometry/triple'
import type { PropId } from '../props/prop-ids'
import type { ArmState } from './arm-state'

type BySide = Triple | ((side: Side) => Triple)
/** Whether offset and rotation are taken in the pair's space or turn with the holder's torso. */
type PropOrientation = 'world' | 'torso'

/** How a prop looks and how it sits in the hand: an offset from it in metres, and turns about x, y and z. */
export interface PropDefinition {
  readonly handPose: HandPose
  readonly offset: BySide
  readonly rotation: BySide
  readonly orientation: PropOrientation
  readonly build: (materials: FigureMaterials) => Group
  /** Used instead when the user chose the prop. */
  readonly userScale?: number
  readonly userOffset?: BySide
  readonly userRotation?: BySide
  readonly userOrientation?: PropOrientation
}

/** What is known of a prop when it has been put into a hand. */
export interface PropPlacement {
  readonly ownerId: PersonId
  readonly side: Side
  readonly propId: PropId
  readonly arm: ArmState
  readonly definition: PropDefinition
  readonly handPosition: Vector3
}
