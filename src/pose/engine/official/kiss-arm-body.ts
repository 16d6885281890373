/*
 * Measures a posed figure once, giving arm searches a rounded torso, a head sphere, limb sizes and
 * the torso's turn in world space. Sizes and turn are fixed at construction, whereas shoulders are
 * read from the rig at each call, so a moved figure needs a new instance. World matrices must be
 * current beforehand.
 */
import { Quaternion, Vector3 } from 'three'
import type { Figure } from '../figures/figure'
import { type Side, sideSign } from '../figures/person'
import { ARM_LENGTH } from '../figures/proportions'
import { armRadius, handRadius } from '../measures/arm-capsules'
import { headSphereMesh } from '../measures/head-sphere'
import { RoundedBox } from '../measures/rounded-box'
import { torsoMesh } from '../measures/torso-profile'

const TORSO_ROUNDNESS = 0.68

/** One person as the arms of a kiss meet them. Holds as long as the figure stands still. */
export class KissArmBody {
  readonly torso: RoundedBox
  readonly head: { readonly center: Vector3; readonly radius: number }
  /** Shoulder to wrist, in metres. */
  readonly reach: number
  readonly upperR: number
  readonly lowerR: number
  readonly palmR: number
  /** From the wrist to the middle of the palm. */
  readonly palmOffset: number
  readonly torsoTurn: Quaternion

  constructor(readonly figure: Figure) {
    const { id, height, poseRig } = figure.userData
    const torso = torsoMesh(figure)
    if (!torso) throw new Error(`official kiss: ${id} has no torso mesh`)
    const sphere = headSphereMesh(figure)
    if (!sphere) throw new Error(`official kiss: ${id} has no head sphere`)
    // Three.js leaves the bounding sphere null until it is computed, and the radius below depends
    // on it.
    if (!sphere.geometry.boundingSphere) sphere.geometry.computeBoundingSphere()
    this.torso = new RoundedBox(torso, TORSO_ROUNDNESS)
    // The centre is the mesh's origin in the world, and the radius grows with the largest axis
    // scale.
    this.head = {
      center: new Vector3().setFromMatrixPosition(sphere.matrixWorld),
      radius: sphere.geometry.boundingSphere!.radius * sphere.matrixWorld.getMaxScaleOnAxis(),
    }
    const [arm, hand] = [armRadius(figure), handRadius(figure)]
    this.reach = ARM_LENGTH * height
    this.upperR = 0.92 * arm
    this.lowerR = 0.82 * arm
    this.palmR = 0.8736 * hand
    this.palmOffset = 0.42 * hand
    this.torsoTurn = poseRig.torsoPivot.getWorldQuaternion(new Quaternion())
  }

  shoulder(side: Side): Vector3 {
    return new Vector3().setFromMatrixPosition(this.figure.userData.poseRig.shoulderAnchors[side].matrixWorld)
  }

  /**
   * The torso's sideways axis in the world, pointing away from the body on the given side.
   */
  outward(side: Side): Vector3 {
    return new Vector3(sideSign(side), 0, 0).applyQuaternion(this.torsoTurn)
  }
}
