import { CatmullRomCurve3, Group, type Material, Mesh, type Object3D, SphereGeometry, Vector3 } from 'three'
import { buildTubeAlongCurve } from '../geometry/tube-along-curve'
import { addCapsuleBetween } from './capsule-between'
import { castsShadow } from './casts-shadow'
import type { HandPose } from './figure'
import { sharedGeometry } from './shared-resources'

const UP = new Vector3(0, 1, 0)
const PALM_SHAPE = new Vector3(1.12, 1.08, 0.74)
/** How far beyond the wrist the palm lies, in hand radii. */
const PALM_BEYOND_WRIST: Readonly<Record<HandPose, number>> = { relaxed: 0.42, grip: -0.02, open: 0.3 }

/** All joints and palms are one ball, scaled: each solve makes them anew. */
function ball(radius: number, material: Material): Mesh {
  const mesh = new Mesh(
    sharedGeometry('ball:20:14', () => new SphereGeometry(1, 20, 14)),
    material,
  )
  mesh.scale.setScalar(radius)
  return castsShadow(mesh)
}

export function buildHand(
  parent: Object3D,
  wrist: Vector3,
  elbow: Vector3,
  radius: number,
  skin: Material,
  pose: HandPose,
): Group {
  const hand = new Group()
  hand.position.copy(wrist)
  hand.quaternion.setFromUnitVectors(UP, wrist.clone().sub(elbow).normalize())
  const palm = ball(0.78 * radius, skin)
  palm.position.y = PALM_BEYOND_WRIST[pose] * radius
  palm.scale.multiply(PALM_SHAPE)
  hand.add(palm)
  const thumb = (x: number, y: number, z: number) => new Vector3(x, y, z).multiplyScalar(radius)
  addCapsuleBetween(hand, thumb(-0.62, 0.24, 0.02), thumb(-0.84, 0.5, 0.08), 0.15 * radius, skin)
  parent.add(hand)
  return hand
}

export interface ArmShape {
  readonly shoulder: Vector3
  readonly elbow: Vector3
  readonly wrist: Vector3
  readonly armRadius: number
  readonly handRadius: number
  readonly color: Material
  readonly skin: Material
  readonly handPose: HandPose
}

/** Points in the pair's space, metres. Gives the hand. */
export function buildArmMesh(pose: Object3D, arm: ArmShape): Group {
  const { shoulder, elbow, wrist, armRadius, color } = arm
  const radius = 0.86 * armRadius
  // The joint sits a little inside the shoulder, towards the middle of the couple.
  const joint = new Vector3(-Math.sign(shoulder.x) * 0.45 * armRadius, 0.15 * armRadius, 0).add(shoulder)
  const curve = new CatmullRomCurve3([joint, elbow, wrist], false, 'centripetal')
  // Three points need no finer measure of the curve's length.
  curve.arcLengthDivisions = 60
  const limb = new Group()
  limb.add(
    castsShadow(
      new Mesh(
        buildTubeAlongCurve(curve, () => radius, 28, 16),
        color,
      ),
    ),
  )
  const shoulderBall = ball(radius, color)
  shoulderBall.position.copy(joint)
  limb.add(shoulderBall)
  pose.add(limb)
  return buildHand(pose, wrist, elbow, arm.handRadius, arm.skin, arm.handPose)
}
