/*
 * Composes two people who walk side by side and hold hands, with the outer hands resting at their
 * own torsos. Shoulder widths decide how far apart the roots stand, and from the same widths
 * follows the point where the inner hands meet. walkingLegs then reads height and yaw back from
 * each finished frame, so the stride follows the direction its owner faces.
 */
import { BODY_DIMENSIONS, type BodyFrame } from '../body-frame'
import { forwardOf, leftwardOf } from '../points'
import { armToPoint, armToTorso, perPerson, perSide, standingFrame } from '../pose-records'
import { lowestHand } from '../postures'
import { defineScenePreset } from '../scene-preset'

/** Mid-stride, the left foot leading. */
const walkingLegs = (body: BodyFrame) =>
  perSide((sign, side) => {
    const { h, yaw } = body
    const isLeading = side === 'left'
    const forward = forwardOf(yaw)
    // The leading ankle goes 0.15 of the height ahead of its hip and the trailing one 0.82 of that
    // behind, 0.123.
    const ankle = body
      .hipJoint(side)
      .setY(BODY_DIMENSIONS.ankle * h)
      .addScaledVector(leftwardOf(yaw), 0.018 * sign)
      .addScaledVector(forward, 0.15 * h * (isLeading ? 1 : -0.82))
    // setY changes forward itself, so the ankle has to be worked out before this call.
    return body.leg(ankle, forward.setY(isLeading ? 0.35 : 0.72), {
      ground: true,
      footPitch: isLeading ? 0.02 : 0.16,
    })
  })

/** Metres between the inner shoulders, and from there forward to the held hands. */
const BETWEEN = 0.25
const FORWARD = 0.13

export const sceneStroll = defineScenePreset({
  id: 'scene-stroll',
  label: '并肩散步',
  category: 'stroll',
  camera: { direction: [0.26, -0.04, 1], distanceScale: 0.93, targetOffset: [0, -0.12, 0.06] },
  compose({ hA, hB }) {
    const shoulderA = BODY_DIMENSIONS.shoulderX.A * hA
    const shoulderB = BODY_DIMENSIONS.shoulderX.B * hB
    // With shoulder widths of 0.3 and 0.2 the span is 0.75 and the roots stand at -0.375 and
    // 0.375. The inner shoulders are then at -0.075 and 0.175, which leaves the gap of 0.25 with
    // its middle at 0.05.
    const span = shoulderA + shoulderB + BETWEEN
    const a = standingFrame('A', hA, -span / 2, 0, 0.09)
    const b = standingFrame('B', hB, span / 2, 0, -0.07)
    // The held hands hang midway between the inner shoulders.
    const between = (shoulderA - shoulderB) / 2
    // Both arms share one height, so the higher of the two results wins and neither hand is led
    // below its own.
    const handY = Math.max(...[hA, hB].map((h) => lowestHand(h, BETWEEN / 2, FORWARD)))
    return {
      placement: perPerson(a.placement(), b.placement()),
      legTargets: perPerson(walkingLegs(a), walkingLegs(b)),
      body: perPerson({ torsoPitch: 0.045, torsoRoll: -0.07 }, { torsoPitch: 0.035, torsoRoll: 0.055 }),
      head: perPerson({ yaw: 0.22, pitch: 0.1 }, { yaw: -0.18, pitch: 0.14 }),
      armTargets: [
        armToPoint('A', 'left', [between + 0.016, handY, FORWARD], [0.32, -1, -0.28]),
        armToPoint('B', 'right', [between + 0.018, handY + 0.004, FORWARD + 0.016], [-0.32, -1, -0.22]),
        armToTorso('A', 'right', 'A', [-0.08, -0.065, 0.11], [-0.36, -1, 0.22]),
        armToTorso('B', 'left', 'B', [0.08, -0.075, -0.09], [0.36, -1, -0.22]),
      ],
    }
  },
})
