/*
 * Turns the phase and inset of the keyboard into a height for the stage, and holds the scroller at
 * its end while that height changes. One watcher chooses between rising, sinking and resting. Each
 * of these first drops the timers and frames still waiting from the run before, so that old pins
 * don't go on scrolling, then sets the height and ends in settle.
 */
import { computed, nextTick, onBeforeUnmount, ref, shallowRef, watch } from 'vue'
import { useInputKeyboardInset } from '@/ui/input/use-input-keyboard-inset'

const PIN_EVERY_MS = 48
const PIN_FOR_MS = 400
const CLOSING_MS = 380
const SETTLE_AGAIN_MS = 140
const SETTLE_AFTER_CLOSING_MS = 180

interface SessionKeyboardOptions {
  isReadonly: () => boolean
  isFollowing: () => boolean
  scroller: () => HTMLElement | null
}

/** The page makes room for the keyboard while the newest line stays above it. */
export function useSessionKeyboard({ isReadonly, isFollowing, scroller }: SessionKeyboardOptions) {
  const field = shallowRef<HTMLTextAreaElement | null>(null)
  const keyboard = useInputKeyboardInset({ inputRef: field, buffer: 0 })
  const { phase, inset } = keyboard
  const stageInset = ref(0)
  const isClosing = ref(false)
  // The last inset above 0, for a closing whose inset is reported as 0 at once.
  let lastInset = 0
  const timers = new Set<ReturnType<typeof setTimeout>>()
  const frames = new Set<number>()

  const isLayoutBusy = computed(() => isClosing.value || phase.value !== 'idle' || inset.value > 0)

  function later(ms: number, work: () => void): void {
    const timer = setTimeout(() => {
      timers.delete(timer)
      work()
    }, ms)
    timers.add(timer)
  }
  function nextFrame(work: () => void): void {
    const id = requestAnimationFrame(() => {
      frames.delete(id)
      work()
    })
    frames.add(id)
  }
  function cancelAll(): void {
    for (const timer of timers) clearTimeout(timer)
    for (const id of frames) cancelAnimationFrame(id)
    timers.clear()
    frames.clear()
  }

  function scrollToBottom(): void {
    const view = scroller()
    if (view && !isReadonly() && isFollowing()) view.scrollTop = view.scrollHeight
  }

  /** Once the layout has come to rest, and once more for what comes late. */
  function settle(): void {
    void nextTick(() =>
      nextFrame(() =>
        nextFrame(() => {
          scrollToBottom()
          later(SETTLE_AGAIN_MS, scrollToBottom)
        }),
      ),
    )
  }

  // Scrolls at once, then about every 48 ms until the deadline has passed; end runs once, right
  // after the last of these scrolls.
  function pinFor(ms: number, end: () => void): void {
    const deadline = Date.now() + ms
    const pin = (): void => {
      scrollToBottom()
      if (Date.now() >= deadline) end()
      else later(PIN_EVERY_MS, pin)
    }
    pin()
  }

  function rise(hasGrown: boolean): void {
    cancelAll()
    isClosing.value = false
    if (inset.value > 0) lastInset = inset.value
    stageInset.value = inset.value
    if (phase.value === 'opening' || hasGrown) pinFor(PIN_FOR_MS, settle)
    else settle()
  }

  function sink(formerInset: number): void {
    cancelAll()
    if (formerInset > 0) lastInset = formerInset
    // The largest known height wins: with 300 remembered and a former inset of 0, the stage still
    // starts to sink from 300.
    stageInset.value = Math.max(0, lastInset, formerInset, stageInset.value)
    isClosing.value = true
    // The full height has to reach the document first; set to 0 in the same tick, it would never
    // be rendered.
    void nextTick(() => nextFrame(() => (stageInset.value = 0)))
    pinFor(CLOSING_MS, () => {
      isClosing.value = false
      settle()
      later(SETTLE_AFTER_CLOSING_MS, settle)
    })
  }

  watch([phase, inset], ([now, px], [before, formerPx]) => {
    if (now === 'opening' || now === 'open') rise(px > formerPx)
    else if (now === 'closing' && before !== 'closing' && (formerPx > 0 || stageInset.value > 0)) {
      sink(formerPx)
    } else if (now === 'idle' && !isClosing.value) {
      // Not reached while a closing runs: cancelAll would then drop the timer that sets isClosing
      // back to false.
      cancelAll()
      stageInset.value = 0
      settle()
    }
  })
  onBeforeUnmount(cancelAll)

  return { ...keyboard, field, stageInset, isClosing, isLayoutBusy, scrollToBottom }
}
