/*
 * Stands two people upright, 0.6 apart at the same depth, with height marks, so that only their
 * heights differ.
 */
import { perPerson, placementAt } from '../pose-records'
import { defineScenePreset } from '../scene-preset'

export const sceneHeightCompare = defineScenePreset({
  id: 'scene-height-compare',
  label: '并排比身高',
  category: 'heightCompare',
  camera: { direction: [0, 0.06, 1] },
  compose: () => ({
    placement: perPerson(placementAt('A', -0.3, 0), placementAt('B', 0.3, 0)),
    accessories: [{ type: 'heightMarks' }],
  }),
})
