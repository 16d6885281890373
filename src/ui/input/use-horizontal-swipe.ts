export interface HorizontalSwipeOptions {
  thresholdPx?: number
  /** How far up or down it may go for each px sideways. */
  ratio?: number
}

/** The click that some browsers send after a swipe comes within this time. */
const NO_TAP_MS = 350

/** Tells a sideways swipe of one finger, and the click after it, from taps and scrolling. */
export function useHorizontalSwipe(
  onSwipe: (direction: 'left' | 'right') => void,
  { thresholdPx = 44, ratio = 0.85 }: HorizontalSwipeOptions = {},
) {
  let start: Touch | null = null
  let noTapUntil = 0

  function end({ changedTouches }: TouchEvent): void {
    const from = start
    const to = changedTouches[0]
    start = null
    if (!from || !to) return
    const dx = to.clientX - from.clientX
    if (Math.abs(dx) < thresholdPx || Math.abs(to.clientY - from.clientY) > ratio * Math.abs(dx)) return
    noTapUntil = Date.now() + NO_TAP_MS
    onSwipe(dx < 0 ? 'left' : 'right')
  }

  return {
    isTapBlocked: (): boolean => Date.now() < noTapUntil,
    /** For `v-bind` of the area. */
    swipe: {
      onTouchstart({ changedTouches }: TouchEvent): void {
        start = changedTouches[0] ?? null
      },
      onTouchend: end,
      onTouchcancel: end,
    },
  }
}
