/*
 * Hangs A on the front of B, who stands at the origin, with A's legs around B's waist. A's hip is
 * placed from B's height and pinned there, and the ankles are derived from that hip. B gets no leg
 * targets, as only A's legs leave the ground.
 */
import { BODY_DIMENSIONS, BodyFrame, HIP_POINT } from '../body-frame'
import { vec3 } from '../points'
import { armToPoint, armToTorso, FACING, perPerson, placementAt } from '../pose-records'
import { defineScenePreset } from '../scene-preset'

export const sceneKoala = defineScenePreset({
  id: 'scene-koala',
  label: '考拉抱',
  category: 'koala',
  camera: { direction: [1, 0.2, 0.62] },
  compose({ hA, hB }) {
    // With hB = 1.8 the hip is at x = -0.099 and y = 1.035. The depth of both torsos goes into z,
    // so that A stays in front of B's chest at any size.
    const hip = vec3(-0.055 * hB, 0.575 * hB, BODY_DIMENSIONS.torsoHalfDepth * (hA + hB) + 0.025)
    // Pinning the hip rather than the feet lets A's height change without A sliding up or down on
    // B.
    const a = new BodyFrame('A', hA, { yaw: FACING.back }).pin(HIP_POINT, hip)
    // Around B's waist. Turned towards B, A's right leg is the one on the +x side.
    const ankleAt = (x: number) => vec3(x, hip.y - 0.17 * hA, -0.075 * hB - 0.04)
    return {
      placement: perPerson(a.placement(), placementAt('B', 0, 0)),
      legTargets: {
        A: {
          left: a.leg(ankleAt(-0.105 * hB), vec3(-0.45, 0.75, 0.2)),
          right: a.leg(ankleAt(0.105 * hB), vec3(0.5, 0.55, 0.65)),
        },
      },
      body: perPerson({ torsoPitch: 0.06, torsoRoll: -0.27 }, { torsoPitch: -0.05 }),
      head: perPerson({ yaw: -0.25, pitch: 0.05 }, { yaw: 0.1, pitch: 0.05 }),
      armTargets: [
        armToPoint('A', 'left', [-0.075 * hB, 0.85 * hB, -0.1], [0.3, 1, 0.3]),
        armToPoint('A', 'right', [0.06 * hB, 0.857 * hB, 0], [-1, -0.7, -0.2]),
        armToPoint('B', 'right', [hip.x - 0.28, hip.y + 0.11, hip.z - 0.155], [-0.8, -1, 0]),
        armToTorso('B', 'left', 'A', [-0.06, 0.08, -0.075], [1, -0.3, 0.6]),
      ],
    }
  },
})
