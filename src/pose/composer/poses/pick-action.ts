/*
 * Puts the couple into a pose and brings view, panels and hints in line with it. The app is asked
 * first, and the rest runs only if it accepts; a refusal shows a toast and returns false.
 * autoSelfie carries over from one pick to the next whether the last pose had an eye view.
 */
import { findAction } from '@/pose/engine/actions/pose-actions'
import type { Composer } from '../composer'
import { openSheet, setPanel } from '../dock/panels'
import { refreshPropPanel } from '../hands/prop-panel'
import { setEditMode } from '../view/edit-mode'
import { setComposerView, updateStageHint } from '../view/switch-view'
import { syncActionStatus } from './action-status'

/** Lets the couple do it. What doesn't fit their heights changes nothing. */
export function pickAction(composer: Composer, id: string): boolean {
  const { app, state, showToast } = composer
  const action = findAction(id)
  if (!app.setPosePreset(id)) {
    showToast('这个姿势现在放不下')
    return false
  }
  if (action?.category === 'free') {
    setPanel(composer, 'action', false)
    if (!state.editMode) setEditMode(composer, true)
  }
  const hasEyes = Boolean(action?.eyeView)
  if (hasEyes) setComposerView(composer, 'selfie')
  // Who chose the selfie view by hand keeps it.
  else if (state.view === 'selfie' && composer.autoSelfie) setComposerView(composer, 'orbit')
  // Set only after the branch above, which still needs the value left by the previous pick.
  composer.autoSelfie = hasEyes
  syncActionStatus(composer)
  refreshPropPanel(composer)
  updateStageHint(composer)
  openSheet(composer, null)
  return true
}
