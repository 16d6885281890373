/**
 * Judges from touch, wheel and mouse events whether a scroll comes from the reader, and reports
 * moves towards older lines. A drag or a held mouse counts for as long as it lasts, a wheel turn
 * or a finished drag for 600 ms more.
 */
const DRAG_PX = 8
const LASTS_MS = 600
const NOTCH_PX = 1

interface ScrollIntentHooks {
  /** Towards older lines. */
  onBack(): void
  onForwardWheel(): void
}

/** Tells the reader's own scrolling from that of the page. */
export function useScrollIntent({ onBack, onForwardWheel }: ScrollIntentHooks) {
  let startY: number | null = null
  let isDragging = false
  let deadline = 0
  // The last scroll offset while a mouse button is down, otherwise null.
  let mouseOffset: number | null = null

  const note = (): void => void (deadline = Date.now() + LASTS_MS)

  function endTouch(): void {
    // The view may glide on after the finger has left, and that still belongs to the reader.
    if (isDragging) note()
    startY = null
    isDragging = false
  }

  return {
    exists: (): boolean => isDragging || mouseOffset !== null || Date.now() < deadline,
    /** While a mouse holds the scroll bar, its way back shows only in the offset. */
    noteOffset(offset: number): void {
      if (mouseOffset === null) return
      // A smaller offset means a move up; steps of 1 px or less are ignored.
      if (mouseOffset - offset > NOTCH_PX) onBack()
      mouseOffset = offset
    },
    on: {
      touchstart: (event: TouchEvent): void => void (startY = event.touches[0]?.clientY ?? null),
      touchmove(event: TouchEvent): void {
        const y = event.touches[0]?.clientY
        if (startY === null || y === undefined || Math.abs(y - startY) < DRAG_PX) return
        isDragging = true
        // A finger moving down pulls older lines into view. It is compared with the start of the
        // touch, not with the move before.
        if (y > startY) onBack()
      },
      touchend: endTouch,
      touchcancel: endTouch,
      wheel({ deltaY }: WheelEvent): void {
        if (Math.abs(deltaY) <= NOTCH_PX) return
        note()
        if (deltaY < 0) onBack()
        else onForwardWheel()
      },
      pointerdown(event: PointerEvent): void {
        if (event.pointerType === 'mouse') mouseOffset = (event.currentTarget as HTMLElement).scrollTop
      },
      pointerup: (): void => void (mouseOffset = null),
      pointercancel: (): void => void (mouseOffset = null),
    },
  }
}
