/*
 * Sets up the props sheet by placing a row of avatars and a left/right switch above the existing
 * prop panel. Both change one half of the selected hand and go through selectHand.
 */
import { SIDES } from '@/pose/engine/figures/person'
import type { Composer } from '../composer'
import { createButton, createGroup, createPart } from '../elements'
import { buildAvatarRow } from '../people/avatar-row'
import { sideText } from './hand-texts'
import { choosePropHand, selectHand } from './prop-panel'

export function setUpPropsSheet(composer: Composer): void {
  const sheet = composer.find('#sheet-props')
  const panel = composer.find('#prop-panel')
  if (!sheet || !panel) return
  const chrome = createPart('dezaz-prop-chrome', '', 'div')
  const hands = createGroup('dezaz-hand-switch', '选择左手或右手')
  hands.append(
    ...SIDES.map((side) =>
      createButton({ text: `${sideText(side)}手`, data: { propSide: side } }, () =>
        selectHand(composer, { owner: composer.selectedHand.owner, side }),
      ),
    ),
  )
  // Keeps the side, but moves to the person's other hand if only that one is free.
  const avatars = buildAvatarRow(composer, 'props', (owner) =>
    selectHand(composer, choosePropHand(composer, { owner, side: composer.selectedHand.side })),
  )
  chrome.append(avatars, hands)
  sheet.append(chrome, panel)
}
