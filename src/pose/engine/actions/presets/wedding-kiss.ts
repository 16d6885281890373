/*
 * Composes a wedding kiss by taking placement, body, head and gaze from weddingStance and adding
 * arms, bouquet and clothing. Who bends and who stands on tiptoe depends on the heights, while the
 * dress and the bouquet stay with A whatever they are.
 */
import { armToTorso } from '../pose-records'
import { defineScenePreset } from '../scene-preset'
import { weddingStance } from '../wedding-stance'

export const sceneWeddingKiss = defineScenePreset({
  id: 'scene-wedding-kiss',
  label: '婚礼吻',
  category: 'weddingKiss',
  camera: { direction: [0, 0.2, 1], distanceScale: 1.05, targetLift: 0.1 },
  compose: ({ hA, hB }) => ({
    ...weddingStance(hA, hB),
    armTargets: [
      armToTorso('B', 'left', 'A', [-0.14, 0.1, 0.03], [0.45, -0.9, 0.1]),
      armToTorso('B', 'right', 'A', [0.14, 0.1, 0.03], [-0.45, -0.9, 0.1]),
      armToTorso('A', 'right', 'B', [0.13, 0.22, 0.06], [-0.4, 0.1, 0.7]),
      armToTorso('A', 'left', 'A', [0.04, 0.02, 0.14], [0.85, -0.35, 0.2]),
    ],
    handProps: { A: { left: 'weddingBouquet' } },
    accessories: [{ type: 'weddingDress', wearer: 'A' }, { type: 'weddingVeil' }],
  }),
})
