/*
 * Sets A on the shoulders of B, who stands at the origin and holds A's legs. A's hip is found from
 * both heights, the ankles from the hip, and B's grip from the ankles, so the steps must keep this
 * order.
 */
import { BodyFrame, HIP_POINT } from '../body-frame'
import { vec3 } from '../points'
import { armToHead, armToPoint, perPerson, perSide, placementAt } from '../pose-records'
import { defineScenePreset } from '../scene-preset'

export const sceneShoulderRide = defineScenePreset({
  id: 'scene-shoulder-ride',
  label: '举高高',
  category: 'shoulderRide',
  camera: { direction: [0.35, 0.15, 1], distanceScale: 1.05 },
  compose({ hA, hB }) {
    // For hA = 1.6 and hB = 1.8 the hip is at 1.5012 + 0.128, about 1.63.
    const y = 0.834 * hB + 0.08 * hA
    const z = (0.008 - 0.095) * hB - 0.05 * hA - 0.05
    const a = new BodyFrame('A', hA).pin(HIP_POINT, vec3(0, y, z))
    // They hang 0.29 of A's height below the hip, but spread and come forward with B's size, whose
    // chest they lie against.
    const ankles = perSide((sign) => vec3(0.1 * sign * hB, y - 0.29 * hA, 0.11 * hB))
    // Cloned because `ankles` is still needed for the legs; adding in place would move the feet to
    // the grip.
    const heldAt = perSide((sign, side) => ankles[side].clone().add(vec3(0.035 * sign, 0.11 * hA, 0.05)))
    return {
      placement: perPerson(a.placement(), placementAt('B', 0, 0)),
      legTargets: { A: perSide((sign, side) => a.leg(ankles[side], vec3(0.25 * sign, 0.7, 1))) },
      body: perPerson({ torsoPitch: 0.04 }, { torsoPitch: 0.04 }),
      head: perPerson({ pitch: -0.08 }, { pitch: -0.05 }),
      armTargets: [
        armToHead('A', 'left', 'B', [0.09, 0.19, 0], [0.6, 0.2, -0.4]),
        armToHead('A', 'right', 'B', [-0.09, 0.19, 0], [-0.6, 0.2, -0.4]),
        armToPoint('B', 'left', heldAt.left, [0.8, -1, 0.2]),
        armToPoint('B', 'right', heldAt.right, [-0.8, -1, 0.2]),
      ],
    }
  },
})
