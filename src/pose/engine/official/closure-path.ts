import { PERSON_IDS } from '../figures/person'
import type { KissMode } from '../layout/kiss-record'
import { layoutPair } from '../layout/pair-layout'
import type { PoseState } from '../layout/pose-state'
import { measureFaceGap } from '../measures/face-gap'
import { settleHeadAim } from '../measures/kiss-head-aim'
import { seatTorsos, type TorsoSeat } from '../measures/torso-gaps'
import { type ClosurePlan, type ClosurePose, extraLeanRoom, poseAtClosure } from './kiss-closure'
import { FACE_GAP, facesMeet, inKissBand, searchMeeting } from './meeting-faces'

/** A pose that was tried. */
export interface ClosureEval {
  readonly u: number
  readonly gap: number
  /** The chests keep clear of each other. */
  readonly vValid: boolean
  readonly extra: number
  /** Metres by which the two stand further apart than they could. */
  readonly sep: number
}

export interface EvalCounter {
  evals: number
}

/** Metres between the chests: what is wished, and what is still taken for it. */
const V_GAP = { wished: 0.003, least: 0.0029, most: 0.0034 }
const LOOSER = [-0.25, -0.5, -0.75, -1, -1.5, -2]
const CLOSER = Array.from({ length: 12 }, (_, step) => (step + 1) / 4)
const MAX_LEAN_STEPS = 40

export const keepsV = (chestGap: number | null | undefined): boolean => (chestGap ?? Infinity) >= V_GAP.least

/** Stands the two up in a pose, as near as their torsos let them. */
export function applyClosurePose(state: PoseState, { pitch, ankle }: ClosurePose): TorsoSeat {
  for (const person of PERSON_IDS) {
    const body = state.rig.manualBody[person]
    body.torsoPitch = pitch[person]
    body.anklePitch = ankle[person]
    body.liftY = 0
  }
  layoutPair(state)
  return seatTorsos(state)
}

/** Leans back just as far as the chests need to part. Null when no lean is enough. */
function openChests(state: PoseState, plan: ClosurePlan, u: number, chestFree: number): number | null {
  const room = extraLeanRoom(plan, u)
  const chestAt = (extra: number) =>
    applyClosurePose(state, poseAtClosure(plan, u, extra)).chestFree ?? Infinity
  let low = { extra: 0, chest: chestFree }
  let high = { extra: room, chest: chestAt(room) }
  if (room <= 1e-6 || high.chest < V_GAP.least) return null
  let chest = high.chest
  for (let step = 0; step < MAX_LEAN_STEPS && high.extra - low.extra >= 1e-7; step++) {
    const share = (V_GAP.wished - low.chest) / (high.chest - low.chest)
    const isBetween = share > 0 && share < 1
    const extra = low.extra + (isBetween ? share : 0.5) * (high.extra - low.extra)
    chest = chestAt(extra)
    if (chest >= V_GAP.least && chest <= V_GAP.most) return extra
    if (chest < V_GAP.wished) low = { extra, chest }
    else high = { extra, chest }
  }
  if (chest < V_GAP.least) chestAt(high.extra)
  return high.extra
}

/** Null when the chests are to keep clear of each other and can't. */
export function evaluateClosure(
  state: PoseState,
  plan: ClosurePlan,
  u: number,
  mode: KissMode,
): ClosureEval | null {
  const { chestFree } = applyClosurePose(state, poseAtClosure(plan, u))
  let vValid = keepsV(chestFree)
  let extra = 0
  if (mode === 'v' && !vValid) {
    const lean = openChests(state, plan, u, chestFree ?? Infinity)
    if (lean === null) return null
    extra = lean
    vValid = true
  }
  settleHeadAim(state)
  return { u, gap: measureFaceGap(state).gap, vValid, extra, sep: 0 }
}

/** Looks along the closure for the kiss. Null when the faces are never on both sides of it. */
export function searchClosure(
  state: PoseState,
  plan: ClosurePlan,
  mode: KissMode,
  counter: EvalCounter,
): ClosureEval | null {
  const attempt = (u: number) => {
    counter.evals++
    return evaluateClosure(state, plan, u, mode)
  }
  const start = attempt(0)
  if (start && facesMeet(start)) return start
  let above: ClosureEval | null = null
  let below: ClosureEval | null = null
  if (start && start.gap < FACE_GAP) {
    below = start
    for (const u of LOOSER) {
      const tried = attempt(u)
      if (!tried) continue
      if (tried.gap >= FACE_GAP) {
        above = tried
        break
      }
      below = tried
    }
  } else {
    above = start
    for (const u of CLOSER) {
      const tried = attempt(u)
      if (!tried) continue
      if (tried.gap > FACE_GAP) above = tried
      else if (above) {
        below = tried
        break
      } else if (inKissBand(tried.gap)) return tried
    }
  }
  if (!above || !below) return null
  return searchMeeting({ at: above.u, tried: above }, { at: below.u, tried: below }, attempt, 1e-9)
}
