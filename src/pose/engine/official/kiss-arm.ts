/*
 * Turns shoulder, elbow and wrist into an arm of three capsules, and tells which body part it runs
 * into. Torso checks sample points along a limb against a rounded box, while head checks use the
 * exact segment distance. The partner's torso is tested first, then the arm's own, then both
 * heads, and the first hit is the one reported.
 */
import { Vector3 } from 'three'
import { type ArmKey, limbKey, type Side } from '../figures/person'
import { segmentDistance } from '../geometry/segment-distance'
import type { Capsule } from '../layout/leg-segments'
import { MIN_LIMB_GAP, minSegmentGap } from '../measures/arm-capsules'
import type { RoundedBox } from '../measures/rounded-box'
import type { KissArmBody } from './kiss-arm-body'

export interface KissArm {
  readonly key: ArmKey
  readonly elbow: Vector3
  readonly wrist: Vector3
  readonly palm: Vector3
  /** Upper arm, forearm and palm. */
  readonly capsules: readonly [Capsule, Capsule, Capsule]
}

/**
 * The palm continues the forearm past the wrist, so elbow and wrist must not coincide. Its capsule
 * starts and ends at one point, which makes it a sphere.
 */
export function makeKissArm(
  body: KissArmBody,
  side: Side,
  shoulder: Vector3,
  elbow: Vector3,
  wrist: Vector3,
): KissArm {
  const palm = wrist.clone().sub(elbow).setLength(body.palmOffset).add(wrist)
  return {
    key: limbKey(body.figure.userData.id, side),
    elbow,
    wrist,
    palm,
    capsules: [
      { start: shoulder, end: elbow, radius: body.upperR },
      { start: elbow, end: wrist, radius: body.lowerR },
      { start: palm, end: palm, radius: body.palmR },
    ],
  }
}

export const armArmGap = (one: KissArm, other: KissArm): number => minSegmentGap(one.capsules, other.capsules)

const SAMPLES = 10
/** An upper arm begins at its own torso. */
const OWN_UPPER_ARM_FROM = 0.25

/**
 * Scratch vector overwritten at every sample; nothing may hold on to it.
 */
const sample = new Vector3()

/** Whether a limb keeps `margin` off a torso, from a part of its length on. */
function isClearOfTorso(
  torso: RoundedBox,
  { start, end }: Capsule,
  radius: number,
  margin = MIN_LIMB_GAP,
  from = 0,
): boolean {
  for (let k = 0; k <= SAMPLES; k++) {
    const t = k / SAMPLES
    // Eleven evenly spaced points are tested. Starting from 0.25, the first one that counts is at
    // 0.3.
    if (t >= from && torso.distance(sample.lerpVectors(start, end, t)) - radius < margin) return false
  }
  return true
}

const isClearOfHead = ({ head }: KissArmBody, { capsules }: KissArm): boolean =>
  capsules.every(
    ({ start, end, radius }) =>
      segmentDistance(start, end, head.center, head.center) - head.radius - radius >= MIN_LIMB_GAP,
  )

export type KissArmCollision =
  | 'partnerTorsoUpper'
  | 'partnerTorsoFore'
  | 'partnerTorsoPalm'
  | 'selfTorsoUpper'
  | 'selfTorsoFore'
  | 'selfTorsoPalm'
  | 'selfHead'
  | 'partnerHead'

/** What an arm runs into first. A palm may touch the partner; the arm's own torso may only not hold its bones. */
export function kissArmCollision(
  arm: KissArm,
  self: KissArmBody,
  partner: KissArmBody,
): KissArmCollision | null {
  const [upper, fore, palm] = arm.capsules
  if (!isClearOfTorso(partner.torso, upper, upper.radius)) return 'partnerTorsoUpper'
  if (!isClearOfTorso(partner.torso, fore, fore.radius)) return 'partnerTorsoFore'
  // No margin here, unlike the limbs: the palm may touch the partner's surface but not sink into
  // it.
  if (partner.torso.distance(arm.palm) < palm.radius) return 'partnerTorsoPalm'
  // Radius and margin of 0 test the bone's middle line alone, so the flesh of an arm may overlap
  // its own torso. The palm below still needs the full gap.
  if (!isClearOfTorso(self.torso, upper, 0, 0, OWN_UPPER_ARM_FROM)) return 'selfTorsoUpper'
  if (!isClearOfTorso(self.torso, fore, 0, 0)) return 'selfTorsoFore'
  if (self.torso.distance(arm.palm) - palm.radius < MIN_LIMB_GAP) return 'selfTorsoPalm'
  if (!isClearOfHead(self, arm)) return 'selfHead'
  return isClearOfHead(partner, arm) ? null : 'partnerHead'
}
