/*
 * Brings the pose and the camera back to their starting state, from four buttons. The figures go
 * back through `app.resetEditor`, the camera through `app.resetOrbitCamera`, which is called once
 * the view has been switched to orbit. `showReset` then brings the status, the prop panel, the
 * trays and the hint up to date, so it has to run after the app has changed.
 */
import type { OrbitReset } from '@/pose/stage/pose-stage-api'
import type { Composer } from '../composer'
import { setPanel } from '../dock/panels'
import { onTap } from '../elements'
import { closePopover } from '../hands/hand-popover-state'
import { refreshPropPanel } from '../hands/prop-panel'
import { syncActionStatus } from '../poses/action-status'
import { setEditMode } from './edit-mode'
import { refreshTrays, resetFreeMode } from './free-tray'
import { setComposerView, updateStageHint } from './switch-view'

function showReset(composer: Composer): void {
  syncActionStatus(composer)
  refreshPropPanel(composer)
  refreshTrays(composer)
  updateStageHint(composer)
}

/** In edit mode: the couple as it stood before it was posed by hand. */
export function resetEditor(composer: Composer): void {
  const { app, showToast } = composer
  // Free mode takes its own path and returns here, so neither `app.resetEditor` nor the toast
  // below is reached.
  if (app.isFreeMode()) {
    resetFreeMode(composer)
    refreshTrays(composer)
    syncActionStatus(composer)
    return
  }
  app.resetEditor()
  closePopover(composer)
  showReset(composer)
  showToast('已恢复默认姿势')
}

function showOrbit(composer: Composer): void {
  if (composer.state.view !== 'orbit') setComposerView(composer, 'orbit', { animate: false })
}

/** Camera and pose together. */
export function resetAll(composer: Composer): void {
  const { app, state, showToast } = composer
  const hasAction = () => {
    const { actionId, posePresetId } = app.getState()
    return Boolean(actionId ?? posePresetId)
  }
  // Asked before the resets and again after them, because they may change the action: the camera
  // goes to 'action' if either answer is yes, else to 'reset'.
  const hadAction = hasAction()
  if (state.editMode) setEditMode(composer, false)
  if (app.isFreeMode()) app.resetFreeMode()
  app.resetEditor()
  closePopover(composer)
  showOrbit(composer)
  app.resetOrbitCamera(hadAction || hasAction() ? 'action' : 'reset')
  showReset(composer)
  showToast('已重置镜头和姿势')
}

function resetCamera(composer: Composer, mode: OrbitReset, text: string): void {
  showOrbit(composer)
  composer.app.resetOrbitCamera(mode)
  setPanel(composer, 'camera', false)
  composer.showToast(text)
}

export function bindResetButtons(composer: Composer): void {
  const { find, state } = composer
  // Outside edit mode a tap here does nothing.
  onTap(find('#reset-button'), () => state.editMode && resetEditor(composer))
  onTap(find('#dezaz-reset-button'), () => resetAll(composer))
  onTap(find('#center-camera-button'), () => resetCamera(composer, 'fit', '人物已居中'))
  onTap(find('#default-camera-button'), () => resetCamera(composer, 'reset', '已恢复默认镜头'))
}
