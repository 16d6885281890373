/*
 * Follows one pointer that draws a knob to the left and calls `exit` if it is let go far enough,
 * or else lets the knob spring back. The drag lives in `pointer` from start to end; while it is
 * set, other pointers are ignored. The page reads the reactive `slide` for drawing and asks
 * `mayTap` before it takes a tap.
 */
import { onScopeDispose, reactive } from 'vue'
import { playHaptic } from '@/platform/haptics'

const KNOB = 52
const PADDING = 20
const LEAST_TRAVEL = 96
const SPRING_MS = 180
const MOVED_PX = 4
const TAP_PAUSE_MS = 320

/** A knob that is drawn to the left far enough and let go there. */
export function useSlideToExit({ isBlocked, exit }: { isBlocked: () => boolean; exit: () => void }) {
  const slide = reactive({
    /** 0 or negative. */
    offset: 0,
    /** Letting go now leaves. */
    isArmed: false,
    isDragging: false,
    isSpringing: false,
  })
  let pointer: { id: number; x: number; travel: number; isFelt: boolean } | null = null
  let springTimer: ReturnType<typeof setTimeout> | undefined
  let tapsFrom = 0
  onScopeDispose(() => clearTimeout(springTimer))

  function start(event: PointerEvent): void {
    if (isBlocked() || pointer) return
    const track = event.currentTarget as HTMLElement
    // A track of 300 px leaves 300 - 52 - 20 = 228 to travel; one of 150 px would leave 78 and is
    // raised to 96.
    const travel = Math.max(LEAST_TRAVEL, track.clientWidth - KNOB - PADDING)
    clearTimeout(springTimer)
    pointer = { id: event.pointerId, x: event.clientX, travel, isFelt: false }
    Object.assign(slide, { offset: 0, isArmed: false, isDragging: true, isSpringing: false })
    // With the pointer captured, moves keep arriving when the finger slides off the track.
    track.setPointerCapture(event.pointerId)
  }

  function move({ pointerId, clientX }: PointerEvent): void {
    if (pointer?.id !== pointerId) return
    const { x, travel } = pointer
    slide.offset = Math.min(0, Math.max(-travel, clientX - x))
    const distance = -slide.offset
    // Pushed on with each move beyond 4 px, so taps count again 320 ms after the last such move.
    if (distance > MOVED_PX) tapsFrom = Date.now() + TAP_PAUSE_MS
    // Arming takes two thirds of the way and disarming less than half, so a finger trembling at
    // the edge doesn't flip it. A travel of 228 arms at 152 and disarms below 114.
    if (slide.isArmed) {
      slide.isArmed = distance >= Math.max(32, travel / 2)
    } else if (distance >= Math.max(48, (travel * 2) / 3)) {
      slide.isArmed = true
      // Felt once in a drag, even if the knob is drawn back and armed again.
      if (!pointer.isFelt) void playHaptic('together-unlock-threshold')
      pointer.isFelt = true
    }
  }

  function end({ pointerId }: PointerEvent): void {
    if (pointer?.id !== pointerId) return
    pointer = null
    slide.isDragging = false
    // An armed knob stays where it was let go; only one let go too early springs back.
    if (slide.isArmed) return exit()
    Object.assign(slide, { isSpringing: true, offset: 0 })
    springTimer = setTimeout(() => (slide.isSpringing = false), SPRING_MS)
  }

  return {
    slide,
    start,
    move,
    end,
    /** The end of a drag also arrives as a tap. */
    mayTap: (): boolean => Date.now() >= tapsFrom,
  }
}
