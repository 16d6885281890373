import type { ArmKey, Both, PersonId } from '../figures/person'
import type { Triple } from '../geometry/triple'
import type { KissRoles } from '../official/kiss-roles'

/** What the arms do: hang, the taller one's around the waist, or both in an embrace. */
export type KissStyle = 'hang' | 'short' | 'waist' | 'embrace'

/** How far apart two faces are, in metres. */
export interface FaceGap {
  readonly headA: Triple
  readonly headB: Triple
  /** Between the centres of the heads. */
  readonly centers: number
  readonly gap: number
  /** From each centre to the skin, towards the other. */
  readonly rA: number
  readonly rB: number
  readonly horiz: number
  readonly dy: number
  readonly lower: PersonId
  readonly higher: PersonId
}

/** By how much one face is still too high above the other to meet it. */
export interface FaceDeficit extends Pick<FaceGap, 'lower' | 'horiz' | 'dy' | 'rA' | 'rB' | 'gap'> {
  readonly deficit: number
  /** The height between the centres at which the faces touch. */
  readonly dyTarget: number
  readonly target: number
}

/** How two torsos stand against each other: metres along the line between the two people. */
export interface TorsoMeasure {
  /** Of the boxes around the torsos. */
  readonly overlap: boolean
  readonly clearance: number | null
  /** Free space between the fronts; negative where they cut into each other. */
  readonly lowerGap: number | null
  readonly chestGap: number | null
  /** How deep the outlines stand in each other. */
  readonly penetration?: number | null
}

/** `v`: the two lean away from each other below the kiss. */
export type KissMode = 'v' | 'chest-contact'

export interface KissStanceStatus {
  readonly ok: boolean
  readonly mode: KissMode
  readonly vKept: boolean
  readonly vPossible: boolean
  readonly gap: number
  readonly chestGap: number | null
  readonly lowerGap: number | null
  readonly torsoPenetration: number | null
  readonly u: number
  readonly extraLean: number
  readonly extraSep: number
  readonly headAimBlend: number
  readonly evals: number
  readonly reason: string | null
}

/** How one arm of a kiss lies, in metres. */
export interface KissArmReport {
  /** The part of the partner's torso that the palm rests on. */
  readonly band: string
  readonly palmToPartnerSurfaceM: number | null
  /** The same for the palm's flat side. */
  readonly palmToPartnerSurfaceMinAxisM: number | null
  readonly minArmArmGapM: number
}

/** What the kiss solver found, for the arms and for those who measure. Plain data, so that it can be copied. */
export interface KissRecord extends KissRoles {
  readonly poseId: string
  readonly variant: KissStyle
  readonly bendA: number
  readonly bendB: number
  readonly span: number
  /** The stance is found: the arms may follow. */
  armsLive: boolean
  /** How far the heads pitch towards each other; 1 is all the way. */
  headAimBlend?: number
  stanceStatus?: KissStanceStatus
  torso?: TorsoMeasure
  face?: FaceGap
  faceDeficit?: FaceDeficit
  tiptoe?: Both<number> & { readonly liftYA: number; readonly liftYB: number }
  wrapArms?: Partial<Record<ArmKey, KissArmReport>>
}
