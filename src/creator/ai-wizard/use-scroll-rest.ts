/*
 * Scrolls the window and the given area back to their start once a field loses focus or the inset
 * falls to 0. It tries twice, after 80 and 360 ms, and focus coming in cancels both tries.
 */
import { onScopeDispose, watch, type Ref } from 'vue'
import { isEditableElement } from '@/ui/input/use-keyboard-dismiss-on-tap'

const REST_AFTER_MS = [80, 360]

/** Some phones leave the window pushed up, or the page aside, when their keyboard has gone. */
export function useScrollRest(area: Readonly<Ref<HTMLElement | null>>, inset: Readonly<Ref<number>>) {
  let pending: ReturnType<typeof setTimeout>[] = []

  function rest(): void {
    const focused = document.activeElement
    // Focus has moved to another field in the area, whose scroll position must stay.
    if (isEditableElement(focused) && area.value?.contains(focused)) return
    area.value?.scrollTo({ left: 0 })
    document.documentElement.scrollTop = document.body.scrollTop = 0
    window.scrollTo(0, 0)
  }
  const cancel = () => pending.forEach(clearTimeout)
  function schedule(): void {
    cancel()
    pending = REST_AFTER_MS.map((delay) => setTimeout(rest, delay))
  }

  watch(inset, (now, before) => now === 0 && before > 0 && schedule())
  onScopeDispose(cancel)
  return { onFocusIn: cancel, onFocusOut: schedule }
}
