/*
 * Turns a few fields into a full, checked and frozen action, and checks a catalogue of such
 * actions. `defineAction` spreads the fields over the defaults, validates the result and only then
 * copies the arm targets and freezes, so a fault throws before anything is frozen.
 */
import type { ActionDefinition, ActionFields } from './action-types'
import type { ArmTarget } from '../layout/arm-target'
import { assertAction } from './checks'
import { validateActionDefinition } from './validate-action'

/** Fills in what the fields leave out, checks the whole and freezes it. */
export function defineAction(fields: ActionFields): ActionDefinition {
  // The spread is shallow and comes last: a `body` with A alone replaces the default for both, and
  // a field set to undefined removes its default.
  const action = validateActionDefinition({
    version: 2,
    scene: 'studio',
    roles: { primary: 'A', secondary: 'B' },
    stance: {},
    placement: {},
    body: { A: {}, B: {} },
    head: { A: {}, B: {} },
    armTargets: [],
    armElbowTargets: [],
    legTargets: {},
    handProps: {},
    accessories: [],
    lookAt: null,
    camera: null,
    collision: { body: 'resolve', clearance: 0.01 },
    manualOverlap: false,
    lookAtPhone: false,
    armReachScale: {},
    safety: { requireClear: false, tryHandAlternatives: false, yawOffsets: [0], contactDepthOffsets: [0] },
    handContact: null,
    supports: [],
    ...fields,
  })
  return deepFreeze({ ...action, armTargets: action.armTargets.map(copyTarget) })
}

/** Freezing must not reach a point that somebody else still uses. */
function copyTarget(target: ArmTarget): ArmTarget {
  if (target.kind !== 'scene') return { ...target, point: [...target.point] }
  return target.offset ? { ...target, offset: [...target.offset] } : { ...target }
}

/** A catalogue: every entry sound, every id there once. */
export function defineActionList(actions: readonly ActionDefinition[]): readonly ActionDefinition[] {
  const seen = new Set<string>()
  for (const action of actions) {
    const { id } = validateActionDefinition(action)
    assertAction(!seen.has(id), `duplicate action id ${id}`)
    seen.add(id)
  }
  // Copies the list, so the caller's own array stays unfrozen.
  return Object.freeze([...actions])
}

function deepFreeze<T>(value: T): T {
  // A frozen value is passed over with all it holds, and functions such as `compose` are left
  // alone. Children are frozen before their parent, so a value that contains itself would recurse
  // without end.
  if (typeof value !== 'object' || value === null || Object.isFrozen(value)) return value
  Object.values(value).forEach(deepFreeze)
  return Object.freeze(value)
}
