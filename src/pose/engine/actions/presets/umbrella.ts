import { armToTorso, lookAtPartnerFace, perPerson, placementAt } from '../pose-records'
import { defineScenePreset } from '../scene-preset'

export const sceneUmbrella = defineScenePreset({
  id: 'scene-umbrella',
  label: '共撑一把伞',
  category: 'umbrella',
  scene: 'rain',
  camera: { direction: [0.25, 0.2, 1], distanceScale: 1.02 },
  compose: () => ({
    placement: perPerson(placementAt('A', -0.18, 0.03, 0.12), placementAt('B', 0.19, -0.03, -0.08)),
    armTargets: [
      armToTorso('B', 'right', 'B', [0, 0.235, 0.16]),
      // Around the other's waist.
      armToTorso('A', 'left', 'B', [-0.05, 0, -0.075], [0.3, -0.5, -1]),
    ],
    handProps: { B: { right: 'umbrella' } },
    lookAt: perPerson(lookAtPartnerFace(0.35), lookAtPartnerFace(0.3)),
  }),
})
