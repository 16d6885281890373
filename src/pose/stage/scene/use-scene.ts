/*
 * Replaces the set in the scene, disposing of the old one first, and hands its anchors to the rig
 * without solving the pose again.
 */
import { buildSceneEnvironment, disposeSceneEnvironment } from '../../engine/scenes/build-scene'
import { nightAmount } from '../night/night-look'
import { lightSceneLamps } from '../night/scene-lamps'
import type { Stage } from '../stage'

/** Builds another set around the couple. */
export function useScene(stage: Stage, id: string): void {
  if (stage.environment?.id === id) return
  disposeSceneEnvironment(stage.environment)
  const environment = buildSceneEnvironment(id)
  stage.environment = environment
  stage.scene.add(environment.group)
  // Brings the new set's world matrices up to date now instead of at the next render.
  environment.group.updateMatrixWorld(true)
  stage.pose.rig.sceneAnchors = environment.anchors
  lightSceneLamps(environment, nightAmount(stage))
  stage.shadowsDirty = true
}
