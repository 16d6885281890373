import type { KissMode, KissRecord, TorsoMeasure } from '../layout/kiss-record'
import type { PoseState } from '../layout/pose-state'
import { measureFaceGap } from '../measures/face-gap'
import { measureTorsos, torsoPenetration } from '../measures/torso-gaps'
import { type ClosureEval, type EvalCounter, evaluateClosure, keepsV, searchClosure } from './closure-path'
import { applyFront, frontClosurePlan, tryFrontPath } from './front-path'
import { type ClosurePlan, planKissClosure } from './kiss-closure'
import { inKissBand } from './meeting-faces'

/** Metres of difference from which the taller one comes down to the other. */
const FRONT_PATH_DIFFERENCE = 0.08
const FRONT_AIM_BLENDS = [1, 0.75, 0.55]
/** Half a metre taller, one has to bend deeper, or the chin comes to rest on the other's crown. */
const FRONT_BENDS = [1, 1.2]
const CLOSURE_AIM_BLENDS = [0.12, 0.22, 0.35, 0.55, 0.75, 1]
const FULL_CLOSURE = 3
const TOUCH = 1e-6

interface FoundKiss {
  readonly path: 'front' | 'closure'
  readonly plan: ClosurePlan
  readonly mode: KissMode
  /** The best there is, which may still be no kiss; null when the faces never come near. */
  readonly found: ClosureEval | null
}

function searchKiss(state: PoseState, kiss: KissRecord, plan: ClosurePlan, counter: EvalCounter): FoundKiss {
  if (Math.abs(state.heightA - state.heightB) >= FRONT_PATH_DIFFERENCE) {
    for (const bend of FRONT_BENDS) {
      const frontPlan = frontClosurePlan(plan, bend)
      for (const blend of FRONT_AIM_BLENDS) {
        kiss.headAimBlend = blend
        const found = tryFrontPath(state, frontPlan, counter)
        const mode = found?.vValid ? 'v' : 'chest-contact'
        if (found) return { path: 'front', plan: frontPlan, mode, found }
      }
    }
  }
  let last: FoundKiss = { path: 'closure', plan, mode: 'v', found: null }
  for (const blend of CLOSURE_AIM_BLENDS) {
    kiss.headAimBlend = blend
    for (const mode of ['v', 'chest-contact'] as const) {
      const found = searchClosure(state, plan, mode, counter)
      last = { path: 'closure', plan, mode, found }
      if (found && inKissBand(found.gap)) return last
    }
  }
  return last
}

/** The search has moved the two about: puts them back to what it found. */
function applyFound(state: PoseState, { path, plan, mode, found }: FoundKiss): TorsoMeasure {
  if (path === 'front' && found) {
    applyFront(state, plan, found)
    return measureTorsos(state)
  }
  evaluateClosure(state, plan, found?.u ?? FULL_CLOSURE, found ? mode : 'chest-contact')
  return { ...measureTorsos(state), penetration: torsoPenetration(state) }
}

function reasonOf({ mode, found }: FoundKiss): string | null {
  if (!found) return 'faces cannot meet on the closure path'
  return mode === 'v' ? null : 'V impossible: chests touch so faces can meet'
}

/**
 * Brings the faces of two who stand chest to chest to a kiss, without their bodies running into each other.
 * Where there is none, they come as near as they can.
 */
export function solveKissClosure(state: PoseState, kiss: KissRecord): void {
  const plan = planKissClosure(state, kiss)
  const counter = { evals: 0 }
  const result = searchKiss(state, kiss, plan, counter)
  const torso = applyFound(state, result)
  const face = measureFaceGap(state)
  const { chestGap, lowerGap, penetration = null } = torso
  const isClear = (chestGap ?? 0) >= -TOUCH && (penetration ?? 0) <= TOUCH
  kiss.torso = torso
  kiss.face = face
  kiss.stanceStatus = {
    ok: inKissBand(face.gap) && isClear,
    mode: result.mode,
    vKept: keepsV(chestGap),
    vPossible: result.mode === 'v',
    gap: face.gap,
    chestGap,
    lowerGap,
    torsoPenetration: penetration,
    u: result.found?.u ?? FULL_CLOSURE,
    extraLean: result.found?.extra ?? 0,
    extraSep: result.found?.sep ?? 0,
    headAimBlend: kiss.headAimBlend ?? 1,
    evals: counter.evals,
    reason: reasonOf(result),
  }
  if (!kiss.stanceStatus.ok) {
    const gap = (1000 * face.gap).toFixed(2)
    console.warn(`official kiss stance out of band: gap ${gap} mm`, kiss.stanceStatus)
  }
}
