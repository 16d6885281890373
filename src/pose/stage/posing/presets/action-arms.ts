/*
 * Solves a pose for an action's arm touches and grades how well the arms lie. `solveActionArms`
 * takes the rig as a base candidate, lets `alternatives` widen it, and tries each candidate by
 * writing it into the rig, solving and scoring. The rig is shared by all tries, so it holds
 * whichever was solved last. Stance and fields must be in the rig beforehand, because the base
 * reads yaw, offsets and props from it.
 */
import type { ActionDefinition } from '@/pose/engine/actions/action-types'
import { otherSide, partnerOf } from '@/pose/engine/figures/person'
import type { ArmTarget } from '@/pose/engine/layout/arm-target'
import type { PoseRig } from '@/pose/engine/layout/pose-rig'
import type { PoseState } from '@/pose/engine/layout/pose-state'
import { solvePose } from '@/pose/engine/solve/solve-pose'

/** How well the arms of an applied action lie; a score of 0 is clear of everything. */
export interface ActionSafetyReport {
  readonly requireClear: boolean
  readonly safe: boolean
  /** The hand, turn and depth that were chosen; `base` when there was no choice. */
  readonly selected: string
  readonly score: number
  readonly torsoHits: number
  readonly limbPenetration: number
  readonly bodyResolved: boolean
}

const ALLOWED_PENETRATION = 0.01

export function scoreArms({ armStates, bodyCollision }: Pick<PoseRig, 'armStates' | 'bodyCollision'>) {
  let torsoHits = 0
  let limbPenetration = 0
  for (const arm of Object.values(armStates)) {
    torsoHits += arm.torsoHits + arm.partnerTorsoHits
    // A negative gap is an overlap: gaps of -0.02, 0.05 and -0.01 add 0.03.
    for (const gap of [arm.crossArmGap, arm.crossLegGap, arm.selfLegGap]) limbPenetration += Math.max(0, -gap)
  }
  // No collision result counts as resolved; just an explicit `false` is penalised.
  const bodyResolved = bodyCollision?.resolved !== false
  // An overlap of 0.03 in total exceeds the allowance by 0.02 and scores 20,000, a single torso
  // hit 1,000,000. Up to 0.01 in total still scores 0.
  const score =
    1_000_000 * (torsoHits + Math.max(0, limbPenetration - ALLOWED_PENETRATION)) +
    (bodyResolved ? 0 : 10_000_000)
  return { score, torsoHits, limbPenetration, bodyResolved }
}

interface Candidate {
  readonly name: string
  readonly armTargets: readonly ArmTarget[]
  readonly handProps: PoseRig['handProps']
  readonly yaw: { readonly A: number; readonly B: number }
  /**
   * Counts in the choice but not in the report: a turn of 0.3 and a depth of 0.02 cost 0.003 +
   * 0.002 = 0.005, enough to decide between equal scores.
   */
  readonly cost: number
}

/** The same touch by the other hand, with the body turned or the point moved deeper. */
function alternatives({ armTargets, safety }: ActionDefinition, base: Candidate): Candidate[] {
  const [target] = armTargets
  if (!safety.tryHandAlternatives || armTargets.length !== 1 || target.kind === 'scene') return [base]
  const { owner, side: ownSide } = target
  const [x, y, z] = target.point
  return [ownSide, otherSide(ownSide)].flatMap((side) => {
    const handProps = structuredClone(base.handProps)
    const held = handProps[owner][ownSide]
    if (side !== ownSide && held) {
      handProps[owner][side] = held
      handProps[owner][ownSide] = null
    }
    // Two turns and three depths give six candidates for each hand. The base isn't among them,
    // unless an offset of 0 for both repeats it.
    return (safety.yawOffsets ?? [0]).flatMap((turn) =>
      (safety.contactDepthOffsets ?? [0]).map((depth) => ({
        name: `${side}:${turn}:${depth}`,
        armTargets: [{ ...target, side, point: [x, y, z + depth] as const }],
        handProps,
        yaw: { ...base.yaw, [owner]: base.yaw[owner] + turn, [partnerOf(owner)]: base.yaw[partnerOf(owner)] },
        cost: Math.abs(turn) * 0.01 + Math.abs(depth) * 0.1,
      })),
    )
  })
}

/** Solves the pose with the action's hands, and with whichever of its alternatives lies best. */
export function solveActionArms(state: PoseState, action: ActionDefinition): ActionSafetyReport {
  const { rig } = state
  // Each try starts from these offsets, so whatever a solve does to them doesn't reach the next.
  const offsets = structuredClone(rig.offsets)
  const base: Candidate = {
    name: 'base',
    armTargets: action.armTargets,
    handProps: structuredClone(rig.handProps),
    yaw: { A: rig.manualBody.A.rotationY, B: rig.manualBody.B.rotationY },
    cost: 0,
  }
  const attempt = (candidate: Candidate) => {
    rig.offsets = structuredClone(offsets)
    rig.armAnchorTargets = candidate.armTargets
    rig.handProps = structuredClone(candidate.handProps)
    rig.manualBody.A.rotationY = candidate.yaw.A
    rig.manualBody.B.rotationY = candidate.yaw.B
    solvePose(state)
    return { candidate, ...scoreArms(rig) }
  }
  const tries = alternatives(action, base).map(attempt)
  let best = tries[0]
  for (const one of tries) {
    // Strictly less, so the earlier candidate wins a tie, and the action's own hand comes first.
    if (one.score + one.candidate.cost < best.score + best.candidate.cost) best = one
  }
  // After several tries the rig holds the last one, so the winner is solved once more; a single
  // try is already in place.
  const { candidate, ...report } = tries.length > 1 ? attempt(best.candidate) : best
  const { requireClear } = action.safety
  return { requireClear, safe: report.score === 0, selected: candidate.name, ...report }
}
