/*
 * Wires up the dock once: existing panels are moved into their sheets, the people cards are named,
 * and the grab handle, shutter, shot preview and tabs get their listeners. From then on taps run
 * through toggleSheet, openSheet and setDockCollapsed, which hold the state.
 */
import { type Composer, SHEET_NAMES } from '../composer'
import { onBackdrop, onTap, setText } from '../elements'
import { setUpPropsSheet } from '../hands/props-sheet'
import { nameCards, setUpPeopleSheet } from '../people/people-sheet'
import { setUpPoseSheet } from '../poses/pose-sheet'
import { setShotPreview } from '../shot/last-shot'
import { takeShot } from '../shot/take-shot'
import { setEditMode } from '../view/edit-mode'
import { bindDockGrab } from './dock-grab'
import { openSheet, setDockCollapsed, toggleSheet } from './panels'

/** What lies over the stage, so that a tap there isn't one on the couple. */
const OVER_STAGE =
  '.controls, .camera-dock, .shot-preview, .stage-header, .free-tray, .hand-prop-popover, .photo-history, .photo-confirm, .photo-loading'

/**
 * Appending an element that is already in the page moves it, so its listeners and contents come
 * along. If the sheet is missing, the part stays where it was.
 */
function moveInto({ find }: Composer, sheet: string, part: string): void {
  const element = find(part)
  if (element) find(sheet)?.append(element)
}

function setUpSheets(composer: Composer): void {
  const { find, showToast, state } = composer
  setUpPeopleSheet(composer)
  moveInto(composer, '#sheet-labels', '.label-toggles')
  const title = find('.label-toggles-title')
  if (title) title.hidden = true
  setText(title, '')
  moveInto(composer, '#sheet-camera', '#camera-panel')
  setUpPropsSheet(composer)
  // Edit mode comes on before the sheet closes, and is left alone if it is already on.
  setUpPoseSheet(composer, () => {
    if (!state.editMode) setEditMode(composer, true)
    openSheet(composer, null)
    showToast('可以开始摆姿势了')
  })
}

function bindShot(composer: Composer): void {
  const { find } = composer
  const closePreview = () => setShotPreview(composer, false)
  onTap(find('#shutter-button'), () => takeShot(composer))
  onTap(find('#shot-preview-close'), closePreview)
  onBackdrop(find('#shot-preview'), closePreview)
  // photoFlow is looked up at the tap, since it is null when the composer is created.
  onTap(find('#shot-preview-save'), () => composer.photoFlow?.handleCouplePhoto())
}

/** Moves the panels into sheets over the camera's buttons. */
export function setUpDock(composer: Composer, hasHostColors: boolean): void {
  setUpSheets(composer)
  nameCards(composer, hasHostColors)
  bindDockGrab(composer)
  bindShot(composer)
  for (const tab of composer.findAll('.camera-tab')) {
    // Narrows the tab's text to a known sheet name. A tab with an unknown name still expands the
    // dock but opens nothing.
    const sheet = SHEET_NAMES.find((name) => name === tab.dataset.sheet)
    onTap(tab, () => {
      if (composer.isCollapsed) setDockCollapsed(composer, false)
      if (sheet) toggleSheet(composer, sheet)
    })
  }
  composer.find('#stage')?.addEventListener(
    'pointerdown',
    ({ target }) => {
      // Listens in the capture phase, ahead of handlers on elements inside the stage. Without the
      // OVER_STAGE check, pressing the open sheet's tab would close it here, and the click that
      // follows would toggle it open again.
      if (composer.sheet && !(target as Element).closest(OVER_STAGE)) openSheet(composer, null)
    },
    true,
  )
}
