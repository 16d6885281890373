/*
 * Composes a scene in which A lies with spread legs and B kneels astride, both looking at the
 * partner's face. A is laid down first, because B's hips and ankles are all measured from the z of
 * A's hips.
 */
import { BODY_DIMENSIONS, BodyFrame, HIP_POINT } from '../body-frame'
import { vec3 } from '../points'
import { armToTorso, FACING, lookAtPartnerFace, perPerson, perSide } from '../pose-records'
import { lyingFrame } from '../postures'
import { defineScenePreset } from '../scene-preset'

/** How far A's legs are spread from straight. */
const SPREAD = 0.66

export const sceneStraddle = defineScenePreset({
  id: 'scene-straddle',
  label: '搞怪坐',
  category: 'straddle',
  camera: { direction: [1, 0.55, 0.35], distanceScale: 1.12 },
  compose({ hA, hB }) {
    const a = lyingFrame('A', hA, { headX: 0, headZ: -0.7, heading: FACING.front })
    // The factor 0.97 keeps the leg a little short of its full length, so the knee has some bend
    // left to solve.
    const reach = (BODY_DIMENSIONS.thigh + BODY_DIMENSIONS.shin) * hA * 0.97
    const legsA = perSide((sign, side) => {
      // Sine and cosine split the reach into sideways and forward parts. At 0.66 radians these are
      // about 0.61 and 0.79 of it, mirrored by sign.
      const ankle = a
        .hipJoint(side)
        .setY(BODY_DIMENSIONS.ankle * hA)
        .add(vec3(sign * Math.sin(SPREAD) * reach, 0, Math.cos(SPREAD) * reach))
      return a.leg(ankle, vec3(0, 1))
    })

    // B kneels astride and looks down at A.
    const z = a.world(0, BODY_DIMENSIONS.hip, 0).z + 0.2 * hA
    // Hips ride at nine tenths of a thigh above the knees' level, and the ankles below lie 0.135
    // of B's height further along z.
    const hip = vec3(0, 0.035 * hB + 0.9 * BODY_DIMENSIONS.thigh * hB, z + 0.1 * hB)
    const b = new BodyFrame('B', hB, { yaw: FACING.back }).pin(HIP_POINT, hip)
    const legsB = perSide((sign) => {
      // Turned round, B's left is on the other side.
      const ankle = vec3(-0.085 * sign * hB, 0.047 * hB, z + 0.235 * hB)
      return b.leg(ankle, vec3(0, -0.4, -1))
    })
    return {
      placement: perPerson(a.placement(), b.placement()),
      legTargets: perPerson(legsA, legsB),
      body: { B: { torsoPitch: 0.08 } },
      head: perPerson({ pitch: 0.42 }, { pitch: -0.25 }),
      armTargets: [
        armToTorso('B', 'left', 'B', [0.12, -0.13, 0.12]),
        armToTorso('B', 'right', 'B', [-0.12, -0.13, 0.12]),
      ],
      lookAt: perPerson(lookAtPartnerFace(), lookAtPartnerFace()),
    }
  },
})
