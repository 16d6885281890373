/*
 * Turns one arm's entries in the rig into a shoulder, elbow and wrist in world space. `solveArm`
 * takes a ready answer where the rig holds one and otherwise searches for a place with
 * `solveArmToTarget`. The result carries both bodies and the arm's measures along with the joints,
 * so later steps need not look them up again. World matrices must be current before the call,
 * because the shoulder is read straight from its anchor's `matrixWorld`.
 */
import { Vector3 } from 'three'
import { ARM_LENGTH, FIGURE_PROPORTIONS } from '../figures/proportions'
import { type ArmKey, limbKey, type PersonId, type Side, sideSign } from '../figures/person'
import type { PoseRig, TorsoPoint } from '../layout/pose-rig'
import { armRadius, armReach, handRadius } from '../measures/arm-capsules'
import { solveExactArm } from '../measures/exact-arm'
import type { MeasuredBody } from '../measures/measured-body'
import { elbowFromTarget, solveArmToTarget } from './arm-search'

export interface SolvingArm {
  readonly key: ArmKey
  readonly personId: PersonId
  readonly side: Side
  readonly person: MeasuredBody
  readonly partner: MeasuredBody
  readonly shoulder: Vector3
  elbow: Vector3
  wrist: Vector3
  readonly target: TorsoPoint | null
  readonly reach: number
  readonly radius: number
  readonly handRadius: number
  /** Somebody or something decided this arm; others make way for it. */
  readonly frozen: boolean
}

export const inWorld = ({ x, y, z }: TorsoPoint, person: MeasuredBody): Vector3 => person.fromTorso(x, y, z)

/**
 * Puts the elbow on the line from shoulder to wrist, one bone from the shoulder. The clone keeps
 * `wrist` itself unchanged.
 */
const straightElbow = (shoulder: Vector3, wrist: Vector3, bone: number): Vector3 =>
  wrist.clone().sub(shoulder).setLength(bone).add(shoulder)

export function solveArm(person: MeasuredBody, partner: MeasuredBody, side: Side, rig: PoseRig): SolvingArm {
  const { figure, height } = person
  const { id, preset, poseRig } = figure.userData
  const key = limbKey(id, side)
  const shoulder = new Vector3().setFromMatrixPosition(poseRig.shoulderAnchors[side].matrixWorld)
  const wristTarget = rig.armTargets[key]
  const elbowTarget = rig.armElbowTargets[key]
  const anchored = rig.actionArmTargets[key]
  const target = anchored ?? wristTarget
  const reach = armReach(rig, figure)
  // Pinned means that a wrist or elbow target is set. An action's anchor alone doesn't count,
  // though it goes before the wrist target as the goal of the search.
  const isPinned = wristTarget !== null || elbowTarget !== null
  const arm = {
    key,
    personId: id,
    side,
    person,
    partner,
    shoulder,
    target,
    reach,
    radius: armRadius(figure),
    handRadius: handRadius(figure),
  }

  // A pin switches the exact solution off; the anchor then only serves as `target` below.
  if (!isPinned && anchored?.exact) {
    const { world, elbowDirection } = anchored.exact
    return { ...arm, ...solveExactArm(figure, shoulder, world, reach, elbowDirection, rig), frozen: true }
  }
  // With both joints given there is nothing left to search.
  if (wristTarget && elbowTarget) {
    return { ...arm, elbow: inWorld(elbowTarget, person), wrist: inWorld(wristTarget, person), frozen: true }
  }
  const constructed = rig.constructedArms[key]
  if (constructed && !isPinned) {
    // Cloned, so that moving this arm's joints leaves the rig's own vectors alone.
    return { ...arm, elbow: constructed.elbow.clone(), wrist: constructed.wrist.clone(), frozen: true }
  }

  // The hand of a hanging arm: level with the shoulder sideways, one arm length below it.
  const restPoint = person.fromTorso(
    sideSign(side) * FIGURE_PROPORTIONS.shoulderX * preset.shoulderScale,
    FIGURE_PROPORTIONS.shoulderY - FIGURE_PROPORTIONS.hipY - ARM_LENGTH,
    0.03,
  )
  const elbowHint = new Vector3(0, -0.045, -1)
    .multiplyScalar(0.09 * height)
    .applyQuaternion(person.torsoTurn)
    .add(shoulder)
  const found = solveArmToTarget(person, partner, { shoulder, elbowHint, restPoint, target, reach })
  // An arm without a target hangs straight, so the elbow that was found is dropped for one on the
  // line to the wrist.
  let elbow = target ? found.elbow : straightElbow(shoulder, found.wrist, reach / 2)
  let { wrist } = found
  if (elbowTarget) {
    // The hand has its place; now the elbow turns towards what was asked of it.
    const again = solveArmToTarget(person, partner, {
      shoulder,
      elbowHint: elbow,
      restPoint: wrist,
      target,
      reach,
    })
    wrist = again.wrist
    const before = target ? again.elbow : straightElbow(shoulder, wrist, (height * ARM_LENGTH) / 2)
    elbow = elbowFromTarget(shoulder, wrist, inWorld(elbowTarget, person), reach / 2, reach / 2, before)
  }
  return { ...arm, elbow, wrist, frozen: isPinned }
}
