/*
 * Puts two people close together before a lens, each with one hand by their own face and one
 * behind the other. The arm targets are tied to torsos, so the hands follow the bodies without any
 * use of the heights.
 */
import { armToTorso, lookAtPoint, perPerson, placementAt } from '../pose-records'
import { defineScenePreset } from '../scene-preset'

/**
 * One fixed point for both gazes, so they meet there instead of running parallel.
 */
const LENS = lookAtPoint([0, 1.55, 1], 0.85)

export const scenePhotoBooth = defineScenePreset({
  id: 'scene-photo-booth',
  label: '大头贴',
  category: 'photoBooth',
  scene: 'booth',
  camera: { direction: [0.06, 0.16, 1], distanceScale: 1.14 },
  compose: () => ({
    placement: perPerson(placementAt('A', -0.2, 0.05), placementAt('B', 0.21, 0)),
    body: { B: { torsoRoll: 0.03 } },
    armTargets: [
      // The outer hands beside the faces, the inner ones around each other.
      armToTorso('A', 'right', 'A', [-0.13, 0.31, 0.1]),
      armToTorso('B', 'left', 'B', [0.13, 0.31, 0.1]),
      armToTorso('B', 'right', 'A', [0.075, 0.2, -0.092], [0, -0.3, -1]),
      armToTorso('A', 'left', 'B', [-0.07, -0.05, -0.08], [0.3, -0.6, -1]),
    ],
    lookAt: perPerson(LENS, LENS),
  }),
})
