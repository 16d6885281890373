/*
 * Has B stand at the origin and carry A, who lies half upright across B's arms. A's body is pinned
 * by the hip at a height taken from B, and the knees, feet and the places for B's hands all follow
 * from that frame. A's own hands go round B's neck, at points scaled by B's height.
 */
import { BODY_DIMENSIONS, BodyFrame, HIP_POINT } from '../body-frame'
import { vec3 } from '../points'
import { armToPoint, FACING, lookAtPartnerFace, perPerson, perSide, placementAt } from '../pose-records'
import { defineScenePreset } from '../scene-preset'

export const scenePrincessCarry = defineScenePreset({
  id: 'scene-princess-carry',
  label: '公主抱',
  category: 'princessCarry',
  camera: { direction: [-0.3, 0.2, 1], distanceScale: 1.05 },
  compose({ hA, hB }) {
    const hip = vec3(-0.02 * hB, 0.67 * hB, 0.05 * hB + 0.04 * hA + 0.045)
    // The pitch is about 43 degrees short of upright, as 0.82 is added to lying flat.
    const pose = { yaw: FACING.left, pitch: -Math.PI / 2 + 0.82, roll: -0.08 }
    const a = new BodyFrame('A', hA, pose).pin(HIP_POINT, hip)
    // `lerp` changes the vector it is called on, so the left joint becomes the middle of the hips.
    const seat = a.hipJoint('left').lerp(a.hipJoint('right'), 0.5)
    // Each knee needs its own clone: `add` works in place and would otherwise shift one shared
    // point twice.
    const knees = perSide((sign) => seat.clone().add(vec3(-0.2 * hA, 0, 0.024 * sign * hA)))
    const legs = perSide((_sign, side) =>
      a.leg(knees[side].clone().add(vec3(0.01 * hA, -0.2 * hA)), vec3(-0.6, 1, 0.1)),
    )
    // With hA = 1.6 this is about 0.18 from the middle of the hips towards the feet and 0.072
    // lower. `knees.right` must still be unchanged here, which is why the legs add to clones.
    const underThighs = seat
      .clone()
      .lerp(knees.right, 0.62)
      .add(vec3(0.01 * hA, -0.045 * hA))
    const underShoulders = a.world(0, BODY_DIMENSIONS.shoulder - 0.05, -0.09)
    return {
      placement: perPerson(a.placement(), placementAt('B', 0, 0)),
      legTargets: { A: legs },
      body: perPerson({ torsoPitch: 0.04 }, { torsoPitch: -0.16 }),
      head: perPerson({ pitch: 0.12, yaw: 0.3 }, { pitch: 0.1, yaw: 0.22 }),
      armTargets: [
        armToPoint('B', 'left', underShoulders, [0.35, -0.7, 0.75]),
        armToPoint('B', 'right', underThighs, [-0.3, -0.7, 0.75]),
        // Around B's neck.
        armToPoint('A', 'right', [-0.01 * hB, 0.845 * hB, -0.08], [-1, 0.2, 0]),
        armToPoint('A', 'left', [-0.02 * hB, 0.825 * hB, 0.09], [0.8, -0.6, -0.4]),
      ],
      lookAt: perPerson(lookAtPartnerFace(0.45), lookAtPartnerFace(0.6)),
    }
  },
})
