/*
 * Defines two proposals that share A's hands before the mouth. In one B stands, bows and holds out
 * a hand; in the other B kneels with a ring. Standing needs only a placement, but kneeling goes
 * through a frame pinned at the hip, from which the two feet are derived.
 */
import { BODY_DIMENSIONS, BodyFrame, HIP_POINT } from '../body-frame'
import { vec3 } from '../points'
import { armToPoint, armToTorso, FACING, lookAtPartnerFace, perPerson, placementAt } from '../pose-records'
import { defineScenePreset } from '../scene-preset'

/**
 * Both presets spread these same records, so a change here moves A's hands in both. The points
 * belong to A's torso and need no height.
 */
const HANDS_BEFORE_MOUTH = [
  armToTorso('A', 'left', 'A', [0.035, 0.31, 0.1]),
  armToTorso('A', 'right', 'A', [-0.035, 0.3, 0.1]),
]

export const sceneProposeHand = defineScenePreset({
  id: 'scene-propose-hand',
  label: '鞠躬伸手',
  category: 'propose',
  camera: { direction: [0.15, 0.2, 1] },
  // The hand's height follows B alone: 0.62 * 1.8 is 1.116. B has no gaze target, so the head
  // keeps its own pitch.
  compose: ({ hB }) => ({
    placement: perPerson(placementAt('A', -0.5, 0, FACING.right), placementAt('B', 0.45, 0, FACING.left)),
    body: perPerson({ torsoPitch: -0.04 }, { torsoPitch: 0.72 }),
    head: { B: { pitch: -0.45 } },
    armTargets: [armToPoint('B', 'left', [-0.12, 0.62 * hB, 0.06]), ...HANDS_BEFORE_MOUTH],
    lookAt: perPerson(lookAtPartnerFace(0.8), null),
  }),
})

export const sceneProposeRing = defineScenePreset({
  id: 'scene-propose-ring',
  label: '单膝跪地',
  category: 'propose',
  camera: { direction: [0.25, 0.2, 1] },
  compose({ hB }) {
    const { ankle, thigh, shin } = BODY_DIMENSIONS
    // The low hip makes the kneel: 0.522 for hB = 1.8. It must be pinned before the hip joints are
    // read.
    const b = new BodyFrame('B', hB, { yaw: FACING.left }).pin(HIP_POINT, vec3(0.38, 0.29 * hB))
    const left = b.hipJoint('left')
    const right = b.hipJoint('right')
    // B faces -x, so the front foot goes almost a thigh's length that way, which leaves the shin
    // nearly upright.
    const frontFoot = vec3(left.x - 0.98 * thigh * hB, ankle * hB, left.z)
    // The back foot goes the other way by most of a shin, with the knee bending forwards and down.
    const backFoot = vec3(right.x + 0.92 * shin * hB, 0.06 * hB, right.z)
    return {
      placement: perPerson(placementAt('A', -0.42, 0, FACING.right), b.placement()),
      legTargets: {
        B: { left: b.leg(frontFoot, vec3(-1, 1)), right: b.leg(backFoot, vec3(-1, -1)) },
      },
      body: perPerson({ torsoPitch: -0.04 }, { torsoPitch: 0.05 }),
      armTargets: [armToPoint('B', 'right', [0.05, 0.5504 * hB, -0.02]), ...HANDS_BEFORE_MOUTH],
      handProps: { B: { right: 'ring' } },
      lookAt: perPerson(lookAtPartnerFace(0.8), lookAtPartnerFace(0.95)),
    }
  },
})
