/*
 * Lays A on a sofa with the head on B's lap, while B sits and looks down. The order matters: B is
 * seated first, B's right hip gives the place of A's head, and A's body is then tilted around that
 * head until the hips rest on the sofa. A's legs come last, because they start from the hips so
 * found.
 */
import { BodyFrame, HEAD_POINT } from '../body-frame'
import { vec3 } from '../points'
import {
  armToHead,
  armToPoint,
  armToTorso,
  FACING,
  lookAtPartnerFace,
  perPerson,
  perSide,
} from '../pose-records'
import { seatedFrame } from '../postures'
import { defineScenePreset } from '../scene-preset'
import type { Vector3 } from 'three'

const SOFA_Y = 0.42
const HIP_REST_Y = SOFA_Y + 0.012
/** The sofa's arm, beyond which no foot may lie. */
const SOFA_ARM_X = -0.86

/** The head lies further from the sofa's back than the hips. */
const ASKEW = -0.28

/** Tilts the body until its hips lie on the sofa while the head stays where it is. */
function lyingFromHead(hA: number, head: Vector3): BodyFrame {
  // Only a first guess in radians, above lying flat; the loop corrects it.
  let tilt = 0.25
  for (let round = 1; ; round++) {
    const body = new BodyFrame('A', hA, { yaw: FACING.left + ASKEW, pitch: -Math.PI / 2 + tilt }).pin(
      HEAD_POINT,
      head,
    )
    // Positive when the back of the hips is above the sofa. More tilt then lowers them, since the
    // head is pinned.
    const tooHigh = body.world(0, 0.52, -0.05).y - HIP_REST_Y
    // Stops within 0.002 of the seat, or at the tenth round with whatever has been reached, so the
    // loop always ends.
    if (Math.abs(tooHigh) < 0.002 || round === 10) return body
    // Divides the error by the distance from head to hips, which gives roughly the missing angle:
    // for hA = 1.6 that is 0.693, so 0.07 too high adds about 0.1. The lower bound of 0.25 keeps
    // the step small for a very short body.
    tilt += tooHigh / Math.max(0.25, (0.953 - 0.52) * hA)
  }
}

const kneesUp = (body: BodyFrame) =>
  perSide((sign, side) => {
    const hip = body.hipJoint(side)
    // With body.h = 1.6 the foot lies 0.544 from the hip. From a hip at x = -0.4 that would be
    // -0.944, so it is held at -0.86 and the knee bends more.
    const ankle = vec3(Math.max(hip.x - 0.34 * body.h, SOFA_ARM_X), 0.462, hip.z + 0.04 * sign)
    return body.leg(ankle, vec3(0, 1, 0.15))
  })

export const sceneLapPillow = defineScenePreset({
  id: 'scene-lap-pillow',
  label: '膝枕',
  category: 'lapPillow',
  scene: 'living',
  camera: { direction: [0.95, 0.48, 0.75], distanceScale: 1.12 },
  compose({ hA, hB }) {
    const b = seatedFrame('B', hB, { x: 0.5, z: -0.2, seatY: SOFA_Y, footForward: 0.44, footSpread: 0.035 })
    // For hA = 1.6 and hB = 1.8 the head lies about 0.224 above B's hip joint and 0.24 in front of
    // it. Both heights count, as the thigh and the head each take up room.
    const head = b.body
      .hipJoint('right')
      .add(vec3(0, 0.038 * hB + 0.0937 * hA + 0.006, 0.05 * hB + 0.0937 * hA))
    const a = lyingFromHead(hA, head)
    return {
      placement: perPerson(a.placement(), b.body.placement()),
      legTargets: perPerson(kneesUp(a), b.legs),
      body: perPerson({ torsoPitch: 0 }, { torsoPitch: -0.08 }),
      head: perPerson({ pitch: 0 }, { pitch: 0.42, yaw: -0.15 }),
      armTargets: [
        armToTorso('A', 'left', 'A', [0.05, -0.02, 0.08]),
        armToTorso('A', 'right', 'A', [-0.05, -0.04, 0.08]),
        armToHead('B', 'right', 'A', [0.05, 0.04, 0.09], [-0.6, 0.2, 0.5]),
        armToPoint('B', 'left', b.body.hipJoint('left').add(vec3(0.02, 0.1, 0.2))),
      ],
      lookAt: perPerson(null, lookAtPartnerFace(0.95)),
    }
  },
})
