/*
 * Poses two people with their backs to the camera, reaching for a shelf.
 */
import { armToPoint, FACING, lookAtPoint, perPerson, placementAt } from '../pose-records'
import { defineScenePreset } from '../scene-preset'

export const sceneBookshelf = defineScenePreset({
  id: 'scene-bookshelf',
  label: '够不到的书',
  category: 'bookshelf',
  scene: 'bookshelf',
  camera: { direction: [0.42, 0.28, 1], distanceScale: 1.05 },
  // Heights are ignored, so hands and gazes aim at the same points for everybody. A's hands stay
  // at z = -0.47, short of the book at -0.6 that B's hand reaches.
  compose: () => ({
    placement: perPerson(
      placementAt('A', -0.32, -0.3, FACING.back),
      placementAt('B', 0.16, -0.2, FACING.back - 0.1),
    ),
    body: { B: { torsoPitch: 0.06 } },
    armTargets: [
      // A stretches for the top board in vain; B takes the book down.
      armToPoint('A', 'right', [-0.22, 2.05, -0.47]),
      armToPoint('A', 'left', [-0.47, 1.3, -0.47]),
      armToPoint('B', 'left', [0.04, 1.86, -0.6]),
    ],
    handProps: { B: { left: 'book' } },
    lookAt: perPerson(lookAtPoint([-0.2, 1.95, -0.6], 0.6), lookAtPoint([0.04, 1.9, -0.6], 0.75)),
  }),
})
