import { MathUtils } from 'three'
import { type Both, PERSON_IDS, type PersonId, partnerOf } from '../figures/person'
import type { KissRecord } from '../layout/kiss-record'
import type { PoseState } from '../layout/pose-state'
import { kissLean } from './kiss-roles'

/** What a couple does, one after the other, to bring the faces together. */
type ClosureStage =
  /** The taller bends down while the shorter rises on tiptoe. */
  'close' | 'upright' | 'tiptoe' | 'bend'

/** The way from standing chest to chest to a kiss; `u` says how far along it the two are. */
export interface ClosurePlan {
  /** Torso pitches at the start. */
  readonly pitch: Both<number>
  readonly leaner: PersonId
  readonly extenders: readonly PersonId[]
  readonly riser: PersonId | null
  /** As far as the leaner bends. */
  readonly cap: number
  readonly baseAnkle: number
  readonly order: readonly ClosureStage[]
}

export interface ClosurePose {
  readonly pitch: Both<number>
  readonly ankle: Both<number>
}

const EVEN_LEAN_CAP = 0.18
const DEEPEST_BACK_LEAN = -0.45
const TIPTOE = 0.95
/** Metres of difference from which the shorter one, who begins, starts on full tiptoe. */
const FULL_TIPTOE_DIFFERENCE = 0.22

function leanCap(taller: PersonId | null, hA: number, hB: number): number {
  if (!taller) return EVEN_LEAN_CAP
  return taller === 'A' ? kissLean(hA, hB) : kissLean(hB, hA)
}

export function planKissClosure(
  { heightA, heightB }: Pick<PoseState, 'heightA' | 'heightB'>,
  { taller, shorter, initiator, bendA, bendB }: KissRecord,
): ClosurePlan {
  const pitch = { A: bendA, B: bendB }
  const leaner = taller ?? initiator ?? 'A'
  const riserBegins = shorter !== null && shorter === initiator
  return {
    pitch,
    leaner,
    extenders: shorter ? [shorter] : initiator ? [partnerOf(initiator)] : PERSON_IDS,
    riser: shorter,
    cap: Math.max(pitch[leaner], leanCap(taller, heightA, heightB)),
    baseAnkle: riserBegins ? TIPTOE * Math.min(1, Math.abs(heightA - heightB) / FULL_TIPTOE_DIFFERENCE) : 0,
    order: riserBegins ? ['tiptoe', 'upright', 'bend'] : ['close', 'upright'],
  }
}

/** Who leans back to make room. When both could, the leaner keeps to the plan. */
const makingRoom = ({ extenders, leaner }: ClosurePlan): readonly PersonId[] =>
  extenders.length > 1 ? extenders.filter((person) => person !== leaner) : extenders

/** Below 0 the two lean apart, above it they close in. `extra` leans back further, in radians. */
export function poseAtClosure(plan: ClosurePlan, u: number, extra = 0): ClosurePose {
  const { leaner, extenders, riser, cap, baseAnkle, order } = plan
  const pitch = { ...plan.pitch }
  const ankle = { A: 0, B: 0 }
  if (riser) ankle[riser] = baseAnkle

  if (u < 0) {
    for (const person of extenders) {
      pitch[person] = MathUtils.lerp(plan.pitch[person], DEEPEST_BACK_LEAN, Math.min(1, -u))
    }
    if (riser && u < -1) ankle[riser] = baseAnkle * (1 - Math.min(1, -1 - u))
  }
  order.forEach((stage, k) => {
    const w = MathUtils.clamp(u - k, 0, 1)
    if (w === 0) return
    if (stage === 'close' || stage === 'bend') pitch[leaner] = MathUtils.lerp(plan.pitch[leaner], cap, w)
    if (riser && (stage === 'close' || stage === 'tiptoe')) {
      ankle[riser] = MathUtils.lerp(baseAnkle, TIPTOE, w)
    }
    if (stage !== 'upright') return
    for (const person of extenders) if (person !== leaner) pitch[person] = plan.pitch[person] * (1 - w)
  })
  if (extra > 0) {
    for (const person of makingRoom(plan)) {
      pitch[person] = Math.max(DEEPEST_BACK_LEAN, pitch[person] - extra)
    }
  }
  return { pitch, ankle }
}

/** How much further somebody can lean back, in radians. */
export function extraLeanRoom(plan: ClosurePlan, u: number): number {
  const { pitch } = poseAtClosure(plan, u)
  return Math.max(0, ...makingRoom(plan).map((person) => pitch[person] - DEEPEST_BACK_LEAN))
}
