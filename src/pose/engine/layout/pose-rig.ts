import type { Object3D, Quaternion, Vector3 } from 'three'
import { FIGURE_PROPORTIONS } from '../figures/proportions'
import { LIMB_KEYS, type ArmKey, type Both, type LegKey, type PersonId, type Side } from '../figures/person'
import type { Triple } from '../geometry/triple'
import type { PropId } from '../props/prop-ids'
import type { ActionAccessory, ActionCamera, ActionGaze, ActionSupport } from './action-records'
import type { ArmStates } from './arm-state'
import type { ArmTarget } from './arm-target'
import type { KissRecord } from './kiss-record'
import type { PropPlacement } from './prop-definition'

/** How one person's body stands and bends. Angles are radians. */
export interface ManualBody {
  /** The hip's height as a fraction of the person's. */
  hipY: number
  torsoPitch: number
  torsoRoll: number
  rotationY: number
  /** Metres between the floor and the figure's root. */
  liftY: number
  /** Pitches the whole figure; -π/2 lays it on its back. */
  rootPitch: number
  /** Turns the whole figure about its own long axis. */
  rootRoll: number
  /** Above 0 the toes point down: tiptoe. */
  anklePitch: number
  /** Swings the straight legs. */
  legPitch?: number
}

export interface HeadEdit {
  yaw: number
  pitch: number
  roll: number
  /** Turned by hand: the head no longer follows the other's face by itself. */
  manual: boolean
  /** A turn kept from an earlier gaze; the three angles come on top of it. */
  lookBase?: Quaternion | null
}

/** In the owner's torso frame, in fractions of the owner's height, so that it moves with the body. */
export interface TorsoPoint {
  x: number
  y: number
  z: number
}

/** Where an ankle goes, in the owner's body-root frame, in fractions of the owner's height. */
export interface LegTarget {
  x: number
  y: number
  z: number
  /** Towards where the knee points; forward when absent. */
  bend?: Triple | null
  /** False: the body isn't lowered or raised until its feet meet the floor. */
  grounded?: boolean
  footPitch?: number
}

export interface AnchoredArmTarget extends TorsoPoint {
  exact?: { readonly world: Vector3; readonly elbowDirection: Vector3 }
}

export interface BodyCollisionReport {
  readonly mode: 'resolve' | 'measure' | 'manual'
  readonly clearance: number
  /** Metres between the two bodies; null when one has no box. */
  readonly gap: number | null
  readonly passes: number
  readonly resolved: boolean
  readonly lastAxis: 'x' | 'z' | null
  readonly manualOverlap?: true
}

export interface CollisionPolicy {
  /** Only `resolve` pushes the bodies apart; `check` measures like `measure`. */
  body: 'resolve' | 'measure' | 'check'
  clearance: number
}

export interface BuiltArm {
  readonly elbow: Vector3
  readonly wrist: Vector3
}

export interface PlacedPhone {
  readonly position: Vector3
  readonly quaternion: Quaternion
}

export interface SelfieVariant {
  readonly holder: PersonId
  /** On which side the holder stands, as the camera sees it. */
  readonly side: Side
  /** The hand with the phone; the one away from the partner when absent. */
  readonly phoneSide?: Side
  readonly phoneFacing?: 'heads'
}

export type Offsets = Both<{ x: number; z: number }>
export type LegTargets = Record<LegKey, LegTarget | null>

/** Everything that decides a pose. A solve reads it, and writes back only how it moved the bodies apart and grounded them. */
export interface PoseRig {
  offsets: Offsets
  manualBody: Both<ManualBody>
  headEdits: Both<HeadEdit>
  armTargets: Record<ArmKey, TorsoPoint | null>
  armElbowTargets: Record<ArmKey, TorsoPoint | null>
  legTargets: LegTargets
  handProps: Both<Record<Side, PropId | null>>
  posePresetId: string | null
  actionId: string | null
  /** Points of the current scene by name. */
  sceneAnchors: ReadonlyMap<string, Object3D>
  actionSupports: readonly ActionSupport[]
  actionCamera: ActionCamera | null
  actionLookAt: ActionGaze | null
  /** Seen through this person's eyes. */
  eyeView: PersonId | null
  armReachScale: Partial<Both<number>>
  collisionPolicy: CollisionPolicy
  /** The two may stand inside each other. */
  manualOverlap: boolean
  /** Metres: lets the two roots come this near. */
  minimumPairDistanceOverride: number | null
  bodyCollision: BodyCollisionReport | null
  sceneCollision: unknown
  actionSafety: unknown
  actionAccessories: readonly ActionAccessory[]
  armAnchorTargets: readonly ArmTarget[]
  actionArmTargets: Partial<Record<ArmKey, AnchoredArmTarget>>
  /** Arms made by the selfie and kiss solvers, in the pair's space. */
  constructedArms: Partial<Record<ArmKey, BuiltArm>>
  constructedPhone: PlacedPhone | null
  officialKiss: KissRecord | null
  officialSelfie?: SelfieVariant
  /** Saved poses carry it; nothing solves it. */
  handContact: unknown
  contactTargetPoint: unknown
  contactArmTargets: Readonly<Record<string, unknown>>
  contactPointWorld: unknown
  contactHandDistance: number | null
  contactExpectedHandDistance: number | null
  contactArmGap: number | null
  contactTorsoHits: unknown
  contactCollisionFree: boolean
  armStates: ArmStates
  propObjects: Partial<Record<ArmKey, Object3D>>
  /** Arms may cross: the costliest step rests while a finger drags. */
  skipCrossArmClearance?: boolean
  crossArmClearance?: { readonly adjusted: number; readonly skipped?: true }
  /** Called for each prop that was put into a hand. */
  nudgeHandProp?: (prop: Object3D, placement: PropPlacement) => void
}

export const neutralBody = (): ManualBody => ({
  hipY: FIGURE_PROPORTIONS.hipY,
  torsoPitch: 0,
  torsoRoll: 0,
  rotationY: 0,
  liftY: 0,
  rootPitch: 0,
  rootRoll: 0,
  anklePitch: 0,
})

export const neutralHead = (): HeadEdit => ({ yaw: 0, pitch: 0, roll: 0, manual: false })

const noLimbs = (): Record<ArmKey, null> =>
  Object.fromEntries(LIMB_KEYS.map((key) => [key, null])) as Record<ArmKey, null>

/** A couple at rest. Assigning it to a rig resets the pose; what the hands hold is a table of its own. */
export const neutralPose = () =>
  ({
    offsets: { A: { x: 0, z: -0.055 }, B: { x: 0, z: 0.055 } },
    manualBody: { A: neutralBody(), B: neutralBody() },
    headEdits: { A: neutralHead(), B: neutralHead() },
    armTargets: noLimbs(),
    armElbowTargets: noLimbs(),
    legTargets: noLimbs(),
    posePresetId: null,
    actionId: null,
    actionSupports: [],
    actionCamera: null,
    actionLookAt: null,
    eyeView: null,
    armReachScale: {},
    collisionPolicy: { body: 'resolve', clearance: 0.01 },
    manualOverlap: false,
    minimumPairDistanceOverride: null,
    sceneCollision: null,
    actionSafety: null,
    actionAccessories: [],
    armAnchorTargets: [],
    actionArmTargets: {},
    constructedArms: {},
    constructedPhone: null,
    officialKiss: null,
    handContact: null,
    contactTargetPoint: null,
    contactArmTargets: {},
    contactPointWorld: null,
    contactHandDistance: null,
    contactExpectedHandDistance: null,
    contactArmGap: null,
    contactTorsoHits: null,
    contactCollisionFree: true,
  }) satisfies Partial<PoseRig>

export const emptyHands = (): PoseRig['handProps'] => ({
  A: { left: null, right: null },
  B: { left: null, right: null },
})

export const createPoseRig = (): PoseRig => ({
  ...neutralPose(),
  handProps: emptyHands(),
  sceneAnchors: new Map(),
  bodyCollision: null,
  armStates: {},
  propObjects: {},
})
