import type { StageOptions, StageSettings } from './create-stage'
import type { PoseStageApi } from './pose-stage-api'
import { createPosing } from './posing/create-posing'
import { runStage } from './run-stage'

/** Builds the couple's stage inside an element of the composer's page. */
export function createPoseStage(
  root: HTMLElement,
  settings?: StageSettings,
  options?: StageOptions,
): PoseStageApi {
  const { stage, api } = runStage(root, settings, options)
  const { posing, api: posingCalls } = createPosing(stage)
  stage.posing = posing
  return { ...api, ...posingCalls }
}
