import { BODY_DIMENSIONS } from '../body-frame'
import { armToPoint, perPerson, standingFrame } from '../pose-records'
import { defineScenePreset } from '../scene-preset'

/** Before the chest of who is held. */
const FRONT_Z = 0.068

export const sceneHugBack = defineScenePreset({
  id: 'scene-hug-back',
  label: '背后拥抱',
  category: 'hug',
  camera: { direction: [0.62, 0.2, 1] },
  compose({ hA, hB }) {
    const behind = BODY_DIMENSIONS.torsoHalfDepth * (hA + hB) + 0.032
    const a = standingFrame('A', hA, 0, 0.08)
    const b = standingFrame('B', hB, 0.12, 0.08 - behind)
    return {
      placement: perPerson(a.placement(), b.placement()),
      body: perPerson({ torsoPitch: 0, torsoRoll: 0 }, { torsoPitch: 0, torsoRoll: -0.1 }),
      head: perPerson({ yaw: 0, pitch: 0.22 }, { yaw: 0, pitch: 0 }),
      armTargets: [
        armToPoint('B', 'left', a.world(0.1, 0.62, FRONT_Z), [0.6, 0.05, 1.5]),
        armToPoint('B', 'right', a.world(-0.11, 0.68, FRONT_Z), [-0.6, 0.05, 1.5]),
        // A's hands rest on B's forearms.
        armToPoint('A', 'left', a.world(0.13, 0.64, FRONT_Z - 0.012), [0.45, -2, 0.6]),
        armToPoint('A', 'right', a.world(-0.13, 0.66, FRONT_Z - 0.012), [-0.45, -2, 0.6]),
      ],
    }
  },
})
