import type { Triple } from '../geometry/triple'
import type { Both, PersonId } from '../figures/person'

/** What an applied action leaves in the rig beside the pose itself. */

/** Something built around the figures after the arms; `type` names its builder. */
export interface ActionAccessory {
  readonly type: string
  readonly [option: string]: unknown
}

export type ActionSupport =
  | { readonly person: PersonId; readonly kind: 'floor' | 'person' }
  | { readonly person: PersonId; readonly kind: 'scene'; readonly anchor: string }

export interface ActionCamera {
  /** From what is looked at to the camera. */
  readonly direction: Triple
  readonly distanceScale?: number
  readonly targetLift?: number
  readonly targetOffset?: Triple
  /** `people` leaves the set out of the frame's size. */
  readonly frame?: 'people'
}

/** What a head turns to, and how far it follows: 1 is all the way. */
export type ActionLookAt = { readonly weight?: number } & (
  { readonly target: 'partnerFace' | 'partnerTorso'; readonly offset?: Triple } | { readonly point: Triple }
)

export type ActionGaze = Partial<Readonly<Both<ActionLookAt | null>>>
