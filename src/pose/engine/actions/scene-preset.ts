/*
 * Turns a short scene description into a full action definition by laying it over common defaults.
 * The camera is taken out and merged field by field, so a preset may give only a direction. Other
 * fields replace their default whole: own supports must therefore list both people again.
 */
import type { ActionDefinition, ActionFields } from './action-types'
import { defineAction } from './define-action'

type ScenePreset = Pick<
  ActionFields,
  'id' | 'label' | 'category' | 'scene' | 'supports' | 'eyeView' | 'handProps'
> &
  Required<Pick<ActionFields, 'compose'>> & { camera?: Partial<NonNullable<ActionFields['camera']>> }

/** A staged moment: two people in a scene, placed exactly as its composition says for their heights. */
export const defineScenePreset = ({ camera, ...preset }: ScenePreset): ActionDefinition =>
  defineAction({
    solver: 'scenario',
    camera: { frame: 'people', direction: [0.18, 0.18, 1], distanceScale: 1, ...camera },
    manualOverlap: true,
    collision: { body: 'measure', clearance: 0 },
    supports: [
      { person: 'A', kind: 'floor' },
      { person: 'B', kind: 'floor' },
    ],
    handProps: { A: { left: null, right: null }, B: { left: null, right: null } },
    ...preset,
  })
