import { Vector3 } from 'three'
import { chooseElbow, reachWrist } from '../geometry/two-bone-reach'
import { FIGURE_PROPORTIONS } from '../figures/proportions'
import type { BuiltArm, TorsoPoint } from '../layout/pose-rig'
import { armCapsules, armRadius, MIN_LIMB_GAP, minSegmentGap } from '../measures/arm-capsules'
import type { MeasuredBody } from '../measures/measured-body'

/** How far a wrist stays off both torsos, as a fraction of the height. */
const HAND_CLEARANCE = FIGURE_PROPORTIONS.handRadius + 0.004
const GRID_STEP = 0.014

/** Steps of a grid around the goal, the nearest first. */
const GRID: readonly Vector3[] = (() => {
  const steps = [-2, -1, 0, 1, 2]
  const at = (k: number) => steps.filter((step) => Math.abs(step) <= k)
  const shell = (k: number) =>
    at(k)
      .flatMap((x) => at(k).flatMap((y) => at(k).map((z) => new Vector3(x, y, z))))
      .filter(({ x, y, z }) => Math.max(Math.abs(x), Math.abs(y), Math.abs(z)) === k)
  return [shell(0), shell(1), shell(2)].flat().sort((a, b) => a.lengthSq() - b.lengthSq())
})()

const inTorso = new Vector3()

/** How badly an elbow lies: through bodies and legs, behind the back, far out or raised. */
function elbowScorer(person: MeasuredBody, partner: MeasuredBody, shoulder: Vector3) {
  const radius = armRadius(person.figure)
  return (elbow: Vector3, wrist: Vector3, index: number): number => {
    const hits =
      person.countHits(shoulder, elbow, wrist, 0.002) + partner.countHits(shoulder, elbow, wrist, 0.012)
    const arm = armCapsules(shoulder, elbow, wrist, radius)
    const inLegs =
      Math.max(0, MIN_LIMB_GAP - minSegmentGap(arm, person.legs)) +
      Math.max(0, MIN_LIMB_GAP - minSegmentGap(arm, partner.legs))
    const raised = Math.max(0, elbow.y - Math.max(shoulder.y, wrist.y))
    const { x, z } = person.toTorso(elbow, inTorso)
    const outward = Math.max(0, Math.abs(x) - 0.16) + Math.max(0, Math.abs(z) - 0.055)
    return (
      1_000_000 * (hits + inLegs) +
      person.armNaturalness(elbow, wrist).penalty +
      5_000 * outward +
      40 * raised +
      0.01 * index
    )
  }
}

/** What an arm starts from. */
export interface ArmAim {
  readonly shoulder: Vector3
  readonly elbowHint: Vector3
  /** Where the wrist goes without a target. */
  readonly restPoint: Vector3
  readonly target: TorsoPoint | null
  readonly reach: number
}

/** Brings the wrist as near to its goal as the arm gets without passing through a torso. */
export function solveArmToTarget(
  person: MeasuredBody,
  partner: MeasuredBody,
  { shoulder, elbowHint, restPoint, target, reach }: ArmAim,
): BuiltArm & { readonly score: number } {
  const wished = target ? person.fromTorso(target.x, target.y, target.z) : restPoint
  const goal = partner.pushOut(person.pushOut(wished, HAND_CLEARANCE), HAND_CLEARANCE)
  const scoreElbow = elbowScorer(person, partner, shoulder)
  const aim = new Vector3()
  const reached = new Vector3()
  let best: (BuiltArm & { score: number }) | undefined
  GRID.forEach((step, index) => {
    aim.copy(goal).addScaledVector(step, GRID_STEP * person.height)
    const distance = reachWrist(shoulder, aim, reach, reached).distanceTo(goal) + index * 0.000001
    // Hits only add to the distance, so the elbows of a worse wrist needn't be looked at.
    if (best && distance >= best.score) return
    const { elbow, wrist } = chooseElbow({ shoulder, elbowHint, target: aim, maxReach: reach, scoreElbow })
    const hits =
      person.countHits(shoulder, elbow, wrist, 0.002) + partner.countHits(shoulder, elbow, wrist, 0.008)
    const score = 1_000_000 * hits + distance
    if (!best || score < best.score) best = { elbow, wrist, score }
  })
  return best!
}

const DOWN = new Vector3(0, -1, 0)

/** Turns the elbow about the arm's line towards a target; it stays on the side where it was. */
export function elbowFromTarget(
  shoulder: Vector3,
  wrist: Vector3,
  target: Vector3,
  upper: number,
  lower: number,
  previous: Vector3,
): Vector3 {
  const axis = wrist.clone().sub(shoulder)
  const length = Math.max(0.0001, axis.length())
  axis.normalize()
  const along = Math.min(upper, Math.max(-upper, (upper ** 2 - lower ** 2 + length ** 2) / (2 * length)))
  const center = shoulder.clone().addScaledVector(axis, along)
  const across = (vector: Vector3) => vector.addScaledVector(axis, -vector.dot(axis))
  const direction = across(target.clone().sub(center))
  const before = across(previous.clone().sub(center))
  if (before.length() > 0.001 && before.dot(direction) < 0) direction.negate()
  if (direction.length() < 0.001) across(direction.copy(DOWN))
  return center.addScaledVector(direction.normalize(), Math.sqrt(Math.max(0, upper ** 2 - along ** 2)))
}
