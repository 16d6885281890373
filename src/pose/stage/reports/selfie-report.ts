/*
 * Measures how a selfie pose came out, from the solved joints and the world places of phone and
 * heads. reportSelfie gathers everything: measureArms compares each arm with its rest length, and
 * measurePhone tells how the phone is aimed, rolled and held. Phone values are null when the pose
 * has no phone, and those that need the holding arm are null when no arm holds it.
 */
import { MathUtils, type Object3D, Vector3 } from 'three'
import { LIMB_KEYS, type ArmKey, PERSON_IDS } from '../../engine/figures/person'
import { ARM_LENGTH, FIGURE_PROPORTIONS } from '../../engine/figures/proportions'
import type { PoseState } from '../../engine/layout/pose-state'
import { isOfficialSelfie } from '../../engine/official/selfie-variants'
import type { Stage } from '../stage'
import { eachArm, jointsInWorld, placeOf } from './arm-world'

export type SelfieReport = ReturnType<typeof reportSelfie>

/**
 * Between 0 and 180, without a sign.
 */
const degreesBetween = (one: Vector3, other: Vector3): number => MathUtils.radToDeg(one.angleTo(other))
const towards = (from: Vector3, to: Vector3): Vector3 => to.clone().sub(from).normalize()

/**
 * chainM follows the bones and spanM goes straight from shoulder to wrist, so they are equal only
 * for a straight arm, where elbowAngleDeg is 180. A right-angled elbow gives 90. A chainM above
 * restChainM means the arm was stretched.
 */
const measureArms = (pose: PoseState) =>
  eachArm(pose, (arm) => {
    const { shoulder, elbow, wrist } = jointsInWorld(pose, arm)
    const restChainM = ARM_LENGTH * arm.owner.userData.height
    const [upperM, lowerM] = [shoulder.distanceTo(elbow), elbow.distanceTo(wrist)]
    return {
      shoulder: shoulder.toArray(),
      elbow: elbow.toArray(),
      wrist: wrist.toArray(),
      upperM,
      lowerM,
      chainM: upperM + lowerM,
      spanM: shoulder.distanceTo(wrist),
      elbowAngleDeg: degreesBetween(towards(elbow, shoulder), towards(elbow, wrist)),
      restChainM,
      restBoneM: restChainM / 2,
    }
  })

/** Degrees between the phone's long side and upright, as who looks at its screen sees it. */
function rollOf(phoneLong: Vector3, screenNormal: Vector3): number | null {
  // Both axes are flattened onto the screen's plane, so tilting the phone back or forth does not
  // count as roll.
  const [long, up] = [phoneLong, new Vector3(0, 1, 0)].map((axis) =>
    axis.clone().projectOnPlane(screenNormal),
  )
  // An axis that runs along the normal has no direction left in the plane, so there is no roll to
  // give.
  if (long.length() < 1e-6 || up.length() < 1e-6) return null
  // With the normal at +Z and the long side at +X, the cross product with up points along +Z,
  // which makes +90. For an upside-down phone the product is zero, and `|| 1` keeps 180 from
  // turning into 0.
  const sign = Math.sign(long.clone().cross(up).dot(screenNormal)) || 1
  return sign * degreesBetween(long, up)
}

/**
 * The arm whose prop is this very phone object, compared by identity. Null without a phone or a
 * holder.
 */
export const phoneArmOf = ({ propObjects, phone }: PoseState): ArmKey | null =>
  (phone && LIMB_KEYS.find((key) => propObjects[key] === phone)) ?? null

function measurePhone(pose: PoseState, phone: Object3D, middle: Vector3) {
  // The screen faces the phone's local -Z and its long side runs along local X. transformDirection
  // reads matrixWorld as it stands, and placeOf in reportSelfie has already brought it up to date.
  const screenNormal = new Vector3(0, 0, -1).transformDirection(phone.matrixWorld)
  const phoneLong = new Vector3(1, 0, 0).transformDirection(phone.matrixWorld)
  const toMid = towards(phone.getWorldPosition(new Vector3()), middle)
  const armKey = phoneArmOf(pose)
  const arm = armKey && pose.armStates[armKey]
  const joints = arm ? jointsInWorld(pose, arm) : null
  const forearm = joints && towards(joints.elbow, joints.wrist)
  // aimDeg is 0 when the screen faces the point midway between the heads. wristFlexDeg is 0 when
  // the screen looks straight back along the forearm, from wrist to elbow.
  return {
    screenNormal: screenNormal.toArray(),
    phoneLong: phoneLong.toArray(),
    toMid: toMid.toArray(),
    aimDeg: degreesBetween(screenNormal, toMid),
    armKey,
    forearmDir: forearm?.toArray() ?? null,
    wristFlexDeg: forearm && degreesBetween(screenNormal, forearm.clone().negate()),
    rollDeg: rollOf(phoneLong, screenNormal),
  }
}

/** How a selfie came out: arms, phone and heads. Metres and degrees. */
export function reportSelfie({ pose, selfieCamera, selfieFrame }: Stage) {
  const { rig, personA, personB, phone, heightA, heightB } = pose
  const [headA, headB] = [personA, personB].map(({ userData }) =>
    userData.head.getWorldPosition(new Vector3()),
  )
  const middle = headA.clone().lerp(headB, 0.5)
  // Between head centres. headGapM takes off both head radii, each scaled by its person's height,
  // so it turns negative when the heads overlap as spheres.
  const headCentersM = headA.distanceTo(headB)
  // Stands in only while there is no selfie frame. Other actions then report undefined.
  const usualFov = isOfficialSelfie(rig.actionId) ? 90 : undefined
  return {
    actionId: rig.actionId,
    selfieFov: selfieFrame?.fov ?? usualFov,
    liveSelfieFov: selfieCamera.fov,
    liveSelfieAspect: selfieCamera.aspect,
    officialSelfieFrame: selfieFrame && {
      fov: selfieFrame.fov,
      unclampedFov: selfieFrame.unclampedFov,
      rollDeg: selfieFrame.rollDeg,
      margins: selfieFrame.margins,
      perHead: selfieFrame.perHead,
    },
    armReachScale: { ...rig.armReachScale },
    positions: Object.fromEntries(PERSON_IDS.map((id) => [id, placeOf(id === 'A' ? personA : personB)])),
    bodyCollision: rig.bodyCollision && { ...rig.bodyCollision },
    armTorsoHits: eachArm(pose, ({ torsoHits }) => torsoHits),
    arms: measureArms(pose),
    phone: phone && placeOf(phone),
    headA: headA.toArray(),
    headB: headB.toArray(),
    midHeads: middle.toArray(),
    headCentersM,
    headGapM: headCentersM - FIGURE_PROPORTIONS.headRadius * (heightA + heightB),
    phoneToMidM: phone && phone.getWorldPosition(new Vector3()).distanceTo(middle),
    phoneOrientation: phone && measurePhone(pose, phone, middle),
  }
}
