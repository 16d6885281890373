/*
 * Offers one scene twice, once through A's eyes and once through B's. The two stand 1.04 apart,
 * turned towards each other, and the presets share `camera` and `compose`, so only the id, label
 * and `eyeView` differ.
 */
import type { ActionParts } from '../action-types'
import { FACING, lookAtPartnerFace, perPerson, placementAt } from '../pose-records'
import { defineScenePreset } from '../scene-preset'

const camera = { direction: [0.05, 0.12, 1] } as const

/**
 * Takes no heights: the fixed distance suits any pair, and the gaze finds the partner's face.
 */
const compose = (): ActionParts => ({
  placement: perPerson(placementAt('A', -0.52, 0, FACING.right), placementAt('B', 0.52, 0, FACING.left)),
  lookAt: perPerson(lookAtPartnerFace(0.85), lookAtPartnerFace(0.85)),
})

export const sceneEyeLevelA = defineScenePreset({
  id: 'scene-eye-level-a',
  label: 'Ruvi的视角',
  category: 'eyeLevel',
  camera,
  eyeView: 'A',
  compose,
})

export const sceneEyeLevelB = defineScenePreset({
  id: 'scene-eye-level-b',
  label: 'Halden的视角',
  category: 'eyeLevel',
  camera,
  eyeView: 'B',
  compose,
})
