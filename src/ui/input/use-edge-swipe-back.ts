import { isEditableTarget } from '@/shell/navigation/editable-targets'
import { cancelTouch, onlyTouch, whileElement } from './element-listeners'
import type { ElementRef } from './element-listeners'
import { phoneEdges } from './phone-edges'

/** A page that moves with the finger. */
export interface HeldPage {
  /** False once the page has gone or moves by itself: the swipe is over. */
  isHeld: () => boolean
  follow: (distance: number) => void
  /** The page goes on from where it is, out of sight or back to its place. */
  release: (leaves: boolean) => void
}

export interface EdgeSwipeBackOptions {
  edgeWidth?: number
  triggerDistance?: number
  directionTolerance?: number
  /** Listen in the capture phase, for overlays that act like pages. */
  capture?: boolean
  /** Asked when the touch starts and again before going back. */
  enabled: () => boolean
  /** Takes up the page that is to follow the finger; null when none shall. */
  hold?: () => HeldPage | null | undefined
  /** Returns true when something on the page took the swipe and the page stays. */
  onBack: () => boolean | void
}

interface Swipe {
  startX: number
  startY: number
  lastX: number
  horizontal: boolean
  /** Where the finger took up the page. */
  heldX: number
  page?: HeldPage | null
}

/** A swipe from the left edge of the element means back. */
export function useEdgeSwipeBack(elementRef: ElementRef, options: EdgeSwipeBackOptions): void {
  const { edgeWidth = 24, triggerDistance = 56, directionTolerance = 10, capture = false } = options
  let swipe: Swipe | null = null

  function drop(): void {
    const dropped = swipe
    swipe = null
    dropped?.page?.release(false)
  }

  function start(event: TouchEvent): void {
    drop()
    const touch = onlyTouch(event)
    if (!touch || !options.enabled() || isEditableTarget(event.target)) return
    if (touch.clientX > phoneEdges().left + edgeWidth) return
    const { clientX: x, clientY: y } = touch
    swipe = { startX: x, startY: y, lastX: x, horizontal: false, heldX: x }
  }

  function move(event: TouchEvent): void {
    if (!swipe) return
    const touch = onlyTouch(event)
    if (!touch || swipe.page?.isHeld() === false) return drop()
    const dx = touch.clientX - swipe.startX
    const dy = Math.abs(touch.clientY - swipe.startY)
    if (dx < 0 || dy > dx + directionTolerance) return drop()
    swipe.lastX = touch.clientX
    swipe.horizontal = dx > dy + directionTolerance
    if (swipe.horizontal) {
      cancelTouch(event)
      if (swipe.page === undefined) {
        swipe.heldX = touch.clientX
        swipe.page = options.hold?.() ?? null
      }
    }
    swipe.page?.follow(Math.max(0, touch.clientX - swipe.heldX))
  }

  function end(): void {
    if (!swipe) return
    const { horizontal, lastX, startX, page } = swipe
    const goesBack =
      horizontal && lastX - startX >= triggerDistance && page?.isHeld() !== false && options.enabled()
    if (!goesBack) return drop()
    swipe = null
    const stays = options.onBack() === true
    page?.release(!stays)
  }

  whileElement(elementRef, (element, signal) => {
    const passive = { capture, passive: true, signal }
    const active = { capture, passive: false, signal }
    element.addEventListener('touchstart', start, passive)
    element.addEventListener('touchmove', move, active)
    element.addEventListener('touchend', end, passive)
    element.addEventListener('touchcancel', drop, passive)

    // A touch stays with what it began on. When that is taken off the page, its events no longer pass here.
    let touched: AbortController | undefined
    signal.addEventListener('abort', () => touched?.abort())
    element.addEventListener(
      'touchstart',
      ({ target }) => {
        touched?.abort()
        if (!swipe || !(target instanceof Node)) return
        touched = new AbortController()
        const strayed = (handle: (event: TouchEvent) => void) => (event: Event) => {
          if (!element.contains(target)) handle(event as TouchEvent)
        }
        const untilNext = { passive: false, signal: touched.signal }
        target.addEventListener('touchmove', strayed(move), untilNext)
        target.addEventListener('touchend', strayed(end), untilNext)
        target.addEventListener('touchcancel', strayed(drop), untilNext)
      },
      passive,
    )
  })
}
