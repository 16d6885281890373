import type { Group, Mesh } from 'three'
import { keepForPage } from '../figures/shared-resources'
import { mergeStaticMeshes } from '../scenes/merge-static-meshes'

const models = new Map<string, Group>()

/** For what no pose changes: modelled once, joined into a few meshes, and then copied for each solve. */
export function modelOnce(key: string, build: () => Group): Group {
  const model = models.get(key) ?? finish(build())
  models.set(key, model)
  return model.clone()
}

function finish(model: Group): Group {
  mergeStaticMeshes(model)
  model.traverse((node) => {
    const { geometry, material } = node as Partial<Mesh>
    if (geometry) keepForPage(geometry)
    for (const one of [material ?? []].flat()) keepForPage(one)
  })
  return model
}
