/*
 * Switches editing on and off and wires the edit and view buttons. `setEditMode` is the one path
 * for the change: it sets the flag first, because the helpers it calls read it, then updates the
 * app, the buttons, the panels and the trays. Editing is meant for the orbit view or an eye view,
 * and both the function and the view buttons keep to that.
 */
import type { Composer } from '../composer'
import { closePanels } from '../dock/panels'
import { onTap, setActive, setText } from '../elements'
import { closePopover } from '../hands/hand-popover-state'
import { syncActionStatus } from '../poses/action-status'
import { refreshTrays } from './free-tray'
import { findEyeView, setComposerView, updateStageHint } from './switch-view'

export function setEditMode(composer: Composer, isOn: boolean): void {
  const { app, state, find, isDock } = composer
  state.editMode = isOn
  app.setEditMode(isOn)
  for (const part of ['#stage', '.controls']) find(part)?.classList.toggle('editing', isOn)
  const button = find('#edit-button')
  setActive(button, isOn)
  setText(button, isOn ? '完成' : '编辑')
  find('#reset-button')?.toggleAttribute('disabled', !isOn)
  if (!isOn && !isDock) {
    closePanels(composer)
    closePopover(composer)
  }
  // Comes after the panels have closed, since the trays look at whether those are hidden.
  refreshTrays(composer)
  if (isOn && state.view !== 'orbit' && !findEyeView(composer)) setComposerView(composer, 'orbit')
  syncActionStatus(composer)
  updateStageHint(composer)
  setActive(find('#dezaz-edit-button'), isOn)
}

export function bindViewAndEditButtons(composer: Composer): void {
  const { find, findAll, state } = composer
  for (const id of ['#edit-button', '#dezaz-edit-button']) {
    onTap(find(id), () => setEditMode(composer, !state.editMode))
  }
  for (const button of findAll('.view-switch [data-view]')) {
    onTap(button, () => {
      const view = button.dataset.view === 'selfie' ? 'selfie' : 'orbit'
      // Editing ends before the switch to the selfie view; only an eye view lets the two go
      // together.
      if (view === 'selfie' && state.editMode && !findEyeView(composer)) setEditMode(composer, false)
      setComposerView(composer, view)
    })
  }
}
