import { armToPoint, armToTorso, FACING, lookAtPartnerFace, perPerson, placementAt } from '../pose-records'
import { defineScenePreset } from '../scene-preset'

export const sceneKabedon = defineScenePreset({
  id: 'scene-kabedon',
  label: '壁咚',
  category: 'kabedon',
  scene: 'wall',
  camera: { direction: [1, 0.15, 0.18] },
  compose({ hA }) {
    // A's back is against the wall, however deep that back is.
    const z = -0.32 + (0.204 * hA) / 1.65
    return {
      placement: perPerson(placementAt('A', 0, z), placementAt('B', 0.13, z + 0.34, FACING.back)),
      body: perPerson({ torsoPitch: -0.03 }, { torsoPitch: 0.26 }),
      head: perPerson({ pitch: -0.2 }, { pitch: 0.58, yaw: 0.08 }),
      armTargets: [
        // The palm on the wall, beside A's head.
        armToPoint('B', 'right', [0.0937 * hA + 0.13, 1.055 * hA, -0.23]),
        armToTorso('A', 'left', 'A', [0.035, 0.12, 0.085]),
        armToTorso('A', 'right', 'A', [-0.035, 0.1, 0.085]),
      ],
      lookAt: perPerson(null, lookAtPartnerFace(1)),
    }
  },
})
