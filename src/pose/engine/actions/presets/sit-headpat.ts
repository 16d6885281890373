/*
 * Composes a floor scene in which A hugs both knees while B sits alongside with folded legs and
 * puts the left hand on A's head. One helper per person pins the hips, derives the leg targets
 * from that frame and gives back hand targets measured from the same legs. compose runs both
 * helpers, then joins their results with fixed torso and head angles. Body lengths such as the
 * ankle distance scale with the person's height, but the x positions don't: the hips stay 0.21 +
 * 0.15 = 0.36 apart in x for any heights.
 */
import { BODY_DIMENSIONS, BodyFrame, HIP_POINT } from '../body-frame'
import { kneeOf } from '../knee'
import { forwardOf, leftwardOf, vec3 } from '../points'
import { armToHead, armToPoint, perPerson, perSide } from '../pose-records'
import { defineScenePreset } from '../scene-preset'

const { ankle: ANKLE, thigh: THIGH, shin: SHIN } = BODY_DIMENSIONS

/** Both knees drawn up, a hand on each shin. */
function huggedKnees(hA: number) {
  const yaw = -0.08
  const x = 0.21
  const body = new BodyFrame('A', hA, { yaw }).pin(HIP_POINT, vec3(x, 0.068 * hA))
  const forward = forwardOf(yaw)
  const leftward = leftwardOf(yaw)
  const sides = perSide((sign, side) => {
    const ankle = vec3(x, ANKLE * hA)
      .addScaledVector(forward, 0.22 * hA)
      .addScaledVector(leftward, 0.055 * sign * hA)
    const bend = vec3(0, 1)
      .addScaledVector(forward, 0.2)
      .addScaledVector(leftward, 0.18 * sign)
    // The same hip, ankle and bend must go to kneeOf and to body.leg, or the hand would rest on a
    // shin that isn't where the drawn leg has it.
    const { shinPoint } = kneeOf(body.hipJoint(side), ankle, THIGH * hA, SHIN * hA, bend, 0.62)
    return { leg: body.leg(ankle, bend), hand: shinPoint.addScaledVector(forward, 0.024 * hA) }
  })
  return {
    body,
    legs: { left: sides.left.leg, right: sides.right.leg },
    hands: { left: sides.left.hand, right: sides.right.hand },
  }
}

/** Both legs folded to the right, the right hand on the upper knee. */
function foldedLegs(hB: number) {
  const yaw = 0.1
  const x = -0.15
  const body = new BodyFrame('B', hB, { yaw }).pin(HIP_POINT, vec3(x, 0.068 * hB))
  const forward = forwardOf(yaw)
  const leftward = leftwardOf(yaw)
  const ankleAt = (y: number, sideways: number) =>
    vec3(x, y)
      .addScaledVector(forward, 0.26 * hB)
      .addScaledVector(leftward, sideways * hB)
  const right = ankleAt(ANKLE * hB, -0.13)
  // The left ankle crosses beyond the right one, 0.03 of the height further to the right, and is
  // 0.008 higher so that the two don't share one level.
  const left = ankleAt(ANKLE * hB + 0.008, -0.16)
  const rightBend = vec3(0, 1).addScaledVector(forward, 0.25).addScaledVector(leftward, -0.2)
  const { knee } = kneeOf(body.hipJoint('right'), right, THIGH * hB, SHIN * hB, rightBend, 0)
  return {
    body,
    legs: {
      left: body.leg(left, vec3(0.62, -0.05, 0.6)),
      right: body.leg(right, rightBend),
    },
    hand: knee.add(vec3(0, 0.038 * hB)).addScaledVector(forward, 0.02 * hB),
  }
}

export const sceneSitHeadpat = defineScenePreset({
  id: 'scene-sit-headpat',
  label: '摸摸头',
  category: 'sitting',
  camera: { direction: [0.05, 0.38, 1], distanceScale: 0.92, targetLift: 0 },
  compose({ hA, hB }) {
    const a = huggedKnees(hA)
    const b = foldedLegs(hB)
    return {
      placement: perPerson(a.body.placement(), b.body.placement()),
      legTargets: perPerson(a.legs, b.legs),
      body: perPerson({ torsoPitch: 0.2, torsoRoll: -0.04 }, { torsoPitch: -0.04, torsoRoll: 0.1 }),
      head: perPerson({ yaw: -0.22, pitch: 0.3, roll: 0.08 }, { yaw: 0.32, pitch: 0.1, roll: -0.08 }),
      armTargets: [
        armToPoint('A', 'left', a.hands.left, [0.5, -0.7, 0.35]),
        armToPoint('A', 'right', a.hands.right, [-0.5, -0.7, 0.35]),
        armToPoint('B', 'right', b.hand, [-0.55, -0.45, 0.4]),
        armToHead('B', 'left', 'A', [0, 0.236, 0.01], [0.45, 0.15, 0.7]),
      ],
    }
  },
})
