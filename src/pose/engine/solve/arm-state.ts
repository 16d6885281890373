/*
 * Turns a solved arm into a mesh under the pose group plus a record of its joints, radii and torso
 * hits, then adds the distances to other limbs. These are two steps because the first needs one
 * arm and the second needs all of them: the gap between two people's arms is known only once both
 * sides are solved. Until the second step has run, the cross fields hold starting values that read
 * as free of contact.
 */
import type { Group } from 'three'
import { buildArmMesh } from '../figures/arm-mesh'
import type { HandPose } from '../figures/figure'
import type { FigureMaterials } from '../figures/figure-materials'
import type { ArmState, ArmStates } from '../layout/arm-state'
import { armCapsules, MIN_LIMB_GAP, minSegmentGap } from '../measures/arm-capsules'
import type { SolvingArm } from './solving-arm'

/** Draws a solved arm and says how it lies. */
export function buildArmState(
  pose: Group,
  arm: SolvingArm,
  materials: FigureMaterials,
  handPose: HandPose,
): ArmState {
  const { key, personId, person, shoulder, elbow, wrist } = arm
  const hand = buildArmMesh(pose, {
    shoulder,
    elbow,
    wrist,
    armRadius: arm.radius,
    handRadius: arm.handRadius,
    color: personId === 'A' ? materials.a : materials.b,
    skin: materials.skin,
    handPose,
  })
  Object.assign(hand.userData, { editPart: 'hand', editOwner: personId, armKey: key })
  const { forearmBackward, penalty } = person.armNaturalness(elbow, wrist)
  return {
    key,
    owner: person.figure,
    hand,
    shoulder,
    elbow,
    wrist,
    upperRadius: 0.92 * arm.radius,
    lowerRadius: 0.82 * arm.radius,
    handRadius: arm.handRadius,
    maxReach: arm.reach,
    torsoHits: person.countHits(shoulder, elbow, wrist),
    forearmBackward,
    armNaturalnessPenalty: penalty,
    partnerTorsoHits: 0,
    crossArmGap: Infinity,
    crossLegGap: Infinity,
    selfLegGap: Infinity,
    crossBodyCollisionFree: true,
  }
}

/** Adds how near each arm comes to the partner and to both pairs of legs. */
export function annotateArmStates(states: ArmStates, arms: readonly SolvingArm[]): void {
  const capsulesOf = ({ shoulder, elbow, wrist, radius }: SolvingArm) =>
    armCapsules(shoulder, elbow, wrist, radius)
  for (const arm of arms) {
    const state = states[arm.key]
    // An arm without a state gets no distances, yet it still counts among the others that the
    // partner's arms are measured against.
    if (!state) continue
    const { person, partner, shoulder, elbow, wrist, personId } = arm
    const limbs = capsulesOf(arm)
    const others = arms.filter((other) => other.personId !== personId).flatMap(capsulesOf)
    // The scorer in clearCrossArms passes the same 0.008 for the partner, so the choice of an arm
    // and this verdict count hits alike. Change both together.
    state.partnerTorsoHits = partner.countHits(shoulder, elbow, wrist, 0.008)
    state.crossArmGap = minSegmentGap(limbs, others)
    state.crossLegGap = minSegmentGap(limbs, partner.legs)
    state.selfLegGap = minSegmentGap(limbs, person.legs)
    // One hit fails the arm, and so does one gap below MIN_LIMB_GAP; a gap equal to it passes.
    state.crossBodyCollisionFree =
      state.partnerTorsoHits === 0 &&
      Math.min(state.crossArmGap, state.crossLegGap, state.selfLegGap) >= MIN_LIMB_GAP
  }
}
