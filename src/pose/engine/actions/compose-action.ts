import type { ActionDefinition, People } from './action-types'

/** The action as these two people do it; heights in metres. */
export function composeAction(definition: ActionDefinition, hA: number, hB: number): ActionDefinition {
  if (!definition.compose) return definition
  const parts = definition.compose({ hA, hB }) ?? {}
  return {
    ...definition,
    ...parts,
    placement: mergePeople(definition.placement, parts.placement),
    body: mergePeople(definition.body, parts.body),
    head: mergePeople(definition.head, parts.head),
    handProps: mergePeople(definition.handProps, parts.handProps),
    legTargets: parts.legTargets ?? definition.legTargets,
    armTargets: parts.armTargets ?? definition.armTargets,
    armElbowTargets: parts.armElbowTargets ?? definition.armElbowTargets,
    accessories: parts.accessories ?? definition.accessories,
    lookAt: parts.lookAt ?? definition.lookAt,
    camera: parts.camera ?? definition.camera,
  }
}

/** Field by field. Who has no entry gets none: an empty placement would turn them to the front. */
function mergePeople<T extends object>(base: People<T>, parts: People<T> = {}): People<T> {
  const a = (base.A ?? parts.A) && { A: { ...base.A, ...parts.A } as T }
  const b = (base.B ?? parts.B) && { B: { ...base.B, ...parts.B } as T }
  return { ...a, ...b }
}
