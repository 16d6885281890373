import { armToHead, armToTorso, FACING, lookAtPartnerFace, perPerson, placementAt } from '../pose-records'
import { defineScenePreset } from '../scene-preset'

export const sceneCheekCup = defineScenePreset({
  id: 'scene-cheek-cup',
  label: '双手捧脸',
  category: 'cheekCup',
  camera: { direction: [0.3, 0.15, 1], distanceScale: 0.95 },
  compose: () => ({
    placement: perPerson(placementAt('A', -0.23, 0, FACING.right), placementAt('B', 0.22, 0, FACING.left)),
    body: { B: { torsoPitch: 0.2 } },
    head: { B: { pitch: 0.12 } },
    armTargets: [
      armToHead('B', 'left', 'A', [-0.12, 0.078, 0.046], [0.5, -1, 0.3]),
      armToHead('B', 'right', 'A', [0.12, 0.078, 0.046], [-0.5, -1, 0.3]),
      armToTorso('A', 'left', 'B', [-0.1, -0.03, 0.048]),
      armToTorso('A', 'right', 'B', [0.1, -0.03, 0.048]),
    ],
    lookAt: perPerson(lookAtPartnerFace(0.4), lookAtPartnerFace(0.95)),
  }),
})
