/*
 * Cancels touch moves that are clearly vertical, measured from where the finger came down. `start`
 * sets or clears `origin`, and `move` does nothing without it. The listeners are added once, at
 * mount, so the element must be there by then; one abort before unmount removes both.
 */
import { onBeforeUnmount, onMounted } from 'vue'
import { cancelTouch, onlyTouch } from './element-listeners'
import type { ElementRef } from './element-listeners'

export interface VerticalPanLockOptions {
  /**
   * Px by which the vertical distance must exceed the sideways one: with 8 and 20 across, 28 down
   * passes and 29 is cancelled.
   */
  directionTolerance?: number
  /** Touches that start inside a match are left alone. */
  ignoreSelector?: string
}

/** Vertical drags inside the element, a bar for example, don't drag the page. */
export function useVerticalPanLock(elementRef: ElementRef, options: VerticalPanLockOptions = {}): void {
  const { directionTolerance = 8, ignoreSelector } = options
  let origin: { x: number; y: number } | null = null

  function start(event: TouchEvent): void {
    const touch = onlyTouch(event)
    if (!touch) return
    const ignored = ignoreSelector && event.target instanceof Element && event.target.closest(ignoreSelector)
    origin = ignored ? null : { x: touch.clientX, y: touch.clientY }
  }

  function move(event: TouchEvent): void {
    const touch = onlyTouch(event)
    if (!touch || !origin) return
    const dx = Math.abs(touch.clientX - origin.x)
    const dy = Math.abs(touch.clientY - origin.y)
    if (dy > dx + directionTolerance) cancelTouch(event)
  }

  const ending = new AbortController()
  onMounted(() => {
    elementRef.value?.addEventListener('touchstart', start, { passive: true, signal: ending.signal })
    elementRef.value?.addEventListener('touchmove', move, { passive: false, signal: ending.signal })
  })
  onBeforeUnmount(() => ending.abort())
}
