/*
 * Runs the arm pass for a couple, from the targets through the solved arms to meshes, props,
 * accessories and distances. The order matters: clearCrossArms may still shift elbows and wrists,
 * so drawing waits for it, and a prop is placed by the hand that was drawn. The pair's turn is
 * taken out for all of this and put back at the end. The rig carries the results on to later
 * readers.
 */
import type { Group, Object3D } from 'three'
import { type ArmKey, SIDES } from '../figures/person'
import { disposeObjectTree } from '../figures/shared-resources'
import { turnPair } from '../layout/pair-layout'
import type { ArmStates } from '../layout/arm-state'
import type { SolvedArms } from '../layout/pose-state'
import { MeasuredBody } from '../measures/measured-body'
import { isOfficialSelfie } from '../official/selfie-variants'
import { applyActionAccessories } from '../props/apply-action-accessories'
import { getPropDefinition } from '../props/hand-props'
import { resolveAnchorTargets } from './anchor-targets'
import type { ArmPassInput } from './arm-pass-input'
import { annotateArmStates, buildArmState } from './arm-state'
import { clearCrossArms } from './clear-cross-arms'
import { prepareKissArms } from './kiss-arms'
import { placeProp } from './place-prop'
import { holdsSelfiePhone, prepareSelfieArm } from './selfie-phone'
import { solveArm, type SolvingArm } from './solving-arm'

/** Arms, hands, props and accessories are made anew by each solve. */
export function clearPoseGroup(pose: Group): void {
  // clear only unhooks the children, and three.js frees their buffers on dispose alone, so
  // disposal has to come while they are still listed.
  for (const child of pose.children) disposeObjectTree(child)
  pose.clear()
}

function solveAllArms({ personA, personB, rig }: ArmPassInput): SolvingArm[] {
  const [a, b] = [new MeasuredBody(personA), new MeasuredBody(personB)]
  // The arm's own body goes first, the partner's second. Clearing waits for both people, as it
  // compares the arms of one with those of the other.
  const arms = [
    ...SIDES.map((side) => solveArm(a, b, side, rig)),
    ...SIDES.map((side) => solveArm(b, a, side, rig)),
  ]
  rig.crossArmClearance = rig.skipCrossArmClearance
    ? { skipped: true, adjusted: 0 }
    : { adjusted: clearCrossArms(arms) }
  return arms
}

function drawArms({ pose, materials, rig }: ArmPassInput, arms: readonly SolvingArm[]): ArmStates {
  const states: ArmStates = {}
  for (const arm of arms) {
    const propId = rig.handProps[arm.personId][arm.side]
    const state = buildArmState(pose, arm, materials, getPropDefinition(propId)?.handPose ?? 'relaxed')
    // Right before the lens a hand looks larger than it is.
    if (propId === 'phone' && isOfficialSelfie(rig.actionId)) state.hand.scale.setScalar(0.9)
    states[arm.key] = state
  }
  pose.updateMatrixWorld(true)
  return states
}

function placeProps(input: ArmPassInput, arms: readonly SolvingArm[], states: ArmStates) {
  const propObjects: Partial<Record<ArmKey, Object3D>> = {}
  let phone: Object3D | null = null
  const selfie = isOfficialSelfie(input.rig.actionId)
  for (const arm of arms) {
    // drawArms stored a state for each arm of this same list, so the entry exists.
    const prop = placeProp(input, arm, states[arm.key]!)
    if (!prop) continue
    propObjects[arm.key] = prop
    if (input.rig.handProps[arm.personId][arm.side] !== 'phone') continue
    // In a selfie only the phone in the holder's hand is reported. Otherwise it is the first in
    // the order of the arms, so A's comes before B's.
    if (selfie ? holdsSelfiePhone(input.rig, arm.key) : !phone) phone = prop
  }
  return { phone, propObjects }
}

/** Everything that the hands do. Solved in the unturned pair; afterwards the pair stands turned. */
export function solveArmsAndProps(input: ArmPassInput): SolvedArms {
  const { pair, pose, personA, personB, rig } = input
  // Setting the rotation leaves the world matrices as they were; the update below brings them in
  // line before targets are resolved.
  pair.rotation.y = 0
  pair.updateMatrixWorld(true)
  resolveAnchorTargets(input, rig)
  clearPoseGroup(pose)
  prepareSelfieArm(input)
  prepareKissArms(input)
  const arms = solveAllArms(input)
  const armStates = drawArms(input, arms)
  const { phone, propObjects } = placeProps(input, arms, armStates)
  rig.armStates = armStates
  rig.propObjects = propObjects
  if (rig.actionAccessories.length > 0) applyActionAccessories({ pose, personA, personB, rig })
  // Fills in the same state objects that the rig already holds, so the gaps show up there too. The
  // accessories above ran while these gaps were still Infinity.
  annotateArmStates(armStates, arms)
  turnPair(pair)
  return { phone, armStates, propObjects }
}
