/*
 * Places A on the back of B, who stands bent forwards. The directions along and away from B's
 * leaning back give A's hip, and A's frame is pinned there with the same lean. The feet and B's
 * hands are then measured from that hip, so they move with it when the heights change.
 */
import { BODY_DIMENSIONS, BodyFrame, HIP_POINT } from '../body-frame'
import { vec3 } from '../points'
import { armToPoint, perPerson, perSide, standingFrame } from '../pose-records'
import { defineScenePreset } from '../scene-preset'

/** How far B bends under the load. */
const LEAN = 0.36

export const scenePiggyback = defineScenePreset({
  id: 'scene-piggyback',
  label: '背着走',
  category: 'piggyback',
  camera: { direction: [1, 0.18, 0.4] },
  compose({ hA, hB }) {
    const b = standingFrame('B', hB, 0, 0.08)
    const up = vec3(0, Math.cos(LEAN), Math.sin(LEAN))
    // At right angles to `up`: with LEAN = 0.36 that one is about (0, 0.94, 0.35) and this one (0,
    // 0.35, -0.94). A change of LEAN must reach both, or A would sink into the back or float off
    // it.
    const backwards = vec3(0, Math.sin(LEAN), -Math.cos(LEAN))
    // Starts from B's pivot, then goes a little down along the back and out by the depth of both
    // torsos.
    const hip = vec3(0.08, BODY_DIMENSIONS.pivot * hB, 0.08)
      .addScaledVector(up, -0.04 * hB)
      .addScaledVector(backwards, BODY_DIMENSIONS.torsoHalfDepth * (hA + hB) + 0.15)
    const a = new BodyFrame('A', hA, { pitch: LEAN }).pin(HIP_POINT, hip)
    // The feet mirror around x = 0, where B stands, not around A's hip at 0.08.
    const legs = perSide((sign) => a.leg(vec3(0.3 * sign, hip.y - 0.2, 0.15), vec3(0.6 * sign, 0.7, 0.5)))
    return {
      placement: perPerson(a.placement(), b.placement()),
      legTargets: { A: legs },
      body: perPerson({ torsoRoll: 0.05 }, { torsoPitch: LEAN }),
      head: perPerson({ yaw: 0.62, pitch: -0.18 }, { pitch: -0.4, yaw: -0.12 }),
      armTargets: [
        // A's arms over the shoulders, B's hands under the thighs.
        armToPoint('A', 'left', [0.15 * hB, 0.76 * hB, 0.16], [1, 0.85, 0.2]),
        armToPoint('A', 'right', [-0.15 * hB, 0.76 * hB, 0.16], [-1, 0.85, 0.2]),
        armToPoint('B', 'left', [0.2, hip.y - 0.12, 0.08], [1, -0.2, -0.6]),
        armToPoint('B', 'right', [-0.2, hip.y - 0.12, 0.08], [-1, -0.2, -0.6]),
      ],
    }
  },
})
