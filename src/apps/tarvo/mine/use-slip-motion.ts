/*
 * Drives a slip's entrance: a number counts up frame by frame, each printed row gets a delay, and
 * settle ends the count at once. Settling comes from a timer or from the caller, and with reduced
 * motion the state is settled from the start. figureSize separately fits the text to the card's
 * width.
 */
import { computed, onBeforeUnmount, onMounted, ref } from 'vue'
import { prefersReducedMotion } from '@/platform/display/reduced-motion'
import type { MineFigure } from './mine-slips'

const FIRST_ROW_MS = 260
const ROW_STEP_MS = 110
const COUNT_MS = 1000
const SETTLED_AFTER_MS = 1670
const WIDTH_PX = 292
const LARGEST_PX = 104
const COMPACT_BELOW_PX = 760

/** Rows print in one after another while the number counts up; then, or at the first tap, all stands still. */
export function useSlipMotion(figure: () => MineFigure | null) {
  const isDone = ref(prefersReducedMotion())
  const progress = ref(isDone.value ? 1 : 0)
  let frame = 0
  let timer: ReturnType<typeof setTimeout> | undefined

  function settle(): boolean {
    // Returns true only for the call that really ended the motion.
    if (isDone.value) return false
    isDone.value = true
    progress.value = 1
    cancelAnimationFrame(frame)
    clearTimeout(timer)
    return true
  }

  onMounted(() => {
    if (isDone.value) return
    timer = setTimeout(settle, SETTLED_AFTER_MS)
    if (figure()?.num === undefined) return
    // Counting runs from 370 to 1370 ms, so it is normally over before the timer settles the slip
    // at 1670 ms.
    const begin = performance.now() + FIRST_ROW_MS + ROW_STEP_MS
    const count = (now: number) => {
      const passed = Math.min(1, Math.max(0, (now - begin) / COUNT_MS))
      progress.value = 1 - (1 - passed) ** 3
      if (passed < 1) frame = requestAnimationFrame(count)
    }
    frame = requestAnimationFrame(count)
  })
  onBeforeUnmount(() => {
    cancelAnimationFrame(frame)
    clearTimeout(timer)
  })

  const shownFigure = computed(() => {
    const big = figure()
    // At the end the exact text replaces the count: 950 cents count up to 9 and then show as 9.5.
    if (!big || big.num === undefined || progress.value === 1) return big?.text ?? ''
    const target = big.money ? Math.floor(big.num / 100) : big.num
    return String(Math.round(target * progress.value))
  })

  return {
    isDone,
    shownFigure,
    settle,
    printDelay: (step: number) => `${FIRST_ROW_MS + step * ROW_STEP_MS}ms`,
  }
}

/** As large as the card allows. */
export function figureSize({ text, unit, num, money }: MineFigure, windowHeight: number): number {
  const letters = [...text].length
  const unitWidth = unit ? [...unit].length * (money ? 15 : 17) + 8 : 0
  const wordSize = letters <= 3 ? 76 : letters === 4 ? 66 : letters <= 6 ? 48 : 38
  // Six digits with a one-letter unit that isn't money leave 267 px, which gives 74; four would
  // give 111 and are held at 104.
  const size =
    num === undefined ? wordSize : Math.min(LARGEST_PX, Math.floor((WIDTH_PX - unitWidth) / (letters * 0.6)))
  return windowHeight < COMPACT_BELOW_PX ? Math.floor(size * 0.82) : size
}
