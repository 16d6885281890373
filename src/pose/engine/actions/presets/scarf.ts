/*
 * Stands two people close together, an arm behind each other, with one scarf for both.
 */
import { armToTorso, lookAtPartnerFace, perPerson, placementAt } from '../pose-records'
import { defineScenePreset } from '../scene-preset'

export const sceneScarf = defineScenePreset({
  id: 'scene-scarf',
  label: '共用一条围巾',
  category: 'scarf',
  camera: { direction: [0.1, 0.12, 1], distanceScale: 0.92 },
  compose({ hA, hB }) {
    // For hA = 1.6 and hB = 1.8 this is 0.216 + 0.225 = 0.441, split evenly around the middle, so
    // larger people stand further apart.
    const apart = 0.135 * hA + 0.125 * hB
    return {
      placement: perPerson(
        placementAt('A', -apart / 2, 0.02, 0.1),
        placementAt('B', apart / 2, -0.02, -0.08),
      ),
      body: perPerson({ torsoRoll: -0.04 }, { torsoRoll: 0.04 }),
      armTargets: [
        armToTorso('A', 'left', 'B', [-0.06, -0.1, -0.085], [0.3, -0.6, -1]),
        armToTorso('B', 'right', 'A', [-0.06, 0.2, -0.08], [-0.3, 0.2, -1]),
      ],
      lookAt: perPerson(lookAtPartnerFace(0.3), lookAtPartnerFace(0.35)),
      accessories: [{ type: 'scarf' }],
    }
  },
})
