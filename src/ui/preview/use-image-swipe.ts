/*
 * Remembers where a touch began and judges on its lifting, by distance and slope, whether to call
 * turn. After a turn isTapBlocked answers true for 350 ms.
 */
import { cancelTouch } from '@/ui/input/element-listeners'

const SWIPE_PX = 40
const NO_TAP_AFTER_SWIPE_MS = 350

/** A sideways swipe turns to the neighbour; what isn't one may be a tap. */
export function useImageSwipe(turn: (step: 1 | -1) => void) {
  let start: { clientX: number; clientY: number } | null = null
  let noTapUntil = 0

  return {
    isTapBlocked: (): boolean => Date.now() < noTapUntil,
    onTouchstart({ changedTouches }: TouchEvent): void {
      start = changedTouches[0] ?? null
    },
    onTouchmove: cancelTouch,
    onTouchend({ changedTouches }: TouchEvent): void {
      const end = changedTouches[0] ?? start
      if (!start || !end) return
      const dx = end.clientX - start.clientX
      const dy = end.clientY - start.clientY
      // With dx -60 and dy 30 the swipe counts, as 30 is within 0.8 * 60 = 48, and turn gets 1;
      // with dy 50 it doesn't.
      if (Math.abs(dx) < SWIPE_PX || Math.abs(dy) > 0.8 * Math.abs(dx)) return
      noTapUntil = Date.now() + NO_TAP_AFTER_SWIPE_MS
      turn(dx > 0 ? -1 : 1)
    },
  }
}
