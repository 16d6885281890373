/*
 * Lays out the poses sheet with two modes, ready-made poses and free posing, and switches between
 * them. Setting up moves the page's action panel below the chips in one pane and gives the other a
 * start button. A pane is found by a class made from its mode's name, so a new mode needs both an
 * entry in MODES and a pane with the matching class.
 */
import type { Composer } from '../composer'
import { createButton, createGroup, createPart } from '../elements'
import { refreshLayout } from '../view/refresh-layout'
import { createPoseChips } from './pose-chips'

type PoseMode = Composer['poseMode']

const MODES: readonly (readonly [PoseMode, string])[] = [
  ['preset', '预设姿势'],
  ['free', '自由姿势'],
]

export function setPoseMode(composer: Composer, mode: PoseMode): void {
  composer.poseMode = mode
  for (const button of composer.findAll('.pose-mode-btn')) {
    button.setAttribute('aria-selected', String(button.dataset.poseMode === mode))
  }
  for (const [name] of MODES) {
    const pane = composer.find(`.pose-${name}-pane`)
    if (pane) pane.hidden = name !== mode
  }
  // Comes last, once it is settled which pane is visible.
  refreshLayout(composer)
}

/** Poses that stand ready, or one's own. */
export function setUpPoseSheet(composer: Composer, startPosing: () => void): void {
  const panel = composer.find('#action-panel')
  const modes = createGroup('pose-mode-switch', '姿势类型', 'tablist')
  modes.append(
    ...MODES.map(([poseMode, text]) =>
      createButton({ className: 'pose-mode-btn', text, role: 'tab', data: { poseMode } }, () =>
        setPoseMode(composer, poseMode),
      ),
    ),
  )
  const presets = createPart('pose-preset-pane', '', 'div')
  // The panel is moved, not copied; without one in the page the pane holds just the chips.
  presets.append(createPoseChips(composer), ...(panel ? [panel] : []))
  const free = createPart('pose-free-pane', '', 'div')
  free.append(createButton({ className: 'free-start-go', text: '开始摆姿势' }, startPosing))
  composer.find('#sheet-poses')?.append(modes, presets, free)
  // Runs after the append, since buttons and panes are looked up in the page. It hides the pane
  // that doesn't fit the stored mode.
  setPoseMode(composer, composer.poseMode)
}
