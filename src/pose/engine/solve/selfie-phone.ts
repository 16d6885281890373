/*
 * Serves the official selfie on both sides of the arm solve: before it, the phone's arm is
 * constructed or its wrist held in place; after it, the phone gets its position. The two halves
 * share the rig. In both, a wrist or elbow target on the arm decides whether the constructed
 * result is used or one derived from the arm as it was solved.
 */
import { Vector3 } from 'three'
import { limbKey, PERSON_IDS, SIDES, type ArmKey } from '../figures/person'
import type { PlacedPhone, PoseRig } from '../layout/pose-rig'
import { constructSelfiePhoneArm } from '../official/selfie-arm'
import { phonePoseFacingHeads, phonePoseFromForearm } from '../official/selfie-phone-pose'
import { isOfficialSelfie, phoneSideOf } from '../official/selfie-variants'
import { collisionBox } from '../layout/collision-box'
import type { ArmPassInput } from './arm-pass-input'
import type { SolvingArm } from './solving-arm'

/**
 * With several phones the first one counts, by person and then by side.
 */
const phoneHandKey = ({ handProps }: PoseRig): ArmKey | null => {
  for (const person of PERSON_IDS) {
    for (const side of SIDES) if (handProps[person][side] === 'phone') return limbKey(person, side)
  }
  return null
}

/**
 * The comparison is strict, so an unset target has to be null; undefined would count as pinned.
 */
const isPinned = (rig: PoseRig, key: ArmKey): boolean =>
  rig.armTargets[key] !== null || rig.armElbowTargets[key] !== null

/** Before the arms: stretches the arm with the phone, unless the user has moved that arm. */
export function prepareSelfieArm({ personA, personB, rig }: ArmPassInput): void {
  if (!isOfficialSelfie(rig.actionId)) return
  const key = phoneHandKey(rig)
  if (!key || !isPinned(rig, key)) {
    const heights = { heightA: personA.userData.height, heightB: personB.userData.height }
    constructSelfiePhoneArm({ personA, personB, rig, ...heights })
    return
  }
  const constructed = rig.constructedArms[key]
  // A wrist target that is already there wins, and without a constructed arm there is no wrist to
  // keep.
  if (rig.armTargets[key] || !constructed) return
  // Only the elbow was moved: the hand stays where the pose had put it.
  const owner = key.startsWith('a') ? personA : personB
  // Targets are kept in the space of the torso pivot. The clone matters because worldToLocal
  // writes into the vector it gets, which would spoil the constructed wrist.
  const { x, y, z } = owner.userData.poseRig.torsoPivot.worldToLocal(constructed.wrist.clone())
  rig.armTargets[key] = { x, y, z }
}

/** Whether this hand holds the phone that takes an official selfie. */
export function holdsSelfiePhone(rig: PoseRig, key: ArmKey): boolean {
  const { holder = 'B', side = 'left', phoneSide } = rig.officialSelfie ?? {}
  return isOfficialSelfie(rig.actionId) && limbKey(holder, phoneSideOf({ side, phoneSide })) === key
}

const centerOfHead = (arm: SolvingArm, own: boolean): Vector3 =>
  collisionBox((own ? arm.person : arm.partner).figure, ['head']).getCenter(new Vector3())

/** Where the phone of an official selfie goes; null for every other phone. */
export function selfiePhonePlace(rig: PoseRig, arm: SolvingArm): PlacedPhone | null {
  if (!isOfficialSelfie(rig.actionId)) return null
  const pinned = isPinned(rig, arm.key)
  if (!pinned && rig.constructedPhone) return rig.constructedPhone
  // Without a constructed phone an arm that is not pinned gives null, and placeProp falls back to
  // the definition's offset.
  if (!pinned) return null
  const { side = 'left', phoneFacing } = rig.officialSelfie ?? {}
  const { elbow, wrist, person, partner } = arm
  if (phoneFacing === 'heads') {
    // Halfway between the centres of the two head boxes.
    const midHeads = centerOfHead(arm, true).lerp(centerOfHead(arm, false), 0.5)
    return phonePoseFacingHeads({ wrist, midHeads, side })
  }
  return phonePoseFromForearm({
    elbow,
    wrist,
    torsoQuat: person.torsoTurn,
    heightHolder: person.height,
    heightPartner: partner.height,
    side,
  })
}
