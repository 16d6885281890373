/*
 * Follows a touch that starts near the left or right edge and turns it into a left or right swipe
 * when the finger lifts. `start` decides whether the touch counts, `move` takes sideways moves
 * from the browser, and `end` checks the distance. They share `swipe`, which is null whenever no
 * touch is being followed.
 */
import { cancelTouch, onlyTouch, whileElement } from './element-listeners'
import type { ElementRef } from './element-listeners'
import { phoneEdges } from './phone-edges'

export interface HorizontalEdgeSwipeGuardOptions {
  edgeWidth?: number
  directionTolerance?: number
  swipeThreshold?: number
  onSwipeLeft?: () => void
  onSwipeRight?: () => void
}

/** Sideways swipes that start at either edge of the screen belong to the page. */
export function useHorizontalEdgeSwipeGuard(
  elementRef: ElementRef,
  options: HorizontalEdgeSwipeGuardOptions = {},
): void {
  const { edgeWidth = 24, directionTolerance = 8, swipeThreshold = 48 } = options
  let swipe: { startX: number; startY: number; lastX: number; horizontal: boolean } | null = null

  function start(event: TouchEvent): void {
    const touch = onlyTouch(event)
    const { left, right } = phoneEdges()
    // With edges at 0 and 390 and a width of 24, starts up to 24 or from 366 count.
    const atEdge = touch && (touch.clientX <= left + edgeWidth || touch.clientX >= right - edgeWidth)
    swipe = atEdge
      ? { startX: touch.clientX, startY: touch.clientY, lastX: touch.clientX, horizontal: false }
      : null
  }

  function move(event: TouchEvent): void {
    const touch = onlyTouch(event)
    if (!touch || !swipe) return
    // Kept for `end`, since a lifted finger is no longer among the event's touches.
    swipe.lastX = touch.clientX
    const dx = Math.abs(touch.clientX - swipe.startX)
    const dy = Math.abs(touch.clientY - swipe.startY)
    // Judged anew on each move, so the last one decides: 70 across and 4 down passes (70 > 12), 70
    // across and 80 down does not.
    swipe.horizontal = dx > dy + directionTolerance
    if (swipe.horizontal) cancelTouch(event)
  }

  function end(): void {
    const ended = swipe
    swipe = null
    if (!ended?.horizontal) return
    const dx = ended.lastX - ended.startX
    // At the default of 48, a drag of 60 px counts and one of 40 does nothing, even if its moves
    // were taken.
    if (Math.abs(dx) < swipeThreshold) return
    if (dx < 0) options.onSwipeLeft?.()
    else options.onSwipeRight?.()
  }

  whileElement(elementRef, (element, signal) => {
    const passive = { passive: true, signal }
    element.addEventListener('touchstart', start, passive)
    // Not passive, because `preventDefault` has no effect in a passive listener.
    element.addEventListener('touchmove', move, { passive: false, signal })
    element.addEventListener('touchend', end, passive)
    element.addEventListener('touchcancel', () => (swipe = null), passive)
  })
}
