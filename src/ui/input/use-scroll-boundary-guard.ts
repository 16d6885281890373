/*
 * Cancels touch moves that would push a scroll area beyond its top or bottom. A touchstart fixes
 * the start point and the container to be judged; later touchmoves measure against these shared
 * variables and either let the browser scroll or cancel the event. Text fields are left to the
 * browser. `whileElement` supplies the element and the signal that the listeners hang on.
 */
import { computed } from 'vue'
import { cancelTouch, onlyTouch, whileElement } from './element-listeners'
import type { ElementRef } from './element-listeners'
import { canScroll, isScrollable } from './scrollable'

export interface ScrollBoundaryGuardOptions {
  /** Only "y" is guarded. */
  axis?: string
  /** Travel past an edge that is let through, in px. */
  threshold?: number
  /**
   * How many px the sideways distance may exceed the vertical one before a drag counts as
   * horizontal: with 8, a move 20 across and 5 down does, since 20 > 13.
   */
  directionTolerance?: number
  /** What receives the touches; the scroll element itself by default. */
  eventTargetRef?: ElementRef
  /** Inner scroll areas that take the gesture when it starts inside them. */
  nestedScrollSelector?: string
}

const EDITABLE = 'input, textarea, [contenteditable]:not([contenteditable="false"])'

function isTextTarget(target: EventTarget | null): boolean {
  return target instanceof Element && target.closest(EDITABLE) !== null
}

/** The area that a touch on `target` scrolls. */
function gestureContainer(
  target: EventTarget | null,
  root: HTMLElement,
  scroller: HTMLElement,
  nestedSelector: string | undefined,
): HTMLElement {
  if (!(target instanceof Element)) return scroller
  const nested = nestedSelector ? target.closest(nestedSelector) : null
  // `closest` can climb beyond the root, hence the `contains` check. A match is taken even if it
  // can't scroll; `move` then holds vertical drags in it.
  if (nested instanceof HTMLElement && root.contains(nested)) return nested
  for (let at: Element | null = target; at && at !== root && root.contains(at); at = at.parentElement) {
    if (at instanceof HTMLElement && isScrollable(at)) return at
  }
  return scroller
}

/** Keeps a vertical drag inside the scroll element: a push past its edge never moves the page behind. */
export function useScrollBoundaryGuard(
  scrollRef: ElementRef,
  options: ScrollBoundaryGuardOptions = {},
): void {
  const { axis = 'y', threshold = 24, directionTolerance = 8, nestedScrollSelector } = options
  if (axis !== 'y') return
  const rootRef = computed(() => scrollRef.value && (options.eventTargetRef ?? scrollRef).value)

  let startX = 0
  let startY = 0
  let lastY = 0
  let travel = 0
  let startedInText = false
  let container: HTMLElement | null = null

  function move(event: TouchEvent): void {
    const touch = onlyTouch(event)
    if (!touch || !container || startedInText || isTextTarget(event.target)) return
    const step = touch.clientY - lastY
    // Updated before the early returns below, so that the next step spans one move only.
    lastY = touch.clientY
    const dx = Math.abs(touch.clientX - startX)
    const dy = Math.abs(touch.clientY - startY)
    if (dx > dy + directionTolerance) {
      travel = 0
      return
    }
    if (!canScroll(container)) {
      if (dy > 0 && dy >= dx) cancelTouch(event)
      return
    }
    const { scrollTop, clientHeight, scrollHeight } = container
    const pushesPastTop = step > 0 && scrollTop <= 0
    // `scrollTop` can be fractional while the two heights are rounded, so there is 1 px of slack:
    // 599.4 + 400 counts as the bottom of 1000.
    const pushesPastBottom = step < 0 && scrollTop + clientHeight >= scrollHeight - 1
    // Adds up only while the finger keeps pushing; a move back or away from an edge starts the
    // allowance again at 0.
    travel = pushesPastTop || pushesPastBottom ? travel + Math.abs(step) : 0
    if (travel > threshold) cancelTouch(event)
  }

  whileElement(rootRef, (root, signal) => {
    const start = (event: TouchEvent): void => {
      const touch = onlyTouch(event)
      const scroller = scrollRef.value
      if (!touch || !scroller) return
      startX = touch.clientX
      startY = lastY = touch.clientY
      travel = 0
      container = gestureContainer(event.target, root, scroller, nestedScrollSelector)
      startedInText = isTextTarget(event.target)
    }
    root.addEventListener('touchstart', start, { passive: true, signal })
    // A passive listener can't cancel its event, so only the start may be passive.
    root.addEventListener('touchmove', move, { passive: false, signal })
  })
}
