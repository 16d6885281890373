/*
 * Watches touches on the whole document and cancels those drags in an open bottom sheet that its
 * content can't take up. The start of a touch records a position if the drag concerns the sheet;
 * each move compares with the last position and decides by direction and scroll offset.
 */
import { onBeforeUnmount, onMounted, toValue, type MaybeRefOrGetter } from 'vue'
import { isScrollable } from '@/ui/input/scrollable'

const PANEL = '.cw-bottom-sheet'
const EXEMPT = 'input[type="range"], [data-sheet-touch-exempt]'
const SMALLEST_PX = 2

/** The area below the finger that can scroll, up to the sheet itself. */
function scrollerAt(target: Element, panel: Element): HTMLElement | null {
  for (let at: Element | null = target; at && at !== panel; at = at.parentElement) {
    if (at instanceof HTMLElement && isScrollable(at)) return at
  }
  return null
}

/** While a sheet is open, a drag that it can't scroll doesn't move the page behind it. */
export function useSheetTouchScrollGuard(isActive: MaybeRefOrGetter<boolean>): void {
  let last: { x: number; y: number } | null = null

  function start({ target, touches: [touch] }: TouchEvent): void {
    const isInSheet = target instanceof Element && target.closest(PANEL) && !target.closest(EXEMPT)
    // Null switches off the whole drag, for example one that begins on a range slider.
    last = toValue(isActive) && touch && isInSheet ? { x: touch.clientX, y: touch.clientY } : null
  }

  function move(event: TouchEvent): void {
    const { target } = event
    const touch = event.touches[0]
    if (!last || !touch || !toValue(isActive) || !(target instanceof Element)) return
    const panel = target.closest(PANEL)
    if (!panel) return
    const dx = touch.clientX - last.x
    const dy = touch.clientY - last.y
    // Stored before the checks below, so each move is measured from the previous one and not from
    // the start.
    last = { x: touch.clientX, y: touch.clientY }
    // Mainly sideways or tiny movements are left to the browser.
    if (Math.abs(dy) < Math.abs(dx) || Math.abs(dy) < SMALLEST_PX) return
    const scroller = scrollerAt(target, panel)
    const isAtTop = !scroller || scroller.scrollTop <= 0
    // The one pixel allows for fractional offsets: with a height of 900 and 400 visible, 499
    // already counts as the bottom.
    const isAtBottom = !scroller || scroller.scrollTop >= scroller.scrollHeight - scroller.clientHeight - 1
    // A finger moving down scrolls towards the top, so it is blocked there, and the other way
    // round at the bottom.
    if ((dy > 0 ? isAtTop : isAtBottom) && event.cancelable) event.preventDefault()
  }

  onMounted(() => {
    document.addEventListener('touchstart', start, { capture: true, passive: true })
    // Must not be passive, or preventDefault would have no effect.
    document.addEventListener('touchmove', move, { capture: true, passive: false })
  })
  onBeforeUnmount(() => {
    document.removeEventListener('touchstart', start, { capture: true })
    document.removeEventListener('touchmove', move, { capture: true })
  })
}
