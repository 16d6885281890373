/*
 * Keeps the avatars, the left and right buttons and the marks on the stage in line with the
 * selected hand. It only reads the selection; changing it is up to selectHand.
 */
import type { Composer } from '../composer'
import { createPart, setActive } from '../elements'
import { markAvatar } from '../people/avatar-row'

/** Whose hand, and which one: as the props sheet shows it above its options. */
export function syncPropsChrome(composer: Composer): void {
  const { owner, side } = composer.selectedHand
  const occupied = composer.app.getOccupiedHands()[owner]
  markAvatar(composer, 'props', owner)
  for (const button of composer.findAll('.dezaz-hand-switch [data-prop-side]')) {
    // Any value but 'right' counts as left.
    const own = button.dataset.propSide === 'right' ? 'right' : 'left'
    const isTaken = Boolean(occupied[own])
    setActive(button, own === side)
    button.classList.toggle('is-builtin-hand', isTaken)
    button.querySelector('.dezaz-hand-builtin')?.remove()
    if (isTaken) button.append(createPart('dezaz-hand-builtin', '自带'))
  }
  syncPropHighlight(composer)
}

export function syncPropHighlight({ app, sheet, selectedHand: { owner, side } }: Composer): void {
  // On any other sheet the marks are removed, so they don't linger after props is left.
  if (sheet !== 'props') return app.clearHighlights()
  app.setPersonHighlight(owner)
  app.setHandMarker(owner, side)
}
