import type { HandleDescriptor } from '../../handles/handle-table'
import type { RigEdit } from '../rig-edit'
import type { Pointer } from './pointer'

/** What a finger can hold: a handle, or a head itself. */
export type Held = Pick<HandleDescriptor, 'kind' | 'owner' | 'side' | 'limb'>

/** Brings what is held to the pointer, and solves the pose. */
export type DragStep = (pointer: Pointer) => void

export interface HeldDrag extends Held {
  readonly handle: string | null
  readonly step: DragStep
  readonly from: Pick<Pointer, 'clientX' | 'clientY'>
  readonly since: number
  /** A cancelled gesture no longer says where it is. */
  at: Pick<Pointer, 'clientX' | 'clientY'>
  /** The couple as it was when the finger came. */
  readonly before: RigEdit
  /** Somebody who is moved hangs a little over their place, and comes back to this. */
  readonly restLift: number | null
}
