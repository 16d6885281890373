import { Matrix4, Quaternion, Vector3 } from 'three'
import type { Figure } from '../figures/figure'
import { legSegments, type Capsule } from '../layout/leg-segments'

/** The torso as a cylinder with an elliptic base, in fractions of the height. */
const SHELL = { bottom: 0.3, top: 0.88, halfWidth: 0.12, halfDepth: 0.085 }

/** Where an arm is looked at: fractions from shoulder to elbow, and from elbow to wrist. */
const UPPER_SAMPLES = [0.58, 0.72, 0.84, 0.94]
const LOWER_SAMPLES = [0.12, 0.3, 0.48, 0.66, 0.84]

export interface ArmNaturalness {
  readonly forearmBackward: number
  readonly elbowTooForward: number
  readonly elbowTooFarBack: number
  readonly penalty: number
}

const local = new Vector3()
const localWrist = new Vector3()

/** A body as the arms meet it. Reads the figure's frames once, so it holds as long as the figure stands still. */
export class MeasuredBody {
  readonly height: number
  readonly legs: readonly Capsule[]
  readonly torsoTurn: Quaternion
  private readonly root: Matrix4
  private readonly rootInverse: Matrix4
  private readonly torso: Matrix4
  private readonly torsoInverse: Matrix4

  constructor(readonly figure: Figure) {
    const { height, poseRig } = figure.userData
    this.height = height
    this.legs = legSegments(figure)
    this.root = figure.matrixWorld.clone()
    this.rootInverse = this.root.clone().invert()
    this.torso = poseRig.torsoPivot.matrixWorld.clone()
    this.torsoInverse = this.torso.clone().invert()
    this.torsoTurn = poseRig.torsoPivot.getWorldQuaternion(new Quaternion())
  }

  /** From the torso frame, in fractions of the height, to the world. */
  fromTorso(x: number, y: number, z: number): Vector3 {
    return new Vector3(x, y, z).applyMatrix4(this.torso)
  }

  toTorso(point: Vector3, result = new Vector3()): Vector3 {
    return result.copy(point).applyMatrix4(this.torsoInverse)
  }

  /** Below 1 inside the shell, infinite above and below it. Leaves the point in `local`. */
  private shellRadius(x: number, y: number, z: number, margin: number): number {
    local.set(x, y, z).applyMatrix4(this.rootInverse)
    if (local.y < SHELL.bottom || local.y > SHELL.top) return Infinity
    const u = local.x / (SHELL.halfWidth + margin)
    const v = local.z / (SHELL.halfDepth + margin)
    return Math.sqrt(u * u + v * v)
  }

  /** Whether a point lies within the torso, widened by a margin in fractions of the height. */
  contains({ x, y, z }: Vector3, margin = 0.008): boolean {
    return this.shellRadius(x, y, z, margin) < 1
  }

  /** The point itself, or one just outside the torso. */
  pushOut(point: Vector3, margin = 0.012): Vector3 {
    const radius = this.shellRadius(point.x, point.y, point.z, margin)
    if (radius >= 1) return point
    if (radius < 0.0001) local.z = SHELL.halfDepth + margin
    else {
      local.x *= 1.01 / radius
      local.z *= 1.01 / radius
    }
    return local.clone().applyMatrix4(this.root)
  }

  private countInside(from: Vector3, to: Vector3, samples: readonly number[], margin: number): number {
    let hits = 0
    for (const t of samples) {
      const x = from.x + (to.x - from.x) * t
      const y = from.y + (to.y - from.y) * t
      const z = from.z + (to.z - from.z) * t
      if (this.shellRadius(x, y, z, margin) < 1) hits++
    }
    return hits
  }

  /** How many of nine points along an arm lie within the torso. */
  countHits(shoulder: Vector3, elbow: Vector3, wrist: Vector3, margin = -0.018): number {
    return (
      this.countInside(shoulder, elbow, UPPER_SAMPLES, margin) +
      this.countInside(elbow, wrist, LOWER_SAMPLES, margin)
    )
  }

  /** What no arm of this body does gladly. */
  armNaturalness(elbow: Vector3, wrist: Vector3): ArmNaturalness {
    const { z } = this.toTorso(elbow, local)
    const forearmBackward = Math.max(0, z - this.toTorso(wrist, localWrist).z - 0.012)
    const elbowTooForward = Math.max(0, z - 0.075)
    const elbowTooFarBack = Math.max(0, -z - 0.18)
    return {
      forearmBackward,
      elbowTooForward,
      elbowTooFarBack,
      penalty: 1_000_000 * forearmBackward + 500_000 * elbowTooForward + 300_000 * elbowTooFarBack,
    }
  }
}
