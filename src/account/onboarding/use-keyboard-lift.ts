/*
 * Works out how far a page must rise above the on-screen keyboard and offers it as a CSS variable.
 * Focus handlers record the field, keyboard and viewport changes trigger `update`, and that
 * measures in the next frame and marks the lift as `applied`. While `applied` is set nothing is
 * measured again, so whatever changes the layout has to go through `updateAgain`. Android is
 * measured by the visual viewport, other platforms by the keyboard inset.
 */
import { computed, nextTick, onBeforeUnmount, onMounted, ref, shallowRef, watch, type Ref } from 'vue'
import { detectPlatformRuntime } from '@/platform/bridge'
import { isEditableElement } from '@/ui/input/use-keyboard-dismiss-on-tap'
import { useNativeKeyboardState } from '@/ui/input/use-native-keyboard-state'

const GAP = 32
const SMALLEST = 8
const LARGEST_SHARE = 0.6

/** How far a page rises so that something on it stands clear of the keyboard; 0 or negative. */
export function keyboardLift(targetBottom: number, visibleBottom: number, windowHeight: number): number {
  // With the visible area ending at 500 the field should end by 468. A bottom of 475.5 overlaps by
  // 7.5 and is left alone; 476.5 overlaps by 8.5 and gives -9. In a window 800 high the lift stops
  // at 480.
  const overlap = targetBottom - (visibleBottom - GAP)
  if (overlap <= SMALLEST) return 0
  return -Math.min(Math.round(windowHeight * LARGEST_SHARE), Math.ceil(overlap))
}

/**
 * Lifts a whole page above the phone's keyboard. What belongs to a field stays in sight with it when both
 * lie inside an element marked `data-keyboard-group`.
 */
export function useKeyboardLift(page: Ref<HTMLElement | null>, mayCompact: () => boolean) {
  const isAndroid = detectPlatformRuntime().platform === 'android'
  const { phase, inset } = useNativeKeyboardState()
  const focused = shallowRef<HTMLElement | null>(null)
  const lift = ref(0)
  const compact = ref(false)
  /** The lift stands for this field and keyboard. */
  let applied = false

  const isUp = () => phase.value === 'opening' || phase.value === 'open'
  const isWanted = () => !applied && focused.value !== null && (isAndroid ? isUp() : inset.value > 0)

  function update(): void {
    const field = focused.value
    if (!isWanted() || !field) return
    requestAnimationFrame(async () => {
      await nextTick()
      // Asked again because focus, keyboard or page may have changed while the frame and the tick
      // were awaited.
      if (!isWanted() || focused.value !== field || !page.value) return
      lift.value = keyboardLift(bottomAtRest(field, page.value), visibleBottom(), window.innerHeight)
      applied = true
    })
  }

  function visibleBottom(): number {
    if (!isAndroid) return window.innerHeight - inset.value
    const { visualViewport } = window
    return visualViewport ? visualViewport.height + visualViewport.offsetTop : window.innerHeight
  }

  function updateAgain(): void {
    applied = false
    update()
  }

  function reset(): void {
    lift.value = 0
    applied = false
  }

  watch([phase, inset], ([now, height]) => {
    // Android measures again at every change of the keyboard. Elsewhere the first lift stays until
    // the keyboard goes, since `update` does nothing once `applied` is set.
    if (now === 'closing' || now === 'idle' || (!isAndroid && height === 0)) reset()
    else if (isAndroid) updateAgain()
    else update()
  })

  function onFocusIn({ target }: FocusEvent): void {
    if (!isEditableElement(target) || !page.value?.contains(target)) return
    focused.value = target
    applied = false
    // With the keyboard still down there is nothing to measure yet; the watcher above takes over
    // when it opens.
    if (isUp()) update()
  }

  function onFocusOut(): void {
    // During `focusout` the next field isn't the active element yet, so the look at
    // `activeElement` waits for a timer.
    setTimeout(() => {
      const active = document.activeElement
      focused.value = isEditableElement(active) && page.value?.contains(active) ? active : null
      update()
    })
  }

  watch([focused, phase, mayCompact], ([field, now, allowed]) => {
    // Once compact, the page stays so after the field loses focus until the keyboard is `idle`; it
    // doesn't jump when focus moves between fields.
    if (!isAndroid || !allowed) compact.value = false
    else if (field) compact.value = true
    else if (now === 'idle') compact.value = false
  })
  // Changing to or from compact moves the fields, so the old lift no longer fits and is measured
  // anew after rendering.
  watch(compact, async () => {
    await nextTick()
    requestAnimationFrame(updateAgain)
  })

  const onViewport = (): void => {
    if (focused.value && isUp()) updateAgain()
  }
  const events = ['resize', 'scroll'] as const
  onMounted(() => {
    if (!isAndroid) return
    for (const name of events) window.visualViewport?.addEventListener(name, onViewport, { passive: true })
  })
  onBeforeUnmount(() => {
    for (const name of events) window.visualViewport?.removeEventListener(name, onViewport)
  })

  return {
    phase,
    compact,
    style: computed(() => ({ '--cw-keyboard-lift-y': `${Math.round(lift.value)}px` })),
    reset,
    onFocusIn,
    onFocusOut,
  }
}

/** Where the field, or the group around it, ends while the page isn't lifted. */
function bottomAtRest(field: HTMLElement, page: HTMLElement): number {
  const target = field.closest('[data-keyboard-group]') ?? field
  const restingTop = page.parentElement?.getBoundingClientRect().top ?? 0
  // Subtracting the page's own top cancels the present lift. With the parent at 0, a page raised
  // by 100 and a field ending at 300, the result is 300 + 100 + 0 = 400. The parent itself must
  // not be lifted.
  return target.getBoundingClientRect().bottom - page.getBoundingClientRect().top + restingTop
}
