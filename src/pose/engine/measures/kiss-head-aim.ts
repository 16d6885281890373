/*
 * Turns two heads towards each other through yaw and pitch edits stored on the rig. Aiming only
 * writes the edits; applying them rotates the heads and refreshes their matrices, which the next
 * aim reads. Since turning a head can shift its centre, settling repeats aim and apply until the
 * angles stop changing or the passes run out.
 */
import { MathUtils, Quaternion, Vector3 } from 'three'
import type { Figure } from '../figures/figure'
import { PERSON_IDS } from '../figures/person'
import { neutralHead } from '../layout/pose-rig'
import type { PoseState } from '../layout/pose-state'
import { headCenter } from './head-sphere'

type Heads = Pick<PoseState, 'personA' | 'personB' | 'rig'>

const MAX_PITCH = 1.15
const MAX_YAW = 0.28
/** Who begins the kiss turns a little further. */
const INITIATOR_PITCH = 0.08
const MAX_PASSES = 40
const SETTLED = 1e-5

const AXIS_X = new Vector3(1, 0, 0)
const AXIS_Y = new Vector3(0, 1, 0)
const turn = new Quaternion()

export function applyHeadEdits({ personA, personB, rig }: Heads): void {
  for (const { userData } of [personA, personB]) {
    const { yaw, pitch } = rig.headEdits[userData.id]
    // Starts from the base rotation, so applying the same edits twice doesn't add up. Pitch comes
    // last and tips the head about its already yawed x axis.
    userData.head.quaternion
      .copy(userData.head.userData.baseQuaternion)
      .multiply(turn.setFromAxisAngle(AXIS_Y, yaw))
      .multiply(turn.setFromAxisAngle(AXIS_X, pitch))
    // The head centres are read from world matrices, so without this the next pass would measure
    // the old pose.
    userData.head.updateMatrixWorld(true)
  }
}

const clampPitch = (pitch: number): number => MathUtils.clamp(pitch, -MAX_PITCH, MAX_PITCH)

/** Has each face look for the other. The heads turn when the edits are applied. */
export function aimKissHeads({ personA, personB, rig }: Heads): void {
  const { initiator, headAimBlend = 1 } = rig.officialKiss ?? {}
  // Both centres are taken before either aim, so the order of the two doesn't matter.
  const centers = { A: headCenter(personA), B: headCenter(personB) }
  const aim = ({ userData: { id, head } }: Figure, other: Vector3) => {
    const body = head.parent!
    // Subtracting two points in the parent's frame cancels its position and leaves the direction
    // to the other head.
    const { x, y, z } = body.worldToLocal(other.clone()).sub(body.worldToLocal(centers[id].clone()))
    // Without a direction the previous edit stays.
    if (x * x + y * y + z * z < 1e-10) return
    // A positive pitch looks down, hence -y. The floor under z keeps the pitch below a right angle
    // even if the other is beside or behind: y 0.1 and z 0.2 give about -0.46.
    let pitch = clampPitch(Math.atan2(-y, Math.max(0.04, z)))
    // Adds to the turn in its own direction, so -0.46 becomes -0.54; a level gaze goes upwards.
    if (id === initiator) pitch = clampPitch(pitch + (pitch > 0 ? INITIATOR_PITCH : -INITIATOR_PITCH))
    const yaw = MathUtils.clamp(Math.atan2(x, Math.hypot(y, z)), -MAX_YAW, MAX_YAW)
    rig.headEdits[id] = { ...neutralHead(), yaw, pitch: pitch * headAimBlend }
  }
  aim(personA, centers.B)
  aim(personB, centers.A)
}

export function straightenHeads(state: Heads): void {
  state.rig.headEdits = { A: neutralHead(), B: neutralHead() }
  applyHeadEdits(state)
}

/** A turned head has its face elsewhere, so the two look again until they are still. False when they never are. */
export function settleHeadAim(state: Heads): boolean {
  const { rig } = state
  straightenHeads(state)
  for (let pass = 0; pass < MAX_PASSES; pass++) {
    const before = rig.headEdits
    // Aiming replaces entries of this object, so a copy keeps the old angles for the comparison.
    rig.headEdits = { ...before }
    aimKissHeads(state)
    applyHeadEdits(state)
    const change = PERSON_IDS.map((id) => {
      const [was, is] = [before[id], rig.headEdits[id]]
      return Math.max(Math.abs(is.yaw - was.yaw), Math.abs(is.pitch - was.pitch))
    })
    if (Math.max(...change) < SETTLED) return true
  }
  // The heads keep the aim of the last pass.
  return false
}
