/*
 * Switches between the orbit and the selfie view and words the hint that goes with it.
 * `setComposerView` writes `state.view` first, and the app, the stage's data attribute, the
 * buttons and the hint all follow from that one value.
 */
import { findAction } from '@/pose/engine/actions/pose-actions'
import type { StageView } from '@/pose/stage/pose-stage-api'
import type { PersonId } from '@/pose/engine/figures/person'
import type { Composer } from '../composer'
import { setActive, setText } from '../elements'

/** Through whose eyes the chosen action is seen. */
function eyesOfAction({ app }: Composer): PersonId | null {
  const { posePresetId } = app.getState()
  return (posePresetId && findAction(posePresetId)?.eyeView) || null
}

/**
 * An eye view in the app's state wins over the one the chosen action brings.
 */
export const findEyeView = (composer: Composer): PersonId | null =>
  composer.app.getState().eyeView ?? eyesOfAction(composer)

export function updateStageHint(composer: Composer): void {
  const { find, state, names } = composer
  const hint = find('#stage-hint')
  if (!hint) return
  const isSelfie = state.view === 'selfie'
  const viewer = isSelfie ? eyesOfAction(composer) : null
  hint.hidden = !isSelfie
  if (!isSelfie) setText(hint, '')
  else setText(hint, viewer ? `第一人称 · ${names[viewer]}的视角` : '手机镜头 · 1080 × 1920')
}

export function setComposerView(composer: Composer, view: StageView, { animate = true } = {}): void {
  const { app, state, find, findAll } = composer
  // Whatever isn't 'selfie' becomes 'orbit', so one of these two is stored.
  state.view = view === 'selfie' ? 'selfie' : 'orbit'
  app.setView(state.view, { animate })
  const stage = find('#stage')
  if (stage) stage.dataset.view = state.view
  for (const button of findAll('.view-switch [data-view]'))
    setActive(button, button.dataset.view === state.view)
  updateStageHint(composer)
}
