/*
 * Lets an element follow a finger a short way when it is pulled up or down with no scroll room
 * left in that direction, then eases it back. The touch start fixes the origin, moves set the
 * transform, and the end or cancel of the touch starts the rebound. Origin, flag and timer belong
 * to one element, and its abort signal clears the timer and the inline styles.
 */
import { cancelTouch, onlyTouch, whileElement } from '@/ui/input/element-listeners'
import type { ElementRef } from '@/ui/input/element-listeners'
import { canScroll } from '@/ui/input/scrollable'

const IGNORED_PX = 4
const DIRECTION_TOLERANCE = 8
const DAMPING = 0.24
const MAX_OFFSET = 44
const REBOUND_MS = 280

/** Pulled past its end, the element gives way a little and springs back. */
export function useRubberBandOverscroll(elementRef: ElementRef): void {
  whileElement(elementRef, (element, signal) => {
    let startX = 0
    let startY = 0
    let isActive = false
    let reboundTimer: ReturnType<typeof setTimeout> | undefined

    function start(event: TouchEvent): void {
      const touch = onlyTouch(event)
      if (!touch) return
      // A timer left from the last rebound would otherwise lift the 'none' set below in the middle
      // of the new pull.
      clearTimeout(reboundTimer)
      startX = touch.clientX
      startY = touch.clientY
      isActive = false
      element.style.transition = 'none'
    }

    function move(event: TouchEvent): void {
      const touch = onlyTouch(event)
      if (!touch) return
      const dx = Math.abs(touch.clientX - startX)
      const pull = touch.clientY - startY
      const dy = Math.abs(pull)
      if (dy <= IGNORED_PX) return
      // With 8 px of tolerance, a move is sideways when dx leads by more than 8 and vertical when
      // dy leads by at least 8. In between, as with dx 20 and dy 25, nothing changes yet.
      if (dx > dy + DIRECTION_TOLERANCE) return rebound()
      if (dy < dx + DIRECTION_TOLERANCE) return
      if (scrollsTowards(element, pull)) return rebound()
      cancelTouch(event)
      isActive = true
      element.style.transition = 'none'
      // A pull of 100 px moves the element 24 px; from about 184 px on it stays at 44.
      element.style.transform = `translateY(${Math.sign(pull) * Math.min(MAX_OFFSET, dy * DAMPING)}px)`
    }

    function rebound(): void {
      if (!isActive && !element.style.transform) return
      isActive = false
      clearTimeout(reboundTimer)
      element.style.transition = `transform ${REBOUND_MS}ms cubic-bezier(0.2, 0.8, 0.2, 1)`
      element.style.transform = ''
      reboundTimer = setTimeout(() => (element.style.transition = ''), REBOUND_MS)
    }

    const passive = { passive: true, signal }
    element.addEventListener('touchstart', start, passive)
    // Not passive, because a passive listener cannot keep the browser from scrolling.
    element.addEventListener('touchmove', move, { passive: false, signal })
    element.addEventListener('touchend', rebound, passive)
    element.addEventListener('touchcancel', rebound, passive)
    signal.addEventListener('abort', () => {
      clearTimeout(reboundTimer)
      element.style.transition = element.style.transform = ''
    })
  })
}

function scrollsTowards(element: HTMLElement, pull: number): boolean {
  if (!canScroll(element)) return false
  const { scrollTop, clientHeight, scrollHeight } = element
  // At the bottom 1 px is forgiven, since scrollTop can be fractional while the two heights are
  // rounded.
  const isAtEnd = pull > 0 ? scrollTop <= 0 : scrollTop + clientHeight >= scrollHeight - 1
  return !isAtEnd
}
