import type { ActionDefinition } from '../action-types'
import { defineAction } from '../define-action'
import { KISS_CAMERA } from '../../official/kiss-camera'

/** The kiss's solver poses the two; it finds the variant by the action's id. */
export const makeOfficialKissAction = ({ id, label }: { id: string; label: string }): ActionDefinition =>
  defineAction({
    id,
    label,
    category: 'kissOfficial',
    solver: 'kiss',
    handProps: { A: { left: null, right: null }, B: { left: null, right: null } },
    supports: [
      { person: 'A', kind: 'floor' },
      { person: 'B', kind: 'floor' },
    ],
    camera: KISS_CAMERA,
    manualOverlap: true,
    collision: { body: 'measure', clearance: 0 },
  })
