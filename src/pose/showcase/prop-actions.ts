import type { ActionDefinition, ActionFields } from '@/pose/engine/actions/action-types'
import { defineAction } from '@/pose/engine/actions/define-action'
import { armToTorso } from '@/pose/engine/actions/pose-records'
import { HAND_PROP_LABELS } from '@/pose/engine/props/hand-prop-options'
import { PROP_IDS } from '@/pose/engine/props/prop-ids'

const show = (id: string, fields: Partial<ActionFields>): ActionDefinition =>
  defineAction({
    id,
    label: id,
    category: 'props',
    solver: 'scenario',
    stance: { primarySide: 'left' },
    ...fields,
  })

/**
 * What hands hold, and the accessories that no action of the catalogue uses. The parasol is missing: it opens
 * only where somebody chose it, over the heads that it is fitted to.
 */
export const PROP_ACTIONS: readonly ActionDefinition[] = [
  ...PROP_IDS.filter((id) => id !== 'parasol').map((id) =>
    show(id, {
      label: HAND_PROP_LABELS[id] ?? id,
      handProps: { A: { right: id }, B: { left: id } },
      armTargets: [
        armToTorso('A', 'right', 'A', [-0.15, 0.06, 0.14]),
        armToTorso('B', 'left', 'B', [0.15, 0.06, 0.14]),
      ],
    }),
  ),
  show('voiceArrow', { accessories: [{ type: 'voiceArrow', speaker: 'A' }] }),
  show('weddingJacket', { accessories: [{ type: 'weddingJacket' }] }),
  show('blanket', {
    scene: 'bedroom',
    placement: {
      A: { x: -0.3, y: 0.64, z: 0.7, pitch: -Math.PI / 2 },
      B: { x: 0.3, y: 0.64, z: 0.7, pitch: -Math.PI / 2 },
    },
    accessories: [{ type: 'blanket', person: 'B' }],
    camera: { direction: [0.62, 1.05, 0.9] },
  }),
]
