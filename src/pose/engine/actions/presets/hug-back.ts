import { BODY_DIMENSIONS } from '../body-frame'
import { armToPoint, perPerson, standingFrame } from '../pose-records'
import { defineScenePreset } from '../scene-preset'

/** Before the chest of who is held. */
const FRONT_Z = 0.075

export const sceneHugBack = defineScenePreset({
  id: 'scene-hug-back',
  label: '背后拥抱',
  category: 'hug',
  camera: { direction: [0.62, 0.2, 1] },
  compose({ hA, hB }) {
    const behind = BODY_DIMENSIONS.torsoHalfDepth * (hA + hB) + 0.032
    const a = standingFrame('A', hA, 0, 0.08)
    // Of two who are about equally tall, B looks over A's shoulder instead of into the head.
    const rise = BODY_DIMENSIONS.headCenter * (hB - hA)
    const besideHead = Math.sqrt(Math.max(0, (0.0937 * (hA + hB)) ** 2 - rise ** 2 - (behind + 0.02) ** 2))
    const b = standingFrame('B', hB, Math.max(0.12, besideHead - 0.03 * hB), 0.08 - behind)
    return {
      placement: perPerson(a.placement(), b.placement()),
      body: perPerson({ torsoPitch: 0, torsoRoll: 0 }, { torsoPitch: 0, torsoRoll: -0.1 }),
      head: perPerson({ yaw: 0, pitch: 0.22 }, { yaw: 0, pitch: 0 }),
      armTargets: [
        // One arm around the waist, the other hand at the side.
        armToPoint('B', 'left', a.world(0.05, 0.62, FRONT_Z), [1, 0, 0.4]),
        armToPoint('B', 'right', a.world(-0.118, 0.62, 0.02), [-1, 0, -0.4]),
        // A's hands rest on B's.
        armToPoint('A', 'left', a.world(0.075, 0.66, FRONT_Z + 0.03), [1, -0.6, 0]),
        armToPoint('A', 'right', a.world(-0.06, 0.69, FRONT_Z + 0.03), [-1, -0.6, 0]),
      ],
    }
  },
})
