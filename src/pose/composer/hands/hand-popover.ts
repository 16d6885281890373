/*
 * Opens the list of props at a tapped hand and closes it on a press elsewhere. The stage sends a
 * hand-prop-tap event, openPopover selects that hand, fills and places the list, and a pick goes
 * through pickHandProp, which decides whether the list may close.
 */
import type { Composer, Hand } from '../composer'
import { closePopover, refreshPopover } from './hand-popover-state'
import { createPropOptions } from './prop-options'
import { pickHandProp } from './prop-panel'

const EDGE = 10

export interface HandTap extends Hand {
  readonly clientX: number
  readonly clientY: number
}

interface Size {
  readonly width: number
  readonly height: number
}

/** Above the finger, or below it where there is no room; always inside the page. */
export function placeBeside(
  tap: { x: number; y: number },
  box: Size,
  page: Size,
): { left: number; top: number } {
  // A tap at y 100 with a box 260 high gives -176, which is under EDGE, so the box goes below the
  // finger at 120.
  const above = tap.y - box.height - 16
  // The outer max wins, so a box larger than the page starts at EDGE and runs over the far side.
  const within = (value: number, size: number, room: number) =>
    Math.max(EDGE, Math.min(value, room - size - EDGE))
  return {
    left: within(tap.x - box.width / 2, box.width, page.width),
    top: within(above < EDGE ? tap.y + 20 : above, box.height, page.height),
  }
}

export function openPopover(composer: Composer, { owner, side, clientX, clientY }: HandTap): void {
  const popover = composer.find('#hand-prop-popover')
  const options = composer.find('#hand-prop-popover-options')
  if (!popover || !options) return
  composer.selectedHand = { owner, side }
  // Must come before the refresh, which skips a hidden list, and before measuring, as a hidden
  // element has no size.
  popover.hidden = false
  // Built once and kept. The callback names no hand, so pickHandProp uses whichever is selected at
  // the time of the pick.
  if (options.childElementCount === 0) {
    options.append(...createPropOptions((id) => pickHandProp(composer, id) && closePopover(composer)))
  }
  refreshPopover(composer)
  // The tap is in window coordinates, while the list is placed from the root's corner.
  const page = composer.root.getBoundingClientRect()
  const place = placeBeside(
    { x: clientX - page.left, y: clientY - page.top },
    { width: popover.offsetWidth || 300, height: popover.offsetHeight || 260 },
    page,
  )
  popover.style.left = `${place.left}px`
  popover.style.top = `${place.top}px`
}

/** A tap on a hand opens the list there, a tap elsewhere closes it. */
export function bindPopover(composer: Composer, closePanels: () => void): void {
  const { find, cleanUps } = composer
  const popover = find('#hand-prop-popover')
  // A dock made of glass would place the list by its own edges.
  if (popover) find('.app-shell')?.append(popover)
  find('#stage-root')?.addEventListener('hand-prop-tap', (event) => {
    closePanels()
    openPopover(composer, (event as CustomEvent<HandTap>).detail)
  })
  const closeOutside = ({ target }: Event) => {
    if (popover && !popover.hidden && !popover.contains(target as Node)) closePopover(composer)
  }
  document.addEventListener('pointerdown', closeOutside, true)
  // The document outlives the composer, so this listener has to be taken off by hand.
  cleanUps.push(() => document.removeEventListener('pointerdown', closeOutside, true))
}
