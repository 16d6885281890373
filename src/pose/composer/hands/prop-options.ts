/*
 * Makes the prop buttons and marks them for one hand, for both the popover and the prop panel.
 * Creating them fixes only id, icon and label; whatever depends on the hand is set by
 * markPropOptions, which can be run again on the same buttons.
 */
import { displayText } from '@/platform/display/display-text'
import { HAND_PROP_OPTIONS } from '@/pose/engine/props/hand-prop-options'
import type { PropChoice } from '@/pose/stage/pose-stage-api'
import type { Composer } from '../composer'
import { createButton, createPart } from '../elements'
import type { Availability, HandState } from './hand-state'
import { CANT_HOLD } from './hand-texts'

export const createPropOptions = (onPick: (id: NonNullable<PropChoice>) => void): HTMLElement[] =>
  HAND_PROP_OPTIONS.map(({ id, label, icon }) => {
    const option = createButton({ className: 'prop-option', data: { propId: id } }, () => onPick(id))
    const mark = createPart('prop-option-icon', icon)
    mark.setAttribute('aria-hidden', 'true')
    option.append(mark, createPart('prop-option-label', label))
    return option
  })

/** Shows on each option what it means for a hand. */
export function markPropOptions(
  { isDock }: Composer,
  options: Iterable<HTMLElement>,
  { occupied, blocked, own }: HandState,
  fits: Availability,
): void {
  for (const option of options) {
    const id = option.dataset.propId ?? ''
    // Without an answer in fits, an option counts as available unless it is the blocked prop.
    // Taking the prop away, 'none', is never refused.
    const isUnavailable = !occupied && id !== 'none' && (fits?.[id] === false || id === blocked)
    const isBuiltIn = isDock && id === occupied
    // With own null and 'phone' blocked, 'phone' is unavailable and 'none' is the active option.
    const isActive = isBuiltIn || (!occupied && !isUnavailable && id === (own ?? 'none'))
    // Over the dock the buttons stay clickable for an occupied hand, so that a tap can still bring
    // up the reason.
    const isLocked = Boolean(occupied) && !isDock
    option.classList.toggle('active', isActive)
    option.classList.toggle('unavailable', isUnavailable)
    option.classList.toggle('occupied', isLocked)
    option.classList.toggle('is-builtin', isBuiltIn)
    option.toggleAttribute('disabled', isLocked)
    option.setAttribute('aria-pressed', String(isActive))
    option.setAttribute('aria-disabled', String(Boolean(occupied) || isUnavailable))
    option.title = isUnavailable ? displayText(CANT_HOLD) : ''
    // The old badge goes first, or each refresh would add another.
    option.querySelector('.prop-unavailable-badge')?.remove()
    if (isUnavailable) option.append(createPart('prop-unavailable-badge', '不可用'))
  }
}
