/*
 * Runs a small state machine on a single timer: each tick types, holds or deletes, and then sets
 * the delay for the next. The update function starts or stops it whenever the wishes of the
 * caller, a dismissal or the end of the examples change what should be shown.
 */
import { onScopeDispose, readonly, ref, watch } from 'vue'
import { prefersReducedMotion } from '@/platform/display/reduced-motion'
import { LocalStorageAdapter } from '@/platform/storage'
import { EXAMPLE_WISHES } from './example-wishes'

const DISMISSED_KEY = 'cw:wish-input-guide-dismissed'
const TYPE_MS = 120
const HOLD_MS = 2800
const DELETE_MS = 64
const PAUSE_MS = 900
const WHOLE_MS = 3200

const store = new LocalStorageAdapter()

function readDismissed(): boolean {
  try {
    return store.getItem(DISMISSED_KEY) === '1'
  } catch {
    return false
  }
}

/** Writes examples into the empty field until somebody touches it. `isWanted`: the field waits for a wish. */
export function useExampleGuide(isActive: () => boolean, isWanted: () => boolean) {
  const text = ref('')
  const isShown = ref(false)
  let isDismissed = readDismissed()
  let isFinished = false
  let example = 0
  let step: 'type' | 'hold' | 'delete' = 'type'
  let timer: ReturnType<typeof setTimeout> | undefined

  const next = (delay: number): void => void (timer = setTimeout(tick, delay))
  const isLast = () => example === EXAMPLE_WISHES.length - 1

  function update(): void {
    const shows = isActive() && isWanted() && !isDismissed && !isFinished
    // Without this, an unrelated change would restart the timer in the middle of a step.
    if (shows === isShown.value) return
    isShown.value = shows
    clearTimeout(timer)
    // Text and step are kept while the field isn't waiting, so the example goes on where it
    // stopped.
    if (shows) next(TYPE_MS)
  }

  function finish(): void {
    isFinished = true
    text.value = ''
    update()
  }

  function goOn(): void {
    example += 1
    step = 'type'
  }

  // With reduced motion each example appears at once and stays for 3200 ms. The last one sets
  // hold, so the tick after it finishes.
  function showWhole(wish: string): void {
    if (step === 'hold') return finish()
    text.value = wish
    if (isLast()) step = 'hold'
    else goOn()
    next(WHOLE_MS)
  }

  function tick(): void {
    const wish = EXAMPLE_WISHES[example] ?? ''
    if (prefersReducedMotion()) return showWhole(wish)
    if (step === 'hold') {
      if (isLast()) return finish()
      step = 'delete'
      return next(DELETE_MS)
    }
    if (step === 'delete') {
      text.value = text.value.slice(0, -1)
      if (text.value) return next(DELETE_MS)
      goOn()
      return next(PAUSE_MS)
    }
    // The length shown so far is the position: with two characters there, the first three are
    // taken.
    text.value = wish.slice(0, text.value.length + 1)
    const isWhole = text.value === wish
    if (isWhole) step = 'hold'
    next(isWhole ? HOLD_MS : TYPE_MS)
  }

  // Leaving makes the next visit begin with the first example. The sync flush catches even a quick
  // off and on, which a batched watcher would miss.
  watch(
    isActive,
    (active) => {
      if (active || isDismissed) return
      isFinished = false
      example = 0
      step = 'type'
      text.value = ''
    },
    { flush: 'sync' },
  )
  watch([isActive, isWanted], update, { immediate: true })
  onScopeDispose(() => clearTimeout(timer))

  return {
    text: readonly(text),
    isShown: readonly(isShown),
    /** For good on this device. */
    dismiss(): void {
      if (isDismissed) return
      isDismissed = true
      text.value = ''
      update()
      try {
        store.setItem(DISMISSED_KEY, '1')
      } catch {
        // it shows again after the next start
      }
    },
  }
}
