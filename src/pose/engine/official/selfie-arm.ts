/*
 * Builds the holder's outstretched arm in world space and places the phone at its end. The figure
 * gives the shoulder and the rotations; a two-bone arm is built from them, the phone's place
 * follows from the forearm, and the aim is corrected until the phone lies in the wanted direction.
 * The result goes into the rig as well as back to the caller. The figure must already stand in its
 * pose, because shoulder and torso are read from it.
 */
import { Quaternion, Vector3 } from 'three'
import { ARM_LENGTH } from '../figures/proportions'
import { limbKey, sideSign } from '../figures/person'
import type { BuiltArm, PlacedPhone } from '../layout/pose-rig'
import type { PoseState } from '../layout/pose-state'
import { type Forearm, phonePoseFromForearm, phoneRoll, selfiePhoneDirection } from './selfie-phone-pose'
import { DEFAULT_SELFIE_ID, OFFICIAL_SELFIE_VARIANTS, phoneSideOf } from './selfie-variants'

const DOWN = new Vector3(0, -1, 0)
const AXIS_X = new Vector3(1, 0, 0)
const SHORT = 1e-8

/** An arm along a line, both bones of the given length; `pole` is where the elbow goes when it bends. */
export function buildStraightArm(
  shoulder: Vector3,
  direction: Vector3,
  reach: number,
  bone: number,
  pole: Vector3 = DOWN.clone().cross(direction),
): BuiltArm {
  const across = (vector: Vector3) => vector.clone().addScaledVector(direction, -vector.dot(direction))
  // The default pole is zero for a vertical direction, and a pole along the direction vanishes
  // once projected. The x axis steps in for both, since a zero vector gives no side to bend to.
  let bend = across(pole.lengthSq() < SHORT ? AXIS_X : pole)
  if (bend.lengthSq() < SHORT) bend = AXIS_X.clone()
  // Both bones are equal, so the elbow lies beside the middle of the reach. With a bone of 0.35
  // and a reach of 0.6986 it stands off by about 0.022. A reach longer than both bones clamps the
  // root to 0, and the wrist is then pulled back to one bone from the elbow.
  const toElbow = direction
    .clone()
    .multiplyScalar(reach / 2)
    .addScaledVector(bend.normalize(), Math.sqrt(Math.max(0, bone ** 2 - (reach / 2) ** 2)))
  const elbow = toElbow.setLength(bone).add(shoulder)
  const wrist = shoulder.clone().addScaledVector(direction, reach)
  const forearm = wrist.clone().sub(elbow)
  return { elbow, wrist: forearm.lengthSq() < 1e-12 ? wrist : forearm.setLength(bone).add(elbow) }
}

export interface SteeredArm extends BuiltArm {
  readonly phonePos: Vector3
  readonly phoneQuat: Quaternion
  readonly direction: Vector3
}

/** Turns the arm until the phone itself, not the wrist, lies where it should as seen from the shoulder. */
export function steerPhoneArm({
  shoulder,
  phoneDir,
  maxReach,
  bone,
  poleHint,
  ...holder
}: {
  shoulder: Vector3
  phoneDir: Vector3
  maxReach: number
  bone: number
  poleHint: Vector3
} & Omit<Forearm, 'elbow' | 'wrist'>): SteeredArm {
  const direction = phoneDir.clone()
  const turn = new Quaternion()
  let arm: BuiltArm
  let phone: PlacedPhone
  let round = 0
  do {
    arm = buildStraightArm(shoulder, direction, 0.998 * maxReach, bone, poleHint)
    phone = phonePoseFromForearm({ ...holder, ...arm })
    const towards = phone.position.clone().sub(shoulder)
    // A dot product of 0.99995 is about 0.01 radians off. `normalize` changes `towards` in place,
    // and the turn below needs that unit vector.
    if (towards.lengthSq() < 1e-10 || towards.normalize().dot(phoneDir) > 0.99995) break
    direction.applyQuaternion(turn.setFromUnitVectors(towards, phoneDir)).normalize()
  } while (++round < 8)
  return { ...arm, phonePos: phone.position, phoneQuat: phone.quaternion, direction }
}

export interface SelfiePhoneArm extends BuiltArm {
  readonly shoulder: Vector3
  readonly direction: Vector3
  readonly maxReach: number
  readonly reach: number
  readonly phonePos: Vector3
}

/** Stretches the holder's arm up and forward and puts the phone into it. */
export function constructSelfiePhoneArm({
  personA,
  personB,
  heightA,
  heightB,
  rig,
}: Pick<PoseState, 'personA' | 'personB' | 'heightA' | 'heightB' | 'rig'>): SelfiePhoneArm {
  const variant = rig.officialSelfie ?? OFFICIAL_SELFIE_VARIANTS[DEFAULT_SELFIE_ID]
  const { holder, side } = variant
  const phoneSide = phoneSideOf(variant)
  const [figure, heightHolder, heightPartner] =
    holder === 'A' ? [personA, heightA, heightB] : [personB, heightB, heightA]
  const { shoulderAnchors, torsoPivot } = figure.userData.poseRig
  const shoulder = shoulderAnchors[phoneSide].getWorldPosition(new Vector3())
  const torsoQuat = torsoPivot.getWorldQuaternion(new Quaternion())
  const holderQuat = figure.getWorldQuaternion(new Quaternion())
  const maxReach = ARM_LENGTH * heightHolder
  const phoneDir = selfiePhoneDirection(heightHolder, heightPartner, phoneRoll(side))
    .applyQuaternion(holderQuat)
    .normalize()

  const outward = new Vector3(-sideSign(side), 0, 0)
  const turned = outward.clone().applyQuaternion(holderQuat).setY(0)
  if (turned.length() >= 1e-4) outward.copy(turned).normalize()
  // The elbow bends mostly towards world +z and a quarter as much sideways; only the sideways part
  // turns with the holder.
  const poleHint = outward.multiplyScalar(0.25).add(new Vector3(0, 0, 1))

  const { elbow, wrist, phonePos, phoneQuat, direction } = steerPhoneArm({
    shoulder,
    phoneDir,
    maxReach,
    bone: maxReach / 2,
    poleHint,
    torsoQuat,
    heightHolder,
    heightPartner,
    side,
  })
  // `applyOfficialSelfie` empties both fields, so it has to run before this, not after.
  rig.constructedArms = { [limbKey(holder, phoneSide)]: { elbow, wrist } }
  rig.constructedPhone = { position: phonePos, quaternion: phoneQuat }
  return { shoulder, elbow, wrist, direction, maxReach, reach: 0.998 * maxReach, phonePos }
}
