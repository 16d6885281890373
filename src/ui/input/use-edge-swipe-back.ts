import { isEditableTarget } from '@/shell/navigation/editable-targets'
import { cancelTouch, onlyTouch, whileElement } from './element-listeners'
import type { ElementRef } from './element-listeners'

export interface EdgeSwipeBackOptions {
  edgeWidth?: number
  triggerDistance?: number
  directionTolerance?: number
  /** Listen in the capture phase, for overlays that act like pages. */
  capture?: boolean
  /** Asked when the touch starts and again before going back. */
  enabled: () => boolean
  onBack: () => void
}

interface Swipe {
  startX: number
  startY: number
  lastX: number
  horizontal: boolean
}

/** A swipe from the left edge of the element means back. */
export function useEdgeSwipeBack(elementRef: ElementRef, options: EdgeSwipeBackOptions): void {
  const { edgeWidth = 24, triggerDistance = 56, directionTolerance = 10, capture = false } = options
  let swipe: Swipe | null = null

  function start(event: TouchEvent): void {
    swipe = null
    const touch = onlyTouch(event)
    if (!touch || touch.clientX > edgeWidth || !options.enabled() || isEditableTarget(event.target)) return
    swipe = { startX: touch.clientX, startY: touch.clientY, lastX: touch.clientX, horizontal: false }
  }

  function move(event: TouchEvent): void {
    const touch = onlyTouch(event)
    if (!touch || !swipe) return
    const dx = touch.clientX - swipe.startX
    const dy = Math.abs(touch.clientY - swipe.startY)
    if (dx < 0 || dy > dx + directionTolerance) {
      swipe = null
      return
    }
    swipe.lastX = touch.clientX
    swipe.horizontal = dx > dy + directionTolerance
    if (swipe.horizontal) cancelTouch(event)
  }

  function end(): void {
    const ended = swipe
    swipe = null
    if (ended?.horizontal && ended.lastX - ended.startX >= triggerDistance && options.enabled()) {
      options.onBack()
    }
  }

  whileElement(elementRef, (element, signal) => {
    const passive = { capture, passive: true, signal }
    element.addEventListener('touchstart', start, passive)
    element.addEventListener('touchmove', move, { capture, passive: false, signal })
    element.addEventListener('touchend', end, passive)
    element.addEventListener('touchcancel', () => (swipe = null), passive)
  })
}
