/*
 * Works out how two people stand side by side for a selfie and writes that into the rig. Heights
 * decide who bends, the bend and the head sizes decide the spacing, and both feed the offsets,
 * body turns and head edits. Solving changes nothing outside itself; only the last step touches
 * the rig, where it also clears targets and built limbs left from an earlier pose. The arm and the
 * phone's place are not computed here, only which hand holds it.
 */
import { FIGURE_PROPORTIONS } from '../figures/proportions'
import { PERSON_PRESETS } from '../figures/person-presets'
import { limbKey, partnerOf, type Both, type PersonId, type Side } from '../figures/person'
import { emptyHands, type HeadEdit, type ManualBody, type SelfieVariant } from '../layout/pose-rig'
import type { PoseState } from '../layout/pose-state'
import { DEFAULT_SELFIE_ID, OFFICIAL_SELFIE_VARIANTS, phoneSideOf } from './selfie-variants'

/** Air between the two heads, in metres. */
export const HEAD_GAP = 0.02
const HEAD_DEPTH_OFFSET = 0.025
/** The head's centre above the point at which a body bends, as a fraction of the height. */
const HEAD_LEVER = 0.385
const HEAD_CENTER = 0.953
const PARTNER_FORWARD = 0.035
const HOLDER_YAW = 0.035
const PARTNER_YAW = 0.285

/** How far the taller one bends forward, in radians. */
export function selfieBend(hSelf: number, hOther: number): number {
  // Signed, so at most one of two people bends. At 1.80 against 1.70 the bend is 0.2 radians; from
  // 0.15 metres of difference it stays at 0.3. Just past the threshold it starts at about 0.1, not
  // at 0.
  const difference = hSelf - hOther
  // 1.75 - 1.7 is a little more than 0.05 to a computer.
  return difference > 0.05 + 1e-9 ? Math.min(0.3, 2 * difference) : 0
}

export const headRadiusOf = (height: number): number => FIGURE_PROPORTIONS.headRadius * height

/** Nearer than this their shoulders would stand in each other. */
export const shoulderSpacing = (hA: number, hB: number): number =>
  FIGURE_PROPORTIONS.shoulderX * (PERSON_PRESETS.A.shoulderScale * hA + PERSON_PRESETS.B.shoulderScale * hB) -
  0.004

export interface SelfieSpacing {
  /** Between the two along x. */
  readonly dx: number
  readonly halfX: number
  readonly rA: number
  readonly rB: number
  readonly targetCenters: number
  readonly headForwardB: number
}

export function selfieSpacing(hA: number, hB: number): SelfieSpacing {
  const bend = selfieBend(hB, hA)
  const [rA, rB] = [headRadiusOf(hA), headRadiusOf(hB)]
  const targetCenters = rA + rB + HEAD_GAP
  // How much higher B's head is than A's, after B's bend has lowered it. With A at 1.70 and B at
  // 1.80 the bend of 0.2 takes off about 0.014, which leaves about 0.081.
  const dy = HEAD_CENTER * hB - HEAD_LEVER * hB * (1 - Math.cos(bend)) - HEAD_CENTER * hA
  // The centres should be `targetCenters` apart in space, so what height and depth already cover
  // is taken off the sideways part. When they cover all of it the root is clamped to 0, and the
  // shoulders alone set the distance.
  const dxHeads = Math.sqrt(Math.max(0, targetCenters ** 2 - dy ** 2 - HEAD_DEPTH_OFFSET ** 2))
  const dx = Math.max(dxHeads, shoulderSpacing(hA, hB))
  return { dx, halfX: dx / 2, rA, rB, targetCenters, headForwardB: Math.sin(bend) * HEAD_LEVER * hB }
}

export type SelfieBody = Pick<ManualBody, 'rotationY' | 'liftY' | 'torsoPitch' | 'hipY'> & {
  legPitch: number
}

export const selfieBodyEdit = (bend: number, yaw: number): SelfieBody => ({
  rotationY: yaw,
  liftY: 0,
  torsoPitch: bend,
  legPitch: 0,
  hipY: FIGURE_PROPORTIONS.hipY,
})

export interface SelfieStance {
  readonly space: SelfieSpacing
  /**
   * B's bend only, so 0 when A is the taller; A's own is in `manualBody.A.torsoPitch`.
   */
  readonly bend: number
  readonly holder: PersonId
  readonly side: Side
  /**
   * Shifts from the resting places, not positions: half the separation is added for A and taken
   * off for B, which cancels the spacing the layout gives them.
   */
  readonly offsets: Both<{ x: number; z: number }>
  readonly manualBody: Both<SelfieBody>
  readonly headEdits: Both<Pick<HeadEdit, 'yaw' | 'pitch'>>
}

/** Side by side, the heads close. `separation` is how far apart the layout puts two people at rest. */
export function solveSelfieStance({
  heightA,
  heightB,
  separation,
  holder = 'B',
  side = 'left',
}: {
  heightA: number
  heightB: number
  separation: number
  holder?: PersonId
  side?: Side
}): SelfieStance {
  const space = selfieSpacing(heightA, heightB)
  const bends = { A: selfieBend(heightA, heightB), B: selfieBend(heightB, heightA) }
  const forwardA = Math.sin(bends.A) * HEAD_LEVER * heightA
  const forwardB = space.headForwardB
  // The holder steps back by as much as the bend carries the head forward. When B holds at 1.80
  // beside A at 1.70, B moves to about -0.138 and A to 0.035.
  const [zA, zB] = holder === 'A' ? [-forwardA, PARTNER_FORWARD - forwardB] : [PARTNER_FORWARD, -forwardB]
  const sign = side === 'left' ? -1 : 1
  const xOf = (person: PersonId) => (person === holder ? sign : -sign) * space.halfX
  // The two turn in opposite directions, the partner much further: with the holder on the left,
  // 0.035 against -0.285.
  const yawOf = (person: PersonId) => (person === holder ? -sign * HOLDER_YAW : sign * PARTNER_YAW)
  const headOf = (person: PersonId) => ({ yaw: 0, pitch: bends[person] > 0 ? 0.1 : 0 })
  return {
    space,
    bend: bends.B,
    holder,
    side,
    offsets: {
      A: { x: xOf('A') + separation / 2, z: zA },
      B: { x: xOf('B') - separation / 2, z: zB },
    },
    manualBody: { A: selfieBodyEdit(bends.A, yawOf('A')), B: selfieBodyEdit(bends.B, yawOf('B')) },
    headEdits: { A: headOf('A'), B: headOf('B') },
  }
}

/** Writes the stance into the rig and puts the phone into the holder's hand. */
export function applyOfficialSelfie(
  { heightA, heightB, rig }: Pick<PoseState, 'heightA' | 'heightB' | 'rig'>,
  separation: number,
  variant: Partial<SelfieVariant> = OFFICIAL_SELFIE_VARIANTS[DEFAULT_SELFIE_ID],
): SelfieStance {
  const { holder = 'B', side = 'left' } = variant
  const stance = solveSelfieStance({ heightA, heightB, separation, holder, side })
  const phoneSide = phoneSideOf({ ...variant, side })
  for (const person of [holder, partnerOf(holder)]) {
    // Merged into the objects already there, so fields that the stance doesn't name keep their
    // values.
    Object.assign(rig.offsets[person], stance.offsets[person])
    Object.assign(rig.manualBody[person], stance.manualBody[person])
    Object.assign(rig.headEdits[person], stance.headEdits[person])
    for (const limb of [limbKey(person, 'left'), limbKey(person, 'right')]) {
      // A target left from an earlier pose would otherwise remain in the rig beside the new
      // stance.
      rig.legTargets[limb] = rig.armTargets[limb] = rig.armElbowTargets[limb] = null
    }
  }
  // Both people's hands are emptied first, so the phone is the only thing held afterwards.
  rig.handProps = emptyHands()
  rig.handProps[holder][phoneSide] = 'phone'
  rig.officialSelfie = { ...variant, holder, side, phoneSide }
  rig.armReachScale = {}
  rig.actionArmTargets = {}
  rig.constructedArms = {}
  rig.constructedPhone = null
  rig.manualOverlap = true
  rig.collisionPolicy = { body: 'check', clearance: 0.01 }
  rig.minimumPairDistanceOverride = 0
  rig.skipCrossArmClearance = true
  // Matched by holder and side alone. A pair without a preset takes the default id, while
  // `officialSelfie` still keeps the holder and side really used.
  const known = Object.entries(OFFICIAL_SELFIE_VARIANTS).find(
    ([, row]) => row.holder === holder && row.side === side,
  )
  rig.posePresetId = rig.actionId = known?.[0] ?? DEFAULT_SELFIE_ID
  return stance
}
