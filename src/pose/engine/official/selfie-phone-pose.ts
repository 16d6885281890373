import { Matrix4, Quaternion, Vector3 } from 'three'
import { type Side, sideSign } from '../figures/person'
import type { BuiltArm, PlacedPhone } from '../layout/pose-rig'
import { selfieBend } from './selfie-stance'

const AXIS_X = new Vector3(1, 0, 0)
const AXIS_Y = new Vector3(0, 1, 0)
const AXIS_Z = new Vector3(0, 0, 1)
const DOWN = new Vector3(0, -1, 0)

const about = (axis: Vector3, angle: number): Quaternion => new Quaternion().setFromAxisAngle(axis, angle)

/** The phone leans towards the partner; the side is where the holder stands. */
export const phoneRoll = (side: Side): number => (side === 'left' ? -0.4 : 0.4)

/** How far the arm is raised in front: a taller holder lifts it less. */
export const selfieArmPitch = (hHolder: number, hPartner: number): number =>
  -Math.PI / 1.8 + 0.4 * (hHolder - hPartner)

/** From the shoulder to the phone, in the holder's body frame. */
export function selfiePhoneDirection(hHolder: number, hPartner: number, roll: number): Vector3 {
  return new Vector3(roll < 0 ? 0.07 : -0.07, -0.38 * hHolder, 0.05)
    .applyQuaternion(about(AXIS_X, selfieArmPitch(hHolder, hPartner)).multiply(about(AXIS_Z, roll)))
    .normalize()
}

/** How the hand is turned in the torso, which itself bends. */
export const selfieHandFrame = (hHolder: number, hPartner: number, roll: number): Quaternion =>
  about(AXIS_X, selfieArmPitch(hHolder, hPartner) - selfieBend(hHolder, hPartner)).multiply(
    about(AXIS_Z, roll),
  )

/** From the wrist to the phone, in the hand's frame. */
const phoneOffset = (side: Side): Vector3 => new Vector3(0.07 * sideSign(side), 0, 0.05)

export interface Forearm extends BuiltArm {
  readonly torsoQuat: Quaternion
  readonly heightHolder: number
  readonly heightPartner: number
  readonly side: Side
}

/** A phone held along the forearm. Its display is its back, -z, and faces the two. */
export function phonePoseFromForearm(arm: Forearm): PlacedPhone {
  const { elbow, wrist, torsoQuat, heightHolder, heightPartner, side } = arm
  const frame = torsoQuat.clone().multiply(selfieHandFrame(heightHolder, heightPartner, phoneRoll(side)))
  const forearm = wrist.clone().sub(elbow).normalize()
  const down = DOWN.clone().applyQuaternion(frame)
  const aligned =
    down.dot(forearm) < -0.999
      ? frame.clone().multiply(about(AXIS_X, Math.PI))
      : new Quaternion().setFromUnitVectors(down, forearm).multiply(frame)
  const finalTurn = about(AXIS_X, Math.PI / 2)
  if (side === 'left') finalTurn.multiply(about(AXIS_Z, Math.PI))
  return {
    position: phoneOffset(side).applyQuaternion(aligned).add(wrist),
    quaternion: aligned.clone().multiply(finalTurn),
  }
}

/** A phone that looks at the middle between the heads, however the arm lies. */
export function phonePoseFacingHeads({
  wrist,
  midHeads,
  side,
}: {
  wrist: Vector3
  midHeads: Vector3
  side: Side
}): PlacedPhone {
  const back = wrist.clone().sub(midHeads)
  if (back.length() < 1e-4) back.copy(AXIS_Z)
  back.normalize()
  const right = AXIS_Y.clone().cross(back)
  if (right.length() < 1e-4) right.set(sideSign(side), 0, 0)
  const up = back.clone().cross(right.normalize()).normalize()
  right.copy(up).cross(back).normalize()
  const quaternion = new Quaternion().setFromRotationMatrix(new Matrix4().makeBasis(right, up, back))
  return { position: phoneOffset(side).applyQuaternion(quaternion).add(wrist), quaternion }
}
