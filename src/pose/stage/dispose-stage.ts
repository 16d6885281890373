/*
 * Takes a stage apart in a fixed order, from what hangs in the scene down to the renderer and its
 * context, which go last.
 */
import type { Light } from 'three'
import { disposeObjectTree, freePageResources } from '../engine/figures/shared-resources'
import { disposeSceneEnvironment } from '../engine/scenes/build-scene'
import { disposeHighlights } from './highlights/highlights'
import { paintHeadMasks } from './highlights/head-masks'
import type { Stage } from './stage'

/** Gives back all that the stage holds of the graphics card, its drawing context too: phones have few. */
export function disposeStage(stage: Stage): void {
  const { scene, pose, renderer, controls, labels, floor, materials, phoneScreen, filmPass } = stage
  // Comes first so that the meshes have their own materials back before the tree is disposed.
  paintHeadMasks(stage, false)
  controls.dispose()
  disposeHighlights(stage)
  disposeSceneEnvironment(stage.environment)
  stage.environment = null
  floor.dispose()
  scene.traverse((node) => (node as Partial<Light>).dispose?.())
  disposeObjectTree(scene)
  // The pair leaves the scene only after the tree is disposed, or its meshes would be skipped.
  pose.pair.removeFromParent()
  for (const material of Object.values(materials)) material.dispose()
  for (const label of Object.values(labels)) label.dispose()
  phoneScreen.target.dispose()
  filmPass?.dispose()
  freePageResources()
  renderer.dispose()
  renderer.forceContextLoss()
}
