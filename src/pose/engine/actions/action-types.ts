/*
 * The shape of an action: how two people are placed, bent and joined, as read-only data.
 * `ActionFields` is what an author writes, with four fields required; `defineAction` fills in the
 * rest to make a full `ActionDefinition`. Its `compose` may then give `ActionParts` for the two
 * heights, which `composeAction` lays over the definition.
 */
import type { SceneId } from '../scenes/scene-ids'
import type { ActionSolver, CollisionBodyMode } from './action-vocabulary'
import type { Triple } from '../geometry/triple'
import type { ActionAccessory, ActionCamera, ActionLookAt, ActionSupport } from '../layout/action-records'
import type { Both, LimbKey, PersonId, Side } from '../figures/person'
import type { ArmTarget } from '../layout/arm-target'
import type { HeadEdit, LegTarget, ManualBody, TorsoPoint } from '../layout/pose-rig'
import type { PropId } from '../props/prop-ids'

/** Something that each of the two may have. */
export type People<T> = Partial<Readonly<Both<T>>>
type Sides<T> = { readonly [side in Side]?: T }

/** The figure's root in the pair's space: metres and radians. */
export interface ActionPlacement {
  readonly x?: number
  readonly y?: number
  readonly z?: number
  /**
   * Without the layout's own turn: `BodyFrame.placement` takes `LAYOUT_YAW_BIAS` off before it
   * stores the yaw.
   */
  readonly yaw?: number
  readonly pitch?: number
  readonly roll?: number
}

/** An ankle, in fractions of the person's height from the hip. */
export interface ActionLegTarget {
  /**
   * Positive y is upwards, so a standing ankle is negative: 0.046 of the height less 0.52 for the
   * hip gives -0.474.
   */
  readonly point: Triple
  /** Towards where the knee points. */
  readonly bend?: Triple
  readonly ground?: boolean
  readonly footPitch?: number
}

/**
 * A bare triple is the point alone, without bend, ground or foot pitch.
 */
export type ActionLegs = Sides<ActionLegTarget | Triple | null>

export interface ActionElbowTarget {
  readonly owner: PersonId
  readonly side: Side
  readonly point: Triple
}

interface ActionStance {
  readonly primarySide?: Side
  readonly span?: number
  readonly primaryZ?: number
  readonly secondaryZ?: number
  readonly primaryYaw?: number
  readonly secondaryYaw?: number
}

interface ActionSafety {
  /**
   * Required, because a given `safety` replaces the default one whole instead of being merged with
   * it.
   */
  readonly requireClear: boolean
  readonly tryHandAlternatives?: boolean
  /**
   * When given, the list needs at least one number; the default is [0].
   */
  readonly yawOffsets?: readonly number[]
  readonly contactDepthOffsets?: readonly number[]
}

type Limbs<T> = { readonly [limb in LimbKey]?: T | null }

/** Exact values of a rig, written after the action's own fields. */
export interface PoseRecipe {
  readonly manualBody?: People<Partial<ManualBody>>
  readonly headEdits?: People<Partial<HeadEdit>>
  readonly offsets?: People<{ readonly x: number; readonly z: number }>
  readonly handProps?: People<Sides<PropId | null>>
  readonly legTargets?: Limbs<LegTarget>
  readonly armTargets?: Limbs<TorsoPoint>
  readonly armElbowTargets?: Limbs<TorsoPoint>
  readonly handContact?: unknown
  readonly manualOverlap?: boolean
}

/** What the two heights decide. */
export interface ActionParts {
  /**
   * Merged per person and field over the definition's own, as are `body`, `head` and `handProps`;
   * the lists, `legTargets`, `lookAt` and `camera` replace theirs whole.
   */
  readonly placement?: People<ActionPlacement>
  readonly body?: People<Partial<ManualBody>>
  readonly head?: People<Partial<HeadEdit>>
  readonly handProps?: People<Sides<PropId | null>>
  readonly legTargets?: People<ActionLegs>
  readonly armTargets?: readonly ArmTarget[]
  readonly armElbowTargets?: readonly ActionElbowTarget[]
  readonly accessories?: readonly ActionAccessory[]
  readonly lookAt?: People<ActionLookAt | null> | null
  readonly camera?: ActionCamera | null
  readonly recipe?: PoseRecipe
}

/** What the two do, as data. */
export interface ActionDefinition extends Required<Omit<ActionParts, 'recipe'>>, Pick<ActionParts, 'recipe'> {
  readonly version: 2
  readonly id: string
  readonly label: string
  readonly category: string
  readonly solver: ActionSolver
  readonly scene: SceneId
  readonly roles: { readonly primary: PersonId; readonly secondary: PersonId }
  readonly stance: ActionStance
  /**
   * The clearance must not be negative; when `collision` is left out, it is 'resolve' with 0.01.
   */
  readonly collision: { readonly body: CollisionBodyMode; readonly clearance: number }
  readonly manualOverlap: boolean
  readonly lookAtPhone: boolean
  /**
   * Each factor must lie between 0.8 and 1.5.
   */
  readonly armReachScale: People<number>
  readonly safety: ActionSafety
  /**
   * Null is the one value the type takes, and an object here fails the check.
   */
  readonly handContact: null
  readonly supports: readonly ActionSupport[]
  /** Heights in metres. */
  readonly compose?: (heights: { hA: number; hB: number }) => ActionParts | undefined
  /** Seen through this person's eyes. */
  readonly eyeView?: PersonId | null
}

/**
 * The fields for which `defineAction` has no default.
 */
type Named = 'id' | 'label' | 'category' | 'solver'
export type ActionFields = Pick<ActionDefinition, Named> & Partial<Omit<ActionDefinition, Named>>
