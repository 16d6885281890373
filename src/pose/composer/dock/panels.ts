/*
 * Keeps the three panels, the dock's sheets and the dock's collapsed state in step. A change can
 * start from a panel (setPanel), from a sheet (openSheet) or from the dock (setDockCollapsed), and
 * each of these calls the others as needed. The flags on the composer are written before those
 * calls, which is what ends the circle. Without a dock, only the panel half does anything.
 */
import { type Composer, type PanelName, SHEET_NAMES, type SheetName } from '../composer'
import { onTap, setActive, setLabel } from '../elements'
import { closePopover } from '../hands/hand-popover-state'
import { buildPropPanel, choosePropHand, selectHand } from '../hands/prop-panel'
import { syncPropHighlight } from '../hands/props-chrome'
import { selectPeoplePerson } from '../people/people-sheet'
import { showTags } from '../people/name-tags'
import { buildPoseLibrary, loadPoseThumbs } from '../poses/pose-library'
import { refreshTrays } from '../view/free-tray'
import { refreshLayout } from '../view/refresh-layout'

const SHEET_OF: Readonly<Record<PanelName, SheetName>> = { camera: 'camera', action: 'poses', prop: 'props' }
const PANEL_NAMES = Object.keys(SHEET_OF) as PanelName[]

/**
 * A missing element gives undefined, which isn't false, so its panel counts as closed.
 */
const isPanelOpen = ({ find }: Composer, panel: PanelName): boolean =>
  find(`#${panel}-panel`)?.hidden === false

function showPanel({ find }: Composer, panel: PanelName, isOpen: boolean): void {
  const element = find(`#${panel}-panel`)
  if (element) element.hidden = !isOpen
  setActive(find(`#${panel}-button`), isOpen, 'aria-expanded')
}

/** One panel at a time. Over the dock each has a sheet, which opens and closes with it. */
export function setPanel(composer: Composer, panel: PanelName, isOpen: boolean): void {
  // Opening goes through all the panels, closing touches just the one named. Opening 'action'
  // hides camera and prop and shows action; closing 'action' leaves the other two as they were.
  for (const other of PANEL_NAMES)
    if (isOpen || other === panel) showPanel(composer, other, isOpen && other === panel)
  if (isOpen && panel === 'prop') {
    closePopover(composer)
    buildPropPanel(composer)
  }
  if (isOpen && panel === 'action') {
    buildPoseLibrary(composer)
    if (composer.isDock) void loadPoseThumbs(composer)
  }
  refreshTrays(composer)
  // While switchPanels runs, the sheet has already been chosen, and going on from here would call
  // openSheet again from inside itself.
  if (!composer.isDock || composer.isSwitchingSheet) return
  if (isOpen) openSheet(composer, SHEET_OF[panel])
  else if (composer.sheet === SHEET_OF[panel]) openSheet(composer, null)
}

export function closePanels(composer: Composer): void {
  for (const panel of PANEL_NAMES) if (isPanelOpen(composer, panel)) setPanel(composer, panel, false)
}

export function bindPanelButtons(composer: Composer): void {
  for (const panel of PANEL_NAMES) {
    onTap(composer.find(`#${panel}-button`), () => setPanel(composer, panel, !isPanelOpen(composer, panel)))
  }
}

/**
 * Brings the panels in line with a sheet. For 'poses' that opens action and closes the others; for
 * 'people', which has no panel, it closes whatever is open.
 */
function switchPanels(composer: Composer, sheet: SheetName | null): void {
  composer.isSwitchingSheet = true
  try {
    for (const panel of PANEL_NAMES) {
      const isWanted = SHEET_OF[panel] === sheet
      if (isPanelOpen(composer, panel) !== isWanted) setPanel(composer, panel, isWanted)
    }
  } finally {
    // Reset even when a panel throws, or later panel changes would no longer move their sheet.
    composer.isSwitchingSheet = false
  }
}

function showOnStage(composer: Composer): void {
  // People and props each mark a person or hand on the stage again; any other sheet, or none,
  // clears the marks by way of syncPropHighlight.
  if (composer.sheet === 'people') selectPeoplePerson(composer, composer.peoplePerson)
  else if (composer.sheet === 'props') selectHand(composer, choosePropHand(composer, composer.selectedHand))
  else syncPropHighlight(composer)
  showTags(composer)
}

/** Over the dock: shows this sheet alone, or none. */
export function openSheet(composer: Composer, sheet: SheetName | null): void {
  if (!composer.isDock) return
  // Set before the calls below, since showOnStage reads it to decide what to mark.
  composer.sheet = sheet
  const controls = composer.find('.controls')
  if (sheet) controls?.setAttribute('data-sheet', sheet)
  else controls?.removeAttribute('data-sheet')
  for (const name of SHEET_NAMES) {
    const element = composer.find(`#sheet-${name}`)
    if (element) element.hidden = name !== sheet
  }
  for (const tab of composer.findAll('.camera-tab')) {
    setActive(tab, tab.dataset.sheet === sheet, 'aria-selected')
  }
  switchPanels(composer, sheet)
  showOnStage(composer)
  // A sheet can't be seen in a collapsed dock. This doesn't loop, because setDockCollapsed opens
  // or closes sheets only when collapsing.
  if (sheet && composer.isCollapsed) setDockCollapsed(composer, false)
  refreshLayout(composer)
}

export const toggleSheet = (composer: Composer, sheet: SheetName | null): void =>
  openSheet(composer, composer.sheet === sheet ? null : sheet)

export function setDockCollapsed(composer: Composer, isCollapsed: boolean): void {
  if (!composer.isDock) return
  composer.isCollapsed = isCollapsed
  for (const part of ['.camera-dock', '.controls']) {
    composer.find(part)?.classList.toggle('is-collapsed', isCollapsed)
  }
  const grab = composer.find('#dock-grab')
  grab?.setAttribute('aria-expanded', String(!isCollapsed))
  setLabel(grab, isCollapsed ? '展开操作区' : '收起操作区')
  // Collapsing closes the sheet. openSheet(null) never expands the dock, so the collapse stands.
  if (isCollapsed && composer.sheet) openSheet(composer, null)
  refreshLayout(composer)
}
