import type { Triple } from '../geometry/triple'
import type { PersonId, Side } from '../figures/person'

interface ArmOf {
  readonly owner: PersonId
  readonly side: Side
  /** The wrist lands on the point itself, and the arm turns about it until it is clear of the bodies. */
  readonly exact?: boolean
  /** Towards where an exact arm bends, in the owner's torso frame. */
  readonly elbow?: Triple
}

/**
 * What a hand reaches for: a point of somebody's torso or head (fractions of that person's height), of the
 * pair's space (metres) or of the scene.
 */
export type ArmTarget = ArmOf &
  (
    | { readonly kind: 'torso' | 'head'; readonly person: PersonId; readonly point: Triple }
    | { readonly kind: 'pair'; readonly point: Triple }
    | { readonly kind: 'scene'; readonly anchor: string; readonly offset?: Triple }
  )
