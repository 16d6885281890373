import type { PoseState } from '../layout/pose-state'
import { lipLatitudes, measureFaceGap } from '../measures/face-gap'
import { settleHeadAim } from '../measures/kiss-head-aim'
import { shiftPair, torsoFrontGaps } from '../measures/torso-gaps'
import { applyClosurePose, type ClosureEval, type EvalCounter, keepsV } from './closure-path'
import { type ClosurePlan, poseAtClosure } from './kiss-closure'
import { FACE_GAP, facesMeet, inKissBand, searchMeeting } from './meeting-faces'

/** Metres by which two people can stand further apart. */
const MAX_SEPARATION = 0.28
const CLOSURES = [1, 0.85, 0.7]
/** Where on a face a kiss belongs, in degrees above the middle of the head. */
const LIPS = { lowest: -28, highest: 6 }

const isOnLips = (latitude: number): boolean => latitude >= LIPS.lowest && latitude <= LIPS.highest

/** The taller one comes down to the kiss while the shorter one rises to it. `bend` 1 is the usual lean. */
export const frontClosurePlan = (plan: ClosurePlan, bend: number): ClosurePlan => ({
  ...plan,
  cap: bend * plan.cap,
  order: ['close'],
})

/** Stands the two up, and gives what moves them apart and lets their faces look for each other. */
function standFront(state: PoseState, plan: ClosurePlan, u: number): (sep: number) => ClosureEval {
  applyClosurePose(state, poseAtClosure(plan, u))
  let apart = 0
  return (sep) => {
    const step = (sep - apart) / 2
    apart = sep
    shiftPair(state, -step, step)
    settleHeadAim(state)
    const vValid = keepsV(torsoFrontGaps(state).chestGap)
    return { u, gap: measureFaceGap(state).gap, vValid, extra: 0, sep }
  }
}

export function applyFront(state: PoseState, plan: ClosurePlan, { u, sep }: ClosureEval): void {
  standFront(state, plan, u)(sep)
}

/** How far apart the two have to stand for the faces to just meet. */
function searchFrontSeparation(
  state: PoseState,
  plan: ClosurePlan,
  u: number,
  counter: EvalCounter,
): ClosureEval | null {
  const moveApart = standFront(state, plan, u)
  const attempt = (sep: number) => {
    counter.evals++
    return moveApart(sep)
  }
  const ifKiss = (tried: ClosureEval) => (inKissBand(tried.gap) ? tried : null)
  const near = attempt(0)
  if (facesMeet(near) || near.gap >= FACE_GAP) return ifKiss(near)
  const far = attempt(MAX_SEPARATION)
  if (far.gap < FACE_GAP) return ifKiss(far)
  return ifKiss(searchMeeting({ at: MAX_SEPARATION, tried: far }, { at: 0, tried: near }, attempt, 1e-7))
}

/** The kiss of two people of unequal height, when it lands on the lips of both. */
export function tryFrontPath(state: PoseState, plan: ClosurePlan, counter: EvalCounter): ClosureEval | null {
  for (const u of CLOSURES) {
    const found = searchFrontSeparation(state, plan, u, counter)
    if (!found) continue
    const { latA, latB } = lipLatitudes(state)
    if (isOnLips(latA) && isOnLips(latB)) return found
  }
  return null
}
