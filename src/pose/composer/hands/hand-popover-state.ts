/*
 * Refreshes or hides the list of props beside a hand, reading the hand's state from the stage each
 * time. It stands apart from opening the list, so that the prop panel can use it too.
 */
import type { Composer } from '../composer'
import { setText } from '../elements'
import { probePropAvailability, readHand } from './hand-state'
import { CANT_HOLD, fixedPropText, handTitle } from './hand-texts'
import { markPropOptions } from './prop-options'

/** Brings the open list beside a hand up to date. */
export function refreshPopover(composer: Composer): void {
  const { find, findAll, selectedHand } = composer
  const popover = find('#hand-prop-popover')
  if (!popover || popover.hidden) return
  const hand = readHand(composer, selectedHand)
  // Occupied is tested before blocked here and in the note, so a hand that is both shows the
  // action's own prop as the reason.
  const suffix = hand.occupied ? '（占用）' : hand.blocked ? '（不可用）' : ''
  setText(find('#hand-prop-popover-title'), handTitle(composer, selectedHand) + suffix)
  const note = find('#hand-prop-popover-note')
  if (note) note.hidden = !hand.occupied && !hand.blocked
  setText(note, hand.occupied ? fixedPropText(hand.occupied) : hand.blocked ? CANT_HOLD : '')
  // An occupied hand takes nothing else, so the probe, which may pose the couple, is spared.
  const fits = hand.occupied ? null : probePropAvailability(composer, selectedHand)
  markPropOptions(composer, findAll('#hand-prop-popover-options .prop-option'), hand, fits)
}

export function closePopover({ find }: Composer): void {
  const popover = find('#hand-prop-popover')
  if (popover) popover.hidden = true
}
