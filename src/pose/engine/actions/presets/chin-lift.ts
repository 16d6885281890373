import { armToHead, armToTorso, FACING, lookAtPartnerFace, perPerson, placementAt } from '../pose-records'
import { defineScenePreset } from '../scene-preset'

export const sceneChinLift = defineScenePreset({
  id: 'scene-chin-lift',
  label: '抬下巴',
  category: 'chinLift',
  camera: { direction: [0.4, 0.12, 1], distanceScale: 0.95 },
  compose: () => ({
    placement: perPerson(placementAt('A', -0.2, 0, FACING.right), placementAt('B', 0.2, 0.02, FACING.left)),
    body: perPerson({ torsoPitch: -0.02 }, { torsoPitch: 0.18 }),
    head: { B: { pitch: 0.12 } },
    armTargets: [
      armToHead('B', 'right', 'A', [0, 0.02, 0.085]),
      armToTorso('A', 'left', 'A', [0.035, 0.1, 0.09]),
      armToTorso('A', 'right', 'A', [-0.035, 0.08, 0.09]),
    ],
    lookAt: perPerson(lookAtPartnerFace(0.42), lookAtPartnerFace(0.95)),
  }),
})
