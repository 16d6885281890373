/*
 * Shows A in a shirt with both arms held out to the sides, while B stands further back and looks
 * on.
 */
import { armToTorso, lookAtPartnerFace, perPerson, placementAt } from '../pose-records'
import { defineScenePreset } from '../scene-preset'

export const sceneShirt = defineScenePreset({
  id: 'scene-shirt',
  label: '穿Ta的衣服',
  category: 'shirt',
  camera: { direction: [0.06, 0.12, 1] },
  // The arms mirror each other on A's own torso, so no heights are needed.
  compose: () => ({
    placement: perPerson(placementAt('A', -0.2, 0.1, 0.03), placementAt('B', 0.36, -0.22, -0.3)),
    armTargets: [
      armToTorso('A', 'left', 'A', [0.3, 0.04, 0.05]),
      armToTorso('A', 'right', 'A', [-0.3, 0.04, 0.05]),
    ],
    lookAt: perPerson(null, lookAtPartnerFace(0.7)),
    accessories: [{ type: 'shirt', wearer: 'A' }],
  }),
})
