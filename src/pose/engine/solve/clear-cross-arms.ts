/*
 * Parts the arms of two people by trying other elbows first and small moves of the wrist second,
 * with one score to judge the candidates. Arms are changed in place, one after another, so a later
 * arm already sees where an earlier one went. Passes repeat until one of them changes nothing or
 * the limit is reached. Frozen arms stay put but still count as obstacles.
 */
import { Line3, Vector3 } from 'three'
import { elbowRing } from '../geometry/two-bone-reach'
import type { Capsule } from '../layout/leg-segments'
import { armCapsules, MIN_LIMB_GAP, minSegmentGap } from '../measures/arm-capsules'
import type { SolvingArm } from './solving-arm'

const PASSES = 5
const NUDGES = [0.015, 0.03, 0.045, 0.06]
const AXES = [
  [0, 1, 0],
  [0, -1, 0],
  [1, 0, 0],
  [-1, 0, 0],
  [0, 0, 1],
  [0, 0, -1],
].map((axis) => new Vector3(...axis))

interface Candidate {
  readonly elbow: Vector3
  readonly wrist: Vector3
  readonly gap: number
  readonly score: number
}

const capsulesOf = ({ shoulder, elbow, wrist, radius }: SolvingArm): Capsule[] =>
  armCapsules(shoulder, elbow, wrist, radius)

/**
 * A lower score is better. The present elbow and wrist are taken once, so candidates pay for their
 * distance from where the arm stood before this attempt.
 */
function scorer(arm: SolvingArm, others: readonly Capsule[]) {
  const { person, partner, shoulder, radius, elbow: elbowNow, wrist: wristNow } = arm
  const tooNear = (gap: number) => Math.max(0, MIN_LIMB_GAP - gap)
  return (elbow: Vector3, wrist: Vector3): Candidate => {
    const limbs = armCapsules(shoulder, elbow, wrist, radius)
    const gap = minSegmentGap(limbs, others)
    const hits =
      person.countHits(shoulder, elbow, wrist, 0.002) + partner.countHits(shoulder, elbow, wrist, 0.008)
    const crossed =
      tooNear(gap) +
      hits +
      tooNear(minSegmentGap(limbs, partner.legs)) +
      tooNear(minSegmentGap(limbs, person.legs))
    // Contact outweighs comfort: 0.001 of missing gap costs 1000, as much as moving the elbow by a
    // whole unit or the wrist by 0.2.
    const score =
      1_000_000 * crossed +
      person.armNaturalness(elbow, wrist).penalty +
      1_000 * elbow.distanceTo(elbowNow) +
      5_000 * wrist.distanceTo(wristNow)
    return { elbow, wrist, gap, score }
  }
}

/**
 * Null only when there are no segments, as when the partner has no arms in the list.
 */
function nearestPoint(point: Vector3, segments: readonly Capsule[]): Vector3 | null {
  let nearest: Vector3 | null = null
  for (const { start, end } of segments) {
    const candidate = new Line3(start, end).closestPointToPoint(point, true, new Vector3())
    if (!nearest || candidate.distanceToSquared(point) < nearest.distanceToSquared(point)) nearest = candidate
  }
  return nearest
}

function nudgeDirections({ wrist, partner }: SolvingArm, others: readonly Capsule[]): Vector3[] {
  const awayFrom = (point: Vector3) => wrist.clone().sub(point)
  const nearest = nearestPoint(wrist, others)
  const fromArms = nearest && awayFrom(nearest)
  const fromBody = awayFrom(partner.fromTorso(0, 0, 0))
  if (fromBody.lengthSq() < 1e-8) fromBody.set(0, 1, 0)
  // A vector of almost no length has no direction to normalize. The one away from the arms is then
  // left out, while the one away from the body has already become straight up.
  return [
    ...(fromArms && fromArms.lengthSq() > 1e-8 ? [fromArms.normalize()] : []),
    fromBody.normalize(),
    ...AXES,
  ]
}

function clearArm(arm: SolvingArm, others: readonly Capsule[]): boolean {
  const { shoulder, elbow, wrist, reach } = arm
  const gapNow = minSegmentGap(capsulesOf(arm), others)
  if (gapNow >= MIN_LIMB_GAP) return false
  const score = scorer(arm, others)
  let best = score(elbow, wrist)
  const consider = (candidate: Candidate) => {
    if (candidate.score < best.score) best = candidate
  }
  for (const other of elbowRing(shoulder, wrist, reach).elbows) consider(score(other, wrist))
  if (best.gap < MIN_LIMB_GAP) {
    const directions = nudgeDirections(arm, others)
    for (const step of NUDGES) {
      for (const direction of directions) {
        // No early stop: four steps in at most eight directions make up to 32 rings, and the score
        // decides among them.
        const ring = elbowRing(shoulder, wrist.clone().addScaledVector(direction, step), reach, 16)
        for (const other of [elbow, ...ring.elbows]) consider(score(other, ring.wrist))
      }
    }
  }
  // A candidate can win by hitting a torso less while the arms stay as near as before. It is
  // dropped here, so a reported move has widened the gap between the arms.
  if (best.gap <= gapNow) return false
  arm.elbow = best.elbow
  arm.wrist = best.wrist
  return true
}

/** Moves free arms out of the partner's. Gives how many had to move. */
export function clearCrossArms(arms: readonly SolvingArm[]): number {
  // A set, because an arm that moves in several passes counts once.
  const moved = new Set<SolvingArm>()
  for (let pass = 0; pass < PASSES; pass++) {
    let calm = true
    for (const arm of arms) {
      if (arm.frozen) continue
      const others = arms.filter(({ personId }) => personId !== arm.personId).flatMap(capsulesOf)
      if (!clearArm(arm, others)) continue
      moved.add(arm)
      calm = false
    }
    if (calm) break
  }
  return moved.size
}
