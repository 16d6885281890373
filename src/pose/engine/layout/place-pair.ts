/*
 * Sets two figures side by side from the rig's offsets and body settings. Both roots are placed
 * first, then pushed apart if they are too near, and then each torso and leg is bent. Leg targets
 * go through the IK solver, while plain pitches are written to the joints directly. Every push is
 * also added to the offsets, so placing a pair can change the rig.
 */
import { Quaternion, Vector3 } from 'three'
import { resetFigureRig } from '../figures/build-figure'
import type { Figure } from '../figures/figure'
import { limbKey } from '../figures/person'
import { showArticulatedLeg, solveLegIk } from './leg-ik'
import { minimumPairDistance, pairDistance } from './pair-distance'
import type { LegTargets, ManualBody, Offsets, PoseRig } from './pose-rig'

/** The two stand turned a little towards each other. */
export const LAYOUT_YAW_BIAS = Object.freeze({ A: 0.035, B: -0.035 })

const AXIS_X = new Vector3(1, 0, 0)
const AXIS_Y = new Vector3(0, 1, 0)

/** Yaw about the world's y, then pitch about the turned x, then roll about the body's own long axis. */
export function turnRoot(rotation: Quaternion, yaw: number, pitch = 0, roll = 0): Quaternion {
  // One scratch quaternion serves both turns: each multiply has used its value before the next
  // call overwrites it.
  const turn = new Quaternion()
  return rotation
    .setFromAxisAngle(AXIS_Y, yaw)
    .multiply(turn.setFromAxisAngle(AXIS_X, pitch))
    .multiply(turn.setFromAxisAngle(AXIS_Y, roll))
}

export function placeFigureRoot(
  figure: Figure,
  position: { x: number; y: number; z: number },
  yaw: number,
  pitch = 0,
  roll = 0,
): void {
  figure.position.copy(position)
  turnRoot(figure.quaternion, yaw, pitch, roll)
}

export function applyManualBody(figure: Figure, body: ManualBody, legTargets: LegTargets): void {
  const { id, poseRig } = figure.userData
  // A fraction of the height will do here, because placePair has scaled the whole figure by its
  // height.
  poseRig.bodyRoot.position.y = body.hipY
  poseRig.torsoPivot.rotation.set(body.torsoPitch, 0, body.torsoRoll)
  for (const leg of poseRig.legs) {
    // A target wins over both pitches, and a nonzero anklePitch wins over legPitch, which then
    // does nothing to this leg.
    const target = legTargets[limbKey(id, leg.side === 1 ? 'left' : 'right')]
    if (target) solveLegIk(leg, new Vector3(target.x, target.y, target.z), target.bend, target.footPitch)
    else if (body.anklePitch !== 0) {
      leg.ankle.rotation.set(body.anklePitch, 0, 0)
      showArticulatedLeg(leg)
    } else if (body.legPitch) leg.root.rotation.set(body.legPitch, 0, 0)
  }
}

type Placement = Pick<PoseRig, 'offsets' | 'manualBody' | 'legTargets'>

/** Moves the roots apart along the line between them, and remembers it in the offsets. */
function keepDistance(a: Figure, b: Figure, offsets: Offsets, wanted: number): void {
  const x = b.position.x - a.position.x
  const z = b.position.z - a.position.z
  const distance = Math.hypot(x, z)
  // Roots in the same spot have no line between them to move along, and dividing by their distance
  // would fail, so they stay.
  if (distance <= 0.0001 || distance >= wanted) return
  // Each takes half of what is missing, as a share of the gap. At distance 0.2 with 0.3 wanted the
  // share is 0.25, so each root moves 0.05 outwards.
  const share = (wanted - distance) / 2 / distance
  nudgeFigure(a, offsets.A, -x * share, -z * share)
  nudgeFigure(b, offsets.B, x * share, z * share)
}

/**
 * Position and offset change by the same amount, so the next placePair starts from the moved place
 * instead of undoing the push.
 */
export function nudgeFigure(figure: Figure, offset: { x: number; z: number }, x: number, z: number): void {
  figure.position.x += x
  figure.position.z += z
  offset.x += x
  offset.z += z
}

/** Puts both where the rig says and bends their bodies. `override` lets them come nearer than usual, in metres. */
export function placePair(
  a: Figure,
  b: Figure,
  hA: number,
  hB: number,
  { offsets, manualBody, legTargets }: Placement,
  override: number | null = null,
): void {
  // Heights 1.8 and 1.65 give a distance of about 0.312, so A starts near x = -0.156 and B near
  // 0.156, before their offsets.
  const half = pairDistance(hA, hB) / 2
  for (const [figure, height, side] of [[a, hA, -1] as const, [b, hB, 1] as const]) {
    const { id } = figure.userData
    const { rotationY, liftY, rootPitch, rootRoll } = manualBody[id]
    figure.userData.height = height
    figure.scale.setScalar(height)
    // Has to come before applyManualBody, whose joint angles belong on top of the reset rig.
    resetFigureRig(figure)
    placeFigureRoot(
      figure,
      { x: side * half + offsets[id].x, y: liftY, z: side * 0.005 + offsets[id].z },
      LAYOUT_YAW_BIAS[id] + rotationY,
      rootPitch,
      rootRoll,
    )
  }
  const minimum = minimumPairDistance(hA, hB)
  // Waits until both roots are placed, as it needs the two positions. An override can lower the
  // minimum but not raise it: with a minimum of 0.31, 0.2 counts and 0.5 doesn't.
  keepDistance(a, b, offsets, override === null ? minimum : Math.min(minimum, override))
  applyManualBody(a, manualBody.A, legTargets)
  applyManualBody(b, manualBody.B, legTargets)
}
