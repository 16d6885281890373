/*
 * Runs the panel where a hand is chosen and given a prop. A hand button leads to selectHand and an
 * option to pickHandProp, which asks the stage and then redraws panel, action status and popover
 * from what the stage reports. The chosen hand lives in composer.selectedHand, shared with the
 * popover and the props sheet.
 */
import { PERSON_IDS, SIDES } from '@/pose/engine/figures/person'
import type { PropChoice } from '@/pose/stage/pose-stage-api'
import { type Composer, type Hand, otherHandOf } from '../composer'
import { createButton, createPart, setActive, setText } from '../elements'
import { syncActionStatus } from '../poses/action-status'
import { forgetAvailability, type HandState, isOccupied, probePropAvailability, readHand } from './hand-state'
import { builtInPropText, CANT_HOLD, fixedPropText, handTitle, propLabel, sideText } from './hand-texts'
import { refreshPopover } from './hand-popover-state'
import { createPropOptions, markPropOptions } from './prop-options'
import { syncPropsChrome } from './props-chrome'

function showNote(composer: Composer, { occupied, blocked }: HandState): void {
  const note = composer.find('#prop-occupied-note')
  if (!note) return
  note.hidden = !occupied && !blocked
  // The dock's wording depends on the current pose, so the stage's state is read for it.
  const ofAction = (prop: string) =>
    composer.isDock ? builtInPropText(prop, composer.app.getState()) : fixedPropText(prop)
  setText(note, occupied ? ofAction(occupied) : blocked ? CANT_HOLD : '')
}

function markHandButtons(composer: Composer): void {
  const { owner, side } = composer.selectedHand
  const occupied = composer.app.getOccupiedHands()
  for (const button of composer.findAll('.prop-hand-button')) {
    const { owner: whose, side: which, baseLabel = '手' } = button.dataset
    const isTaken = Boolean(occupied[whose as Hand['owner']][which as Hand['side']])
    setActive(button, whose === owner && which === side)
    button.classList.toggle('occupied', isTaken)
    // Writing the text also wipes the badge of the last refresh, so it has to come before the new
    // one is appended.
    setText(button, baseLabel)
    if (isTaken) button.append(createPart('prop-occupied-badge', '占用'))
  }
}

export function refreshPropPanel(composer: Composer): void {
  const { find, findAll, selectedHand } = composer
  const hand = readHand(composer, selectedHand)
  const suffix = hand.occupied ? '（占用）' : hand.blocked ? '（不可用）' : ''
  setText(find('#prop-selected-hand'), handTitle(composer, selectedHand) + suffix)
  showNote(composer, hand)
  markHandButtons(composer)
  // Probing may pose the couple, so it is left out while the panel is hidden or the action holds
  // the hand.
  const isAsked = !find('#prop-panel')?.hidden && !hand.occupied
  const fits = isAsked ? probePropAvailability(composer, selectedHand) : null
  markPropOptions(composer, findAll('#prop-options .prop-option'), hand, fits)
}

/** False, with a word about why, when the hand doesn't take it. */
export function pickHandProp(
  composer: Composer,
  prop: NonNullable<PropChoice>,
  hand: Hand = composer.selectedHand,
): boolean {
  const { app, isDock, showToast } = composer
  const { occupied } = readHand(composer, hand)
  if (occupied) {
    showToast(
      isDock
        ? builtInPropText(occupied, app.getState())
        : `这只手是动作自带的${propLabel(occupied)}，不能更换`,
    )
    refreshPropPanel(composer)
    return false
  }
  // The kept answer is keyed by pose, heights and hand, not by the props held. It is dropped
  // before the refreshes below, which would otherwise show it again after this change.
  forgetAvailability(composer)
  const result = app.setHandProp(hand.owner, hand.side, prop)
  refreshPropPanel(composer)
  syncActionStatus(composer)
  refreshPopover(composer)
  // Only a plain true counts as taken. 'blocked' has its own message, and any other result gets
  // the general one.
  if (result === true) return true
  showToast(result === 'blocked' ? CANT_HOLD : '当前状态不能使用这个手持物')
  return false
}

/** This hand, or the same person's other one when the action needs this one. */
export function choosePropHand(composer: Composer, hand: Hand): Hand {
  const other = otherHandOf(hand)
  // With the left hand taken and the right free, asking for the left gives the right. If both are
  // taken the hand asked for is kept, and the panel shows why it can't change.
  return isOccupied(composer, hand) && !isOccupied(composer, other) ? other : hand
}

export function selectHand(composer: Composer, hand: Hand): void {
  composer.selectedHand = hand
  // The new hand has to be stored first, as the refresh reads it from the composer.
  refreshPropPanel(composer)
  if (composer.isDock) syncPropsChrome(composer)
}

export function buildPropPanel(composer: Composer): void {
  const { find, names, isDock } = composer
  const hands = PERSON_IDS.flatMap((owner) =>
    SIDES.map((side) => {
      // Kept in the button's data as well, because markHandButtons rewrites the text from there on
      // each refresh.
      const baseLabel = names[owner] + sideText(side)
      const data = { propHand: `${owner}-${side}`, owner, side, baseLabel }
      return createButton({ className: 'prop-hand-button', data }, () =>
        selectHand(composer, { owner, side }),
      )
    }),
  )
  const options = createPropOptions((id) => {
    // Read at the tap, since the prop may have changed after the buttons were made. Over the dock,
    // tapping 'phone' while 'phone' is held sends 'none'; without a dock it sends 'phone' again.
    const { own } = readHand(composer, composer.selectedHand)
    // A second tap takes it out again.
    pickHandProp(composer, isDock && id === own ? 'none' : id)
    refreshPropPanel(composer)
    if (isDock) syncPropsChrome(composer)
  })
  // Replacing the children lets the panel be built at each opening without doubling its buttons.
  find('#prop-hand-selector')?.replaceChildren(...hands)
  find('#prop-options')?.replaceChildren(...options)
  // Comes last, as it finds the new buttons by looking them up in the page.
  refreshPropPanel(composer)
}
